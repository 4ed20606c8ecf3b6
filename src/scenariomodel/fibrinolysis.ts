/** The clot-dissolving drug of a heart attack: whether it was given, and which answers speak against it. */
import {readTime, wholeSeconds} from '@/core/time';
import {optionAt} from '@/questiontypes/operations/options';

import {HEART_ATTACK_QUESTIONS} from './heartAttackOrders';
import {Questions, ScenarioKeys} from './keys';
import {listed, said, unmet} from './speaksAgainst';
import type {Scenario, ScenarioAnswers} from './types';
import {answerOf, durationText} from './utils';

type HeartAttack = Pick<Scenario, 'answers'>;

/** The drug helps for this long, counted from the onset. */
const FIBRINOLYSIS_SECONDS = 12 * 3600;

/** "Exact onset unknown but less than 12 hours" */
const WITHIN_LIMIT = 0;

/** When the heart attack began at the latest: an estimate was true when it was entered. Null where nobody knows. */
function onsetOf(answers: ScenarioAnswers): Date | null {
  const onset = answerOf(answers, Questions.HEART_ATTACK_ONSET);
  if (onset?.answer) return readTime(onset.SelectionText);
  return onset?.selectedIndex === WITHIN_LIMIT ? readTime(onset.time) : null;
}

/** The first second in which it comes too late. Null where nobody knows the onset. */
export function endOfFibrinolysis(answers: ScenarioAnswers): Date | null {
  const from = onsetOf(answers);
  return from && new Date((wholeSeconds(from) + FIBRINOLYSIS_SECONDS) * 1000);
}

export const isFibrinolysisGiven = ({answers}: HeartAttack): boolean =>
  answerOf(answers, ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME) !== undefined;

const questionOf = (id: number) => HEART_ATTACK_QUESTIONS.find((question) => question.id === id)!;

/** That the onset lay too long before the drug, as an estimate or by its time. */
function onsetAgainst(answers: ScenarioAnswers): string[] {
  const onset = answerOf(answers, Questions.HEART_ATTACK_ONSET);
  const {text, options} = questionOf(Questions.HEART_ATTACK_ONSET);
  if (onset?.answer === false && Number(onset.selectedIndex) > WITHIN_LIMIT)
    return [said(text, optionAt(options, onset.selectedIndex)?.text)];
  const given = answerOf(answers, ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME)?.time;
  const [from, until] = [onsetOf(answers), readTime(given)];
  const seconds = from && until ? wholeSeconds(until) - wholeSeconds(from) : 0;
  return seconds >= FIBRINOLYSIS_SECONDS ? [said(text, `${durationText(seconds)} before the drug`)] : [];
}

/** What speaks against a drug that was given. The time that has passed since doesn't count. */
export const againstFibrinolysis = (event: HeartAttack): string =>
  isFibrinolysisGiven(event) ? findingsAgainstFibrinolysis(event) : '';

const {ST_ELEVATION, FIBRINOLYSIS_INCLUSION, FIBRINOLYSIS_EXCLUSION} = Questions;

/** The same also before it is given. */
export function findingsAgainstFibrinolysis({answers}: HeartAttack): string {
  const found = [ST_ELEVATION, FIBRINOLYSIS_INCLUSION, FIBRINOLYSIS_EXCLUSION].flatMap((id) => {
    const [question, record] = [questionOf(id), answerOf(answers, id)];
    return record?.answer === false ? said(question.text, unmet(question, record)) : [];
  });
  return listed('the fibrinolytic', [...onsetAgainst(answers), ...found]);
}
