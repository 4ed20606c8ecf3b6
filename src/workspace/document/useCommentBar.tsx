import {useCallback, useState} from 'react';

import {dispatch, getState} from '@/core/runtime';
import {CommentInput, type WrittenComment} from '@/frame/CommentInput';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';
import type {ScenarioAnswers} from '@/scenariomodel/types';

import {placeholderOf, written, type DocumentActionKind, type OnAction} from './writing';

interface Request {
  kind: DocumentActionKind;
  target?: string | number;
  startText?: string;
  /** The answers at that moment. */
  opened: ScenarioAnswers;
}

/** The line in which rows and sections are commented: it is shown once one of them asks for it, and stores the text. */
export function useCommentBar() {
  const [request, setRequest] = useState<Request>();
  const [isWriting, setWriting] = useState(false);
  const onAction = useCallback<OnAction>((kind, target, startText) => {
    setRequest({kind, target, startText: startText || undefined, opened: getState().scenario.answers});
    setWriting(true);
  }, []);
  const save = (comment: WrittenComment) => {
    const {answers} = getState().scenario;
    const entry = request && written(answers, request.kind, request.target, comment, request.opened);
    if (entry && !maySave()) return false;
    if (entry) dispatch(updateNotes(entry.key, entry.value));
    setRequest(undefined);
    return true;
  };
  const commentBar = (
    <CommentInput
      place={`document ${request?.kind} ${request?.target}`}
      hideQuickComments
      display={isWriting}
      placeholder={request && placeholderOf(request.kind)}
      startText={request?.startText}
      onSubmit={save}
      onBlur={() => setWriting(false)}
    />
  );
  return {onAction, commentBar};
}
