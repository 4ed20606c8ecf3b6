import {dispatch} from '@/core/runtime';
import {questionOfEntry} from '@/protocols';
import {Question} from '@/questiontypes/Question';
import {Questions} from '@/scenariomodel/keys';
import {answer} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {useQuestion} from './CodeTimers';

/** The fields for the names of the staff. */
export function Staff({onLeave}: {onLeave(isByKeyboard: boolean): void}) {
  const {question, answer: stored} = useQuestion(Questions.STAFF);
  if (!question) return null;
  // names are stored by the position of their role, maybe from another hospital's list
  const roles = questionOfEntry(question, stored);
  return <Question question={roles} answer={stored} onAnswer={store} onLeave={onLeave} />;
}

const store = (roles: QuestionDefinition, names: unknown) => void dispatch(answer(roles, names));
