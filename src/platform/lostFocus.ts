import {isInForeground} from './appState';

/** Whether a field that has lost the focus did so because the app was left, and not for something else in it. */
export const isLeftWithApp = (_field: unknown): boolean => !isInForeground();
