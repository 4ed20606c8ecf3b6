/** On wide windows, all questions and the buttons between them end at the same right edge. */
export const QUESTION_WIDTH = 430;
