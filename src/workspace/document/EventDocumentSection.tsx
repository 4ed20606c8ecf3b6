import {useState} from 'react';

import {SectionBar} from '@/frame/SectionBar';

import {SectionEntries} from './SectionEntries';
import type {OnAction} from './writing';

interface EventDocumentSectionProps {
  title: string;
  onAction: OnAction;
  startExpanded: boolean;
  /** The section of the screen that the user came from. */
  isActive: boolean;
  /** The user has the comment bar of the footer open. */
  isCommenting: boolean;
  onAdd?: () => void;
  /** Said where there is nothing yet. */
  empty?: string;
}

/**
 * A part of a code's document that folds. Its entries are worked out only while it is open, and closed it reads nothing
 * of the event: there may be sixty of them.
 */
export function EventDocumentSection({
  title,
  onAction,
  startExpanded,
  isActive,
  isCommenting,
  onAdd,
  empty,
}: EventDocumentSectionProps) {
  const [isOpen, setOpen] = useState(startExpanded);
  // Closing the comment bar leaves the active section open, where the comment stands.
  const [wasCommenting, setCommenting] = useState(isCommenting);
  if (wasCommenting !== isCommenting) {
    setCommenting(isCommenting);
    if (!isCommenting) setOpen(isActive);
  }

  const add = () => {
    setOpen(true); // what is added will be seen
    onAdd?.();
  };
  return (
    <>
      <SectionBar title={title} isOpen={isOpen} onToggle={() => setOpen(!isOpen)} onAdd={onAdd && add} />
      {isOpen && <SectionEntries title={title} onAction={onAction} empty={empty} />}
    </>
  );
}
