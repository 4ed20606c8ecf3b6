import {useState} from 'react';

import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';

/**
 * Keeps what the user enters before pressing "Save" or "Continue". If the app takes the screen away, the text is there
 * again afterwards. `textOf` describes it in a comment, in case the code ends first.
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
  /** Forgets the text, because it was saved or given up. */
  const finish = () => keepUnfinished(place, null);
  return {value, change, finish};
}
