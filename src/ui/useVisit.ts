import {useLayoutEffect, useState} from 'react';

/** One visit of a screen, from opening to leaving it. */
export interface Visit {
  isShown(): boolean;
  /**
   * Passes an answer on only while the screen is open: `await whileShown(request)`. After the user has left, the code
   * behind it never runs. So it sends nothing more, and doesn't take the user to another screen.
   */
  whileShown<T>(answer: Promise<T>): Promise<T>;
}

function createVisit() {
  let shown = true;
  const visit: Visit = {
    isShown: () => shown,
    whileShown: (answer) =>
      new Promise((resolve, reject) => {
        answer.then(
          (value) => shown && resolve(value),
          (error) => shown && reject(error),
        );
      }),
  };
  const stay = () => {
    shown = true;
    return () => {
      shown = false;
    };
  };
  return {visit, stay};
}

/** Use this in every handler of a screen that waits for something. */
export function useVisit(): Visit {
  const [{visit, stay}] = useState(createVisit);
  useLayoutEffect(stay, [stay]);
  return visit;
}
