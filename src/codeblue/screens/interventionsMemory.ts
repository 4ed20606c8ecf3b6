import {useState} from 'react';

import {utcText} from '@/core/time';

import type {PupilDetails} from '../interventions/entries';

/** What the Interventions screen remembers from group to group, until it is left. */
export function useInterventionsMemory() {
  const [openedAt] = useState(() => utcText());
  const [searchText, search] = useState('');
  /** The pupils that were added to the response since it was saved last, by the name of the pupil. */
  const [added, setAdded] = useState<Record<string, PupilDetails>>({});
  return {openedAt, searchText, search, added, setAdded};
}

export type InterventionsMemory = ReturnType<typeof useInterventionsMemory>;
