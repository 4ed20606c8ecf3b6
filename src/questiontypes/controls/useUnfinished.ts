import {useState} from 'react';

import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';

/**
 * What somebody enters before they press "Save" or "Continue": when the app takes its screen away, it is there again
 * afterwards. `textOf` says what it is, should the code end before.
 */
export function useUnfinished<Value>(
  place: string,
  start: Value,
  textOf?: (value: Value) => string | undefined,
) {
  const [value, setValue] = useState(() => unfinishedAt<Value>(place)?.value ?? start);
  const change = (next: Value) => {
    setValue(next);
    keepUnfinished(place, {value: next, text: textOf?.(next)});
  };
  /** It is saved, or given up. */
  const finish = () => keepUnfinished(place, null);
  return {value, change, finish};
}
