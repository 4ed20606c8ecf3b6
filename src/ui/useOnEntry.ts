import {useEffect, useRef} from 'react';

/**
 * Runs once for each visit of a screen, after it is first drawn. It doesn't run again for new inputs, nor twice in
 * development, where React runs effects twice. For something that ends with the screen, use an effect.
 */
export function useOnEntry(run: () => unknown): void {
  const entered = useRef(false);
  useEffect(() => {
    if (entered.current) return;
    entered.current = true;
    run();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- runs once for each visit, whatever changes during it
  }, []);
}
