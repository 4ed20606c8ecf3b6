/** Helpers for `*.phones.tsx`. They draw an element with the toolkit's own components, as a phone does. */
import {act, type ReactElement} from 'react';

/** A view of the phone, down to the texts. */
export interface Drawn {
  type: string;
  props: Record<string, any>;
  children: (Drawn | string)[] | null;
}

// eslint-disable-next-line @typescript-eslint/no-require-imports -- comes with `jest-expo`, without types
const {create} = require('react-test-renderer') as {
  create(element: ReactElement): {toJSON(): Drawn | Drawn[] | null; unmount(): void};
};
globalThis.IS_REACT_ACT_ENVIRONMENT = true;

export async function drawOnPhone(element: ReactElement) {
  const page = await act(async () => create(element));
  return {
    drawn: (): Drawn[] => [page.toJSON() ?? []].flat(),
    leave: () => act(async () => page.unmount()),
  };
}
