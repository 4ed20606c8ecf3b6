import {useCallback, useState} from 'react';

import {dispatch, getState} from '@/core/runtime';
import {CommentInput, type WrittenComment} from '@/frame/CommentInput';
import {maySave} from '@/scenariomodel/scenario/asking';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import {updateServer} from '@/scenariomodel/scenario/upload';

import {placeholderOf, written, type DocumentActionKind, type OnAction} from './writing';

interface Request {
  kind: DocumentActionKind;
  target?: string | number;
  startText?: string;
}

/** The line in which rows and sections are commented: it is shown once one of them asks for it, and stores the text. */
export function useCommentBar() {
  const [request, setRequest] = useState<Request>();
  const [isWriting, setWriting] = useState(false);
  const onAction = useCallback<OnAction>((kind, target, startText) => {
    setRequest({kind, target, startText: startText || undefined});
    setWriting(true);
  }, []);
  const save = (comment: WrittenComment) => {
    const changes = request && written(getState().scenario.answers, request.kind, request.target, comment);
    if (changes && !maySave()) return false;
    if (changes) {
      Object.entries(changes).forEach(([key, value]) => dispatch(storeAnswer(key, value)));
      dispatch(updateServer());
    }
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
