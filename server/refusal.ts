/** Ends a request with a plain text; the app looks for phrases in it. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    text: string,
  ) {
    super(text);
  }
}
