import {useState} from 'react';

import {utcText} from '@/core/time';

import type {PupilDetails} from '../interventions/entries';

/**
 * What the Interventions screen remembers while the user moves between groups. It is forgotten when the screen is left.
 */
export function useInterventionsMemory() {
  const [openedAt] = useState(() => utcText());
  const [searchText, search] = useState('');
  /** The pupils that were added since the last "Save", by name. */
  const [added, setAdded] = useState<Record<string, PupilDetails>>({});
  return {openedAt, searchText, search, added, setAdded};
}

export type InterventionsMemory = ReturnType<typeof useInterventionsMemory>;
