import {useState} from 'react';

import {utcText} from '@/core/time';

/**
 * What the Interventions screen remembers while the user moves between groups. It is forgotten when the screen is left.
 */
export function useInterventionsMemory() {
  const [openedAt] = useState(() => utcText());
  const [searchText, search] = useState('');
  return {openedAt, searchText, search};
}

export type InterventionsMemory = ReturnType<typeof useInterventionsMemory>;
