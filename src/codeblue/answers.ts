/** Stores the answers of a running code. */
import type {Operation} from '@/core/store';
import {isPALSAnswered} from '@/protocols';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answer} from '@/scenariomodel/scenario/answering';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf, questionOf} from '@/scenariomodel/utils';

/** Whether it was said that the patient is an adult or a child. A user who goes back to this choice is asked again. */
export const isPatientTypeChosen = ({answers, custom}: Scenario): boolean =>
  isPALSAnswered(answers) && !custom[ScenarioKeys.PALS_REANSWER_PALS_QUESTION];

/** Answers a question of the open event's protocol. */
export function enter(id: number, value: unknown): Operation {
  return (dispatch, getState) => {
    const question = questionOf(getState().scenario, id);
    if (question) dispatch(answer(question, value));
  };
}

/** Adds an entry to an answer that keeps a history. */
export const enterNext =
  (id: number, entry: object): Operation =>
  (dispatch, getState) =>
    dispatch(enter(id, [...(answerOf(getState().scenario.answers, id)?.history ?? []), entry]));
