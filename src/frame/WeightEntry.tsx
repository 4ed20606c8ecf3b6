/*
 * Puts the weight question of a code on display and hands each answer to `enterWeight`.
 * `WeightEntry` is the bare question with its stored answer; `WeightPage` wraps it in a modal and
 * passes its own `onClose` as `onEntered`, so that entering a weight also closes the page.
 */
import {useCallback} from 'react';
import {shallowEqual} from 'react-redux';

import {operations} from '@/core/runtime';
import {Question} from '@/questiontypes/Question';
import type {InputOf} from '@/scenariomodel/answerForms';
import {weightThatCounts} from '@/scenariomodel/code/weight';
import {PALS_WEIGHT_QUESTION_NUMBER, ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';
import {ModalPage} from '@/ui/ModalPage';
import {Colors} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {editPatient} from './editPatient';

/** Asks for a child's weight, because doses depend on it. */
export function WeightEntry({inFocus, onEntered}: {inFocus?: boolean; onEntered?: () => void}) {
  const question = useSelector(({scenario}) => questionOf(scenario, PALS_WEIGHT_QUESTION_NUMBER));
  const answer = useSelector(({scenario}) => weightThatCounts(scenario.answers), shallowEqual);
  const estimated = useSelector(({scenario}) => Boolean(scenario.custom[ScenarioKeys.PALS_WEIGHT_ESTIMATED]));
  // Keeps its identity as long as `onEntered` does, so a caller should pass a stable function.
  const store = useCallback(
    (_question: QuestionDefinition, value: unknown) => {
      // The cast checks nothing at run time. The weight is handed over before `onEntered` runs,
      // which may close the page.
      operations().enterWeight(value as InputOf<'weightAndType'>);
      onEntered?.();
    },
    [onEntered],
  );
  // Without the weight question in the scenario nothing is drawn; the hooks above must run
  // regardless.
  if (!question) return null;
  return (
    <Question question={question} answer={answer} inFocus={inFocus} estimated={estimated} onAnswer={store} />
  );
}

/**
 * Corrects the weight for whoever has started a code without a sign-in: doses can't wait for a password. The name still
 * needs one.
 */
export function WeightPage({onClose}: {onClose: () => void}) {
  return (
    <ModalPage
      visible
      title="Weight"
      onClose={onClose}
      buttons={[{text: 'Sign In to Add the Name', color: Colors.blueBase, onPress: () => editPatient()}]}
    >
      <WeightEntry onEntered={onClose} />
    </ModalPage>
  );
}
