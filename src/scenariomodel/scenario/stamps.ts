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

/** Puts the user who signs in as the author of everything in a code that was started before the sign-in. */
export const AnswerUserTransform = {
  transform: (event: Scenario, user: AnswerUser): Scenario => ({
    ...event,
    answers: stamped(event.answers, user) as Scenario['answers'],
  }),
};
