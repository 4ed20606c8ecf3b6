/** Ends a request with a plain text. The app looks for certain phrases in it. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    text: string,
  ) {
    super(text);
  }
}
