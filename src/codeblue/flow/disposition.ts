/** Where the patient went after a code, who told the family, and when the resuscitation ended. */
import {UserSelectors} from '@/core/selectors';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {DocumentTexts} from '@/scenariomodel/constants';
import {CodeEnds, Questions} from '@/scenariomodel/keys';
import {answersThatStand} from '@/scenariomodel/document/standing';
import {setEndCodeDispostion} from '@/scenariomodel/scenario/answering';
import type {EndCodeDispositionInfo} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {enter} from '../answers';

/** The question that records each field when "Save" is pressed. */
const questions = {
  transferredToValue: Questions.TRANSFERRED_TO,
  familyNotified: Questions.FAMILY_NOTIFIED_BY,
  timeResuscitationDate: Questions.TEAM_DONE,
} as const;
type Field = keyof typeof questions;
const fields = Object.keys(questions) as Field[];

/** What was recorded, unless it was struck out. */
const recordedIn = ({scenario}: StoreState, field: Field): string | undefined =>
  answerOf(answersThatStand(scenario), questions[field])?.answer;

/** Shows what was recorded. If nothing was, it shows what was entered but not saved. */
export function openDisposition(state: StoreState): EndCodeDispositionInfo {
  const {answers, endCodeDispostion} = state.scenario;
  const entered = endCodeDispostion ?? {}; // an event from an older version may have none
  const values = fields.map((field) => [
    field,
    recordedIn(state, field) || (answerOf(answers, questions[field]) ? null : (entered[field] ?? null)),
  ]);
  return {
    ...Object.fromEntries(values),
    user: UserSelectors.getUserAnswerObject(state),
    time: utcText(),
  };
}

/** Records what has changed. The rest keeps its time and its user. A name that was cleared is removed. */
export function saveDisposition(entered: EndCodeDispositionInfo): Operation {
  return (dispatch, getState) => {
    dispatch(setEndCodeDispostion({...entered, time: utcText()}));
    for (const field of fields) {
      const value = entered[field];
      if (value != null && value !== (recordedIn(getState(), field) ?? ''))
        dispatch(enter(questions[field], value));
    }
  };
}

const {TRANSFEROPTIONS, MORGUE} = DocumentTexts;

export const transferChoices = (outcome: unknown): readonly string[] =>
  outcome === CodeEnds.DECEASED
    ? [...TRANSFEROPTIONS.slice(0, 2), MORGUE, ...TRANSFEROPTIONS.slice(2)]
    : TRANSFEROPTIONS;
