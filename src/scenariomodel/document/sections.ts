/** What both layouts of the document share. */
import {logFailure} from '@/core/logger';

import {DocumentTexts} from '../constants';
import {ScenarioKeys} from '../keys';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {documentQuestion, type DocumentQuestionOptions} from './question';
import type {DocumentEntry, DocumentSection} from './types';

/** A question whose rows can't be built is left out: one odd answer never costs the whole document. */
export function safeRows(
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  options?: DocumentQuestionOptions,
): DocumentEntry[] {
  try {
    return documentQuestion(question, answers, options);
  } catch (error) {
    logFailure(`Could not document question ${question.id}`, error);
    return [];
  }
}

/**
 * The ordinal of each section: 1 plus the number of cycle and post-resuscitation sections up to and with it.
 * It is part of row ids, so that what is struck out on the screen is struck out in the sent document too.
 */
export function sectionOrdinals(sections: readonly Pick<DocumentSection, 'text'>[]): number[] {
  let ordinal = 1;
  return sections.map(({text}) => {
    if (text.includes('Cycle') || text.includes('Post-Resuscitation Care')) ordinal += 1;
    return ordinal;
  });
}

interface WrittenEntry {
  text?: string;
  time?: string;
  user?: DocumentEntry['user'];
  deleted?: unknown;
  [field: string]: unknown;
}

/** The entries of a list that nobody has deleted, with their places in it. */
export const keptEntries = (entries: unknown): {entry: WrittenEntry; position: number}[] =>
  (Array.isArray(entries) ? (entries as WrittenEntry[]) : [])
    .map((entry, position) => ({entry, position}))
    .filter(({entry}) => entry && !entry.deleted);

export const notesOf = (answers: ScenarioAnswers) => keptEntries(answers[ScenarioKeys.EVENT_NOTES]?.notes);

export const summariesOf = (answers: ScenarioAnswers) =>
  keptEntries(answers[ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY]?.summaries);

export const section = (text: string, data: DocumentEntry[], more: Partial<DocumentSection> = {}) => ({
  text,
  key: text,
  data,
  ...more,
});

export const summarySection = (data: DocumentEntry[]): DocumentSection =>
  section(DocumentTexts.LEADPROVIDERSUMMARY_TEXT, data, {key: DocumentTexts.LEADPROVIDERSUMMARY_KEY});
