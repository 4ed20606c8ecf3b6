import {useState} from 'react';

import {navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {SectionBar} from '@/frame/SectionBar';
import {isPALSAnswered} from '@/protocols';
import {DocumentTexts} from '@/scenariomodel/constants';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {useSelector} from '@/ui/useSelector';

import {SectionEntries} from './SectionEntries';
import type {OnAction} from './writing';

interface EventDocumentSectionProps {
  title: string;
  onAction: OnAction;
  startExpanded: boolean;
  /** The section of the screen that the user came from. */
  isActive: boolean;
}

/** A part of a code's document that folds. Its entries are worked out only while it is open. */
export function EventDocumentSection({title, onAction, startExpanded, isActive}: EventDocumentSectionProps) {
  const [isOpen, setOpen] = useState(startExpanded);
  // Closing the comment bar of the footer leaves the active section open, where the comment stands. The event also
  // tells watchers that its owner comments: what they read stays open.
  const isCommenting = useSelector(
    (state) =>
      state.scenario.custom[ScenarioKeys.CB_COMMENTS_OPEN] === true && !ScenarioSelectors.getReadOnly(state),
  );
  const [wasCommenting, setCommenting] = useState(isCommenting);
  if (wasCommenting !== isCommenting) {
    setCommenting(isCommenting);
    if (!isCommenting) setOpen(isActive);
  }

  const canAdd = useSelector(
    (state) =>
      title === DocumentTexts.EARLIER_TEXT &&
      isPALSAnswered(state.scenario.answers) &&
      !ScenarioSelectors.getReadOnly(state),
  );
  return (
    <>
      <SectionBar
        title={title}
        isOpen={isOpen}
        onToggle={() => setOpen(!isOpen)}
        onAdd={canAdd ? () => navigate('PreCodeDocumentation', {lastPage: 'DocumentView'}) : undefined}
      />
      {isOpen && <SectionEntries title={title} onAction={onAction} />}
    </>
  );
}
