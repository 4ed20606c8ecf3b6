import {useEffect, useRef} from 'react';

/**
 * Runs once for each visit of a screen, after it is first drawn: not again when the screen gets new inputs, and not
 * twice in development, where effects are tried out twice. What ends with the screen belongs in an effect of its own.
 */
export function useOnEntry(run: () => unknown): void {
  const entered = useRef(false);
  useEffect(() => {
    if (entered.current) return;
    entered.current = true;
    run();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the visit decides, not what changes during it
  }, []);
}
