/*
 * Leads from the rhythm question to the shock question within one screen. A local flag decides
 * which of the two is drawn; choosing a rhythm can set it, and going back clears it. Both parts
 * read their question and stored answer from the scenario and send presses back as dispatched
 * operations, so the screen itself holds no answers.
 */
import {useState} from 'react';

import {dispatch, navigate} from '@/core/runtime';
import {CodeScreen} from '@/frame/CodeScreen';
import {getDosingWeight, isPALSCB} from '@/protocols';
import type {ShockAnswer} from '@/questiontypes/operations';
import {compressionCycle} from '@/questiontypes/operations';
import {Question} from '@/questiontypes/Question';
import type {InputOf} from '@/scenariomodel/answerForms';
import {awaitsDelivery} from '@/scenariomodel/code/drugRules';
import {Questions} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {useSelector} from '@/ui/useSelector';

import {chooseRhythm, takeShockStep} from '../presses/operations';
import {useQuestion} from './CodeTimers';

interface RhythmAndShockCBProps {
  /** Opens at the shock, for a user who had left it to look at the document. */
  isShockSequence?: boolean;
  /** Asks again for a rhythm that needs correction. */
  replaceLastRhythm?: boolean;
}

/** Asks for the rhythm on the monitor. If it is shockable, the shock follows; otherwise compressions do. */
export function RhythmAndShockCB({isShockSequence = false}: RhythmAndShockCBProps) {
  // The prop gives the starting value. After that the state alone decides, and the page callback
  // passes the present value on, so that returning from elsewhere opens the same step again.
  const [isShock, setShock] = useState(isShockSequence);
  return (
    <CodeScreen
      asks
      page={() => navigate('RhythmAndShockCB', {isShockSequence: isShock})}
      backTarget={isShock ? () => setShock(false) : undefined}
      disablePatientInfo
    >
      {isShock ? <Shock /> : <Rhythm onShockable={() => setShock(true)} />}
    </CodeScreen>
  );
}

function Rhythm({onShockable}: {onShockable: () => void}) {
  const {question, answer} = useQuestion(Questions.RHYTHM);
  const cycle = useSelector(({scenario}) => compressionCycle(scenario));
  const choose = (_question: QuestionDefinition, value: unknown) => {
    // The result of the dispatch decides the next step: a truthy one moves on to the shock, any
    // other leaves the rhythm on the screen.
    if (dispatch(chooseRhythm(value as InputOf<'heartRhythm'>))) onShockable();
  };
  // Nothing is drawn while the scenario has no such question.
  return question && <Question question={question} answer={answer} cycle={cycle} onAnswer={choose} />;
}

function Shock() {
  const {question, answer} = useQuestion(Questions.SHOCKS);
  const isPALS = useSelector(({scenario}) => isPALSCB(scenario.answers));
  const weight = useSelector(({scenario}) => getDosingWeight(scenario.answers));
  // A missing flag counts as not charged.
  const charged = useSelector(({scenario}) => Boolean(scenario.custom.DISABLE_CHARGE_DEFIB));
  const isReady = useSelector(({scenario}) => awaitsDelivery(scenario.answers));
  const cycle = useSelector(({scenario}) => compressionCycle(scenario));
  return (
    question && (
      <Question
        question={question}
        answer={answer}
        isPALS={isPALS}
        weight={weight}
        charged={charged}
        isReady={isReady}
        cycle={cycle}
        onAnswer={takeStep}
      />
    )
  );
}

/**
 * The result is dropped, unlike that of the rhythm, so a shock step never switches this screen's
 * local state.
 */
const takeStep = (_question: QuestionDefinition, value: unknown, besides?: object) =>
  void dispatch(takeShockStep(value as ShockAnswer, besides));
