/** Runs the app. */
export function begin(app: () => void): void {
  app();
}
