import {ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {SepsisEvent} from './event';

const CULTURES = ['ObtainCultures', 'BloodCulturesTreatment'];
const OBTAINED = {answer: true};

/** Blood cultures are asked for on two pages: obtained on one of them, they are ticked on both. */
export function withCultures(
  {id, name}: QuestionDefinition,
  {answers, custom}: SepsisEvent,
): object | undefined {
  if (!CULTURES.includes(name)) return answerOf(answers, id);
  return custom[ScenarioKeys.BLOOD_CULTURES_OBTAINED] ? OBTAINED : undefined;
}
