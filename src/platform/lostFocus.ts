import {isInForeground} from './appState';

/** Whether a field lost the focus because the app was left, and not because something else in the app took it. */
export const isLeftWithApp = (_field: unknown): boolean => !isInForeground();
