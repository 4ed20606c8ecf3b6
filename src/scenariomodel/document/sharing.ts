/** Who may share the document of the open event, and how it goes out. */
import {tellOfEvent} from '@/core/eventNews';
import {isRecord} from '@/core/fromOutside';
import {UserApi} from '@/core/requests/users';
import {logFailure, Logger} from '@/core/logger';
import {present} from '@/core/present';
import {getState} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {showDialog} from '@/platform/dialogs';

import {clockTime} from '../code/leading';
import {DocumentTexts, FeatureNames} from '../constants';
import {Questions} from '../keys';
import {hasHospital} from '../teams/people';
import type {Scenario} from '../types';
import {getDateWithTimeZone} from '../utils';
import {transform} from './index';
import type {DeletedEntryMark, DocumentEntry, DocumentSection} from './types';

/** Hospitals decide on it; who has no hospital may. */
export const mayEmailDocument = (state: StoreState): boolean =>
  !hasHospital(state) || state.user.FeatureAccess.includes(FeatureNames.FEATURE_EMAIL);

/** The document as it is shown and sent, with every time as a text to read. */
export function readableDocument(event: Scenario): DocumentSection[] {
  const readable = (mark: unknown) =>
    isRecord(mark) ? {...mark, time: getDateWithTimeZone(mark.time, event.typeId)} : mark;
  return transform(event, {now: clockTime(event, getState(), present())}).map((section) => ({
    ...section,
    data: section.data.map((row) => ({
      ...row,
      ...(row.deleted && {deleted: readable(row.deleted) as DeletedEntryMark}),
      ...(!!row.edited && {edited: readable(row.edited)}),
    })),
  }));
}

export const documentToEmail = (sections: readonly DocumentSection[]): DocumentSection[] =>
  sections.map((section) =>
    section.key === DocumentTexts.EARLIER_TEXT
      ? {...section, data: section.data.map(withAnswerAsText)}
      : section,
  );

/** To a reader, a comment on the time before the code and who witnessed the arrest are texts of their own. */
export function withAnswerAsText(row: DocumentEntry): DocumentEntry {
  const id = Number(row.question_id);
  if (id === Questions.EARLIER_COMMENT) return {...row, text: row.answer, answer: null};
  if (id === Questions.EARLIER_WITNESS) return {...row, text: `${row.answer} Arrest`, answer: null};
  return row;
}

/** What the hospital's record takes. The scores belong to strokes. */
interface RecordedDocument {
  preNih?: number | null;
  postNih?: number | null;
  data: readonly DocumentSection[];
}

/** Sends the document of the open event to the hospital's record, and says what became of it. */
export function sendDocumentToEmr(content: RecordedDocument): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {scenario, user} = getState();
    const {patient, patient_scenario_id: localId} = scenario;
    const {UserId: userId} = user;
    if (!patient?.emr_patient_id) {
      showDialog('Choose EMR Patient', 'Please select a patient from the EMR patient list before sending.');
      return;
    }
    const mark = (change: (marks: (string | number)[]) => (string | number)[]) =>
      dispatch({
        type: 'SET_EMR_SENDING_SCENARIO_IDS',
        payload: change(getState().user.EmrSendingScenarioIds),
      });
    const {internal_patient_id, emr_patient_id, emr_stay_id} = patient;
    const patientId = (internal_patient_id as string | number | null | undefined) || emr_patient_id;
    const stayId = emr_stay_id ? String(emr_stay_id) : undefined;

    mark((marks) => [...marks, localId]);
    try {
      await UserApi.sendEmrDocument(patientId, stayId, localId, content).promise;
      Logger.logDebug('EMR document sent');
      tellOfEvent('EMR Document Sent', 'EMR document was sent successfully.', {userId});
    } catch (failure) {
      logFailure('Could not send EMR document', failure);
      tellOfEvent('Error Sending EMR Document', 'EMR document could not be sent', {userId});
    } finally {
      // other documents may have gone out since, this one too: only its own mark goes
      mark((marks) => marks.filter((_, place) => place !== marks.indexOf(localId)));
    }
  };
}
