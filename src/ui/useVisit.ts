import {useLayoutEffect, useState} from 'react';

/** One stay on a screen. */
export interface Visit {
  isShown(): boolean;
  /**
   * Hands on an answer only while the screen is there: `await whileShown(request)`. What follows never runs once the
   * screen was left, so it sends nothing more, and takes nobody away from where they are by then.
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

/** Every handler of a screen that waits for something goes through it. */
export function useVisit(): Visit {
  const [{visit, stay}] = useState(createVisit);
  useLayoutEffect(stay, [stay]);
  return visit;
}
