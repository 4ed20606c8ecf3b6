/** Helpers for component tests. They show an element as the browser does, and find what a person would find. */
import {act, type ReactNode} from 'react';

interface Root {
  render(element: ReactNode): void;
  unmount(): void;
}
// eslint-disable-next-line @typescript-eslint/no-require-imports -- comes without types
const {createRoot} = require('react-dom/client') as {createRoot(place: Element): Root};

declare global {
  var IS_REACT_ACT_ENVIRONMENT: boolean;
}
globalThis.IS_REACT_ACT_ENVIRONMENT = true;

let root: Root | undefined;

/** Shows an element. It replaces the one from the last call. */
export function show(element: ReactNode): void {
  act(() => root?.unmount());
  document.body.replaceChildren(document.createElement('div'));
  root = createRoot(document.body.firstElementChild!);
  act(() => root!.render(element));
}

export const pageText = (): string => document.body.textContent ?? '';

const BUTTONS = 'button, [role="button"]';
const RADIOS = '[role="radio"]';

/** The names of all buttons that can be pressed, in order. */
export const buttons = (): string[] => usable(BUTTONS).map(nameOf);

/** The names of all options where one can be chosen. */
export const radios = (): string[] => usable(RADIOS).map(nameOf);

/** Presses the button or option with this name, and waits for everything that follows. */
export async function press(name: string): Promise<void> {
  const button = usable(`${BUTTONS}, ${RADIOS}`).find((element) => nameOf(element) === name);
  if (!button) throw new Error(`No button "${name}" among ${[...buttons(), ...radios()].join(', ')}`);
  await click(button);
}

export async function pressTestId(testID: string): Promise<void> {
  await click(document.querySelector<HTMLElement>(`[data-testid="${testID}"]`)!);
}

export async function pressSwitch(name: string): Promise<void> {
  await click(document.querySelector<HTMLElement>(`[role="switch"][aria-label="${name}"]`)!);
}

/** Replaces the text of a field. */
export async function type(testID: string, text: string): Promise<void> {
  const field = document.querySelector<HTMLInputElement>(`[data-testid="${testID}"]`)!;
  await act(async () => field.focus());
  await act(async () => {
    // React notices the change only if it bypasses React's own setter on the field.
    Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')!.set!.call(field, text);
    field.dispatchEvent(new Event('input', {bubbles: true}));
  });
}

/** Leaves the field after typing. */
export const leaveField = () => act(async () => (document.activeElement as HTMLElement).blur());

async function click(element: HTMLElement): Promise<void> {
  await act(async () => {
    // a browser takes the focus from a field first, unless the button says otherwise
    const isLeft = element.dispatchEvent(new MouseEvent('mousedown', {bubbles: true, cancelable: true}));
    if (!isLeft) return;
    (document.activeElement as HTMLElement).blur();
    element.focus();
  });
  await act(async () => element.click());
}

function usable(kinds: string): HTMLElement[] {
  const found = document.querySelectorAll<HTMLElement>(kinds);
  return [...found].filter(
    (element) => element.getAttribute('aria-disabled') !== 'true' && !element.closest('[inert]'),
  );
}

function nameOf(element: HTMLElement): string {
  return element.getAttribute('aria-label') ?? element.textContent ?? '';
}
