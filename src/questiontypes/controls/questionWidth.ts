/** On wide windows questions of all kinds, and the buttons between them, end at the same right edge. */
export const QUESTION_WIDTH = 430;
