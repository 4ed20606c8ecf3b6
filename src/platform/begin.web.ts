/**
 * Runs the app once the script has been read to its end. The toolkit tries out style rules that the browser refuses,
 * and for an error within a script that still runs the browser reads the whole of it again, to tell the line.
 */
export const begin = (app: () => void): void => queueMicrotask(app);
