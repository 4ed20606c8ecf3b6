import type {KeyboardEvent} from 'react';

/** What the toolkit presses with the space bar by itself, and links, which aren't pressed with it. */
const OTHERS = ['button', 'menuitem', 'link'];

/** For all that is pressed: options, boxes, switches and tabs take the space bar as buttons do. */
export const spaceBar = {
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== ' ' || OTHERS.includes(event.currentTarget.getAttribute('role')!)) return;
    event.preventDefault(); // the page would scroll
    if (!event.repeat) event.currentTarget.click();
  },
};
