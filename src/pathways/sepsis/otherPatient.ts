/** What a sepsis comes to by what was pressed and typed, after the readings of another patient have gone. */
import type {Operation} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answerOf} from '@/scenariomodel/utils';

import {decideShock, flagOf, remainsShock} from './bundles';
import {carryOut, finish, updateSixHourCompletion, updateThreeHourCompletion} from './deciding';
import {isAnswered, outcomeOf, pageOf, Steps, type Decision, type SepsisEvent} from './event';
import {decideInfection, decideSirs, signsOf} from './screening';
import {decideSeverity, severityFlags} from './severity';

const FLAGS: {readonly [question: string]: string | undefined} = {
  NoneLab: ScenarioKeys.LABS_UNAVAILABLE,
  LacLevelUnavailable: ScenarioKeys.LAC_LEVEL_UNAVAILABLE,
  ObtainCultures: ScenarioKeys.BLOOD_CULTURES_OBTAINED,
};

function flagsOfAnswers({steps, answers}: SepsisEvent): Decision {
  const flags = steps.flatMap(({questions}, step) =>
    questions.flatMap((question) => {
      const flag = FLAGS[question.name] ?? (step === Steps.TREATMENT ? flagOf(question) : undefined);
      const record = answerOf(answers, question.id);
      return flag && record ? [[flag, record.answer] as const] : [];
    }),
  );
  return {flags};
}

/** Steps that nobody has begun stay as they are. No answer is changed. */
export const concludeAnew = (): Operation => (dispatch, getState) => {
  const event = () => getState().scenario;
  const isBegun = (step: number) =>
    pageOf(event(), step, 0).some((question) => isAnswered(event(), question));
  dispatch(carryOut(flagsOfAnswers));
  dispatch(carryOut(decideSirs));
  if (signsOf(event())) dispatch(carryOut(decideInfection));
  dispatch(carryOut(severityFlags));
  if (isBegun(Steps.SEVERITY)) dispatch(carryOut(decideSeverity));
  if (outcomeOf(event(), ScenarioKeys.STEP_THREE_OUTCOME) !== undefined) {
    dispatch(updateThreeHourCompletion());
    dispatch(updateSixHourCompletion());
    if (remainsShock(event())) dispatch(carryOut(decideShock));
  }
  dispatch(finish());
};
