/** On wide windows questions of all kinds end at the same right edge. */
export const QUESTION_WIDTH = 440;
