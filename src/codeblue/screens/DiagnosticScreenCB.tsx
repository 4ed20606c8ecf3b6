/*
 * Asks two questions on one screen, breathing and then pulse, with a local id choosing which is
 * shown. Each answer is dispatched to the store. The breathing answer also moves the id on, while
 * the pulse answer leaves it as it is. The action button bypasses both questions and dispatches
 * beginArrest directly.
 */
import {useState} from 'react';

import {dispatch, getState, navigate} from '@/core/runtime';
import {CodeActionButton} from '@/frame/CodeActionButton';
import {CodeScreen} from '@/frame/CodeScreen';
import {isAdultOnlyMode, isPALSCB} from '@/protocols';
import {Settling} from '@/ui/Settling';
import {Question} from '@/questiontypes/Question';
import {wayBackFromSlip} from '@/scenariomodel/code/leading';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';
import {trans} from '@/ui/translations';
import {useSelector} from '@/ui/useSelector';

import {answerBreathing, answerPulse, beginArrest} from '../presses/operations';
import {useQuestion} from './CodeTimers';

const {BREATHING, PULSE} = Questions;

/** Asks whether the patient breathes and has a pulse, one question after the other. */
export function DiagnosticScreenCB() {
  // The initializer runs only on mount. With a breathing answer already stored, the screen opens
  // at the pulse; later store changes do not move it.
  const [id, setId] = useState<number>(() =>
    answerOf(getState().scenario.answers, BREATHING) ? PULSE : BREATHING,
  );
  const {question, answer} = useQuestion(id);
  const isPALS = useSelector(({scenario}) => isPALSCB(scenario.answers));
  const isAdultOnly = useSelector(({user}) => isAdultOnlyMode(user.FeatureAccess));
  const wayBack = useSelector(wayBackFromSlip);
  // Back from the pulse stays on this screen and shows breathing again; back from breathing leaves
  // it. In adult-only mode wayBack replaces this function for both questions.
  const goBack = () => (id === PULSE ? setId(BREATHING) : chooseAgain());
  const onAnswer = (_question: QuestionDefinition, value: unknown) => {
    // Returns before setId, so the pulse answer never reaches answerBreathing.
    if (id === PULSE) return void dispatch(answerPulse(value as boolean | number));
    dispatch(answerBreathing(value as number));
    setId(PULSE);
  };
  return (
    <CodeScreen
      asks
      page="DiagnosticScreenCB"
      backTarget={isAdultOnly ? wayBack : goBack}
      actions={
        <CodeActionButton
          kind="blue"
          text={trans('cprInProgress')}
          onPress={() => dispatch(beginArrest(true))}
        />
      }
    >
      <Settling after={id}>
        {question && <Question question={question} answer={answer} isPALS={isPALS} onAnswer={onAnswer} />}
      </Settling>
    </CodeScreen>
  );
}

/**
 * The flag is dispatched before navigating, so that CBPathway opens with it already requested.
 */
function chooseAgain(): void {
  dispatch(updateCustom(ScenarioKeys.PALS_REANSWER_PALS_QUESTION, true));
  navigate('CBPathway');
}
