import {isRecord} from '@/questiontypes/operations/options';

import type {AnswerUser, Scenario} from '../types';

function stamped(value: unknown, user: AnswerUser): unknown {
  if (Array.isArray(value)) return value.map((item) => stamped(item, user));
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).map(([name, inner]) => [
    name,
    name === 'user' && inner != null ? user : stamped(inner, user),
  ]);
  return Object.fromEntries(fields);
}

/** For a code that was started before sign-in: whoever signs in then has entered everything in it. */
export const AnswerUserTransform = {
  transform: (event: Scenario, user: AnswerUser): Scenario => ({
    ...event,
    answers: stamped(event.answers, user) as Scenario['answers'],
  }),
};
