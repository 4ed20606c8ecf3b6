import {dispatch} from '@/core/runtime';
import {Question} from '@/questiontypes/Question';
import {Questions} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {enter} from '../answers';
import {useQuestion} from './CodeTimers';

/** The names of those who took part. */
export function Staff({onLeave}: {onLeave(isByKeyboard: boolean): void}) {
  const {question, answer} = useQuestion(Questions.STAFF);
  return question && <Question question={question} answer={answer} onAnswer={store} onLeave={onLeave} />;
}

const store = ({id}: QuestionDefinition, names: unknown) => void dispatch(enter(id, names));
