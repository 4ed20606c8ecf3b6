/*
 * Loads the sepsis reviews, opens the document of an event, and saves a reviewer's changes.
 * Loading and opening go from a request through `load` into the state; saving goes the other way,
 * first into the state and then to the server. The rows must therefore be loaded before one can be
 * saved.
 */
import {FacilityApi} from '@/core/requests/facility';
import {setter, type Operation} from '@/core/store';

import {load} from '../load';
import {documentOf} from './eventDocument';

export const setSepsisCheckLists = setter('SET_SEPSIS_CHECKLISTS');
export const setDocContent = setter('SET_DOCUMENT_CONTENT');
export const setDocVisible = setter('SET_DOCUMENT_VISIBLE');
export const setDocInfo = setter('SET_DOCUMENT_INFO');
export const setDocError = setter('SET_DOC_ERROR');

export const getSepsisCheckLists = () =>
  load(FacilityApi.sepsisCheckLists, {done: (rows) => [setSepsisCheckLists(rows)]});

/** Opens the document of an event, by the server's id. */
export const showDocument = (patient_scenario_id: number) =>
  load(() => FacilityApi.scenarioValue({patient_scenario_id}), {
    done(reply) {
      const {info, content} = documentOf(reply);
      // Info and content come before the action that shows them, so the document doesn't open on
      // the one before.
      return [setDocInfo(info), setDocContent(content), setDocVisible(true)];
    },
  });

/** What each part of a review fills in. */
const REVIEWED = new Map([
  ['clinical', ['validation_notes', 'validation_outcome_id', 'validation_outcome_changed']],
  ['note', ['progress_note_updated']],
  ['coding', ['coding_outcome_id', 'coding_outcome_changed']],
]);

export interface ChecklistUpdate {
  /** The event's `patient_scenario_id`. */
  psid: number;
  step: string;
  [field: string]: unknown;
}

/** Saves one part of a review. */
export function setCheckListValues(update: ChecklistUpdate): Operation {
  return (dispatch, getState) => {
    const rows = getState().checklists.sepsis;
    const row = rows.find((one) => one.patient_scenario_id === update.psid);
    // An event that isn't in the loaded list is neither stored nor sent.
    if (!row) return;
    const fields = REVIEWED.get(update.step);
    const values = fields?.map((name) => [name, update[name]]);
    // For the step 'note' only `progress_note_updated` and `step` change. A listed field that the
    // update lacks becomes undefined; an unknown step leaves the row as it is, and it is still
    // sent.
    const reviewed = values ? {...row, ...Object.fromEntries(values), step: update.step} : row;
    dispatch(setSepsisCheckLists(rows.map((one) => (one === row ? reviewed : one))));
    void dispatch(load(() => FacilityApi.setCheckList(reviewed), {}));
  };
}
