import {field, sliceFields} from '@/core/store';
import type {DocumentSection} from '@/scenariomodel/document';

import type {DocumentInfo} from './eventDocument';

/** One sepsis event under review. The server's other fields go back to it as they came. */
export interface SepsisChecklistRow {
  patient_scenario_id: number;
  /** The part of the review that was saved last. */
  step?: string;
  [field: string]: unknown;
}

/** For the hospital's portal: the reviews of sepsis events, and the document that a reviewer has opened. */
export const {reducer} = sliceFields({
  sepsis: field([] as SepsisChecklistRow[], 'SET_SEPSIS_CHECKLISTS'),
  /** What the server has made itself stands here as it came. */
  docContent: field({} as {entries?: DocumentSection[]}, 'SET_DOCUMENT_CONTENT'),
  docVisible: field(false, 'SET_DOCUMENT_VISIBLE'),
  docInfo: field({} as Partial<DocumentInfo>, 'SET_DOCUMENT_INFO'),
  docError: field('', 'SET_DOC_ERROR'),
});
