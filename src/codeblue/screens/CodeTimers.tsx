/**
 * The questions of the compressions screen. Each is drawn by itself, so a passing second redraws one timer and not the
 * screen.
 */
import {shallowEqual} from 'react-redux';

import {dispatch} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {getPALSWeightOrNull, isPALSCB, medTimerDose} from '@/protocols';
import {Question} from '@/questiontypes/Question';
import type {InputOf} from '@/scenariomodel/answerForms';
import {timerSecondsLeft} from '@/scenariomodel/code/clocks';
import {drugGiven} from '@/scenariomodel/code/doses';
import {awaitsCompressions, drugTimerState} from '@/scenariomodel/code/drugTimer';
import {MIN_TIMER_LIMIT} from '@/scenariomodel/constants';
import {Questions, ScenarioKeys, type Drug} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import {setPreChargeDefib} from '@/scenariomodel/scenario/setters';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf, questionOf} from '@/scenariomodel/utils';
import {useRunning} from '@/ui/useRunning';
import {useSelector} from '@/ui/useSelector';

import {enter} from '../answers';
import {analyzeNow, pressDrug, startCycle} from '../presses/operations';

const {COMPRESSIONS, DEVICE} = Questions;

/**
 * Two selectors, each returning what one lookup gives. A single one that built an object with both
 * would return a new object each time and cause needless redraws.
 */
export function useQuestion(id: number) {
  const question = useSelector(({scenario}) => questionOf(scenario, id));
  const answer = useSelector(({scenario}) => scenario.answers[id] as object | null | undefined);
  return {question, answer};
}

export function CompressionTimer({isSmall}: {isSmall: boolean}) {
  const {question, answer} = useQuestion(COMPRESSIONS);
  return question && <Question question={question} answer={answer} isSmall={isSmall} onAnswer={start} />;
}

/**
 * Takes no notice of the question and value that Question passes, since starting a cycle needs
 * neither.
 */
const start = () => void dispatch(startCycle());

export function DrugTimer({id}: {id: Drug}) {
  const question = useSelector(({scenario}) => questionOf(scenario, id));
  // `next` is a prop of its own, and the rest is passed on as the answer. The shallow comparison
  // avoids a redraw when the fields are the same in a new object.
  const {next, ...timer} = useSelector(({scenario}) => drugGiven(scenario, id), shallowEqual);
  const isPALS = useSelector(({scenario}) => isPALSCB(scenario.answers));
  const disabled = useSelector(({scenario}) => awaitsCompressions(scenario));
  const isIvIo = useSelector(({scenario}) => Boolean(scenario.custom[ScenarioKeys.PALS_EPI_IVIO]));
  // This selector gets the time as well, because a drug goes from 'running' to 'ready' without any
  // change in the store. It gives a word and not the seconds, so the result stays the same through
  // most of the wait.
  const state = useRunning(({scenario}, now) => drugTimerState(id, scenario, now));
  // Only children get a dose from here; for adults it is null.
  const dose = useSelector(({scenario}) => (isPALS ? medTimerDose(id, scenario) : null), shallowEqual);
  // Stands below all the hooks, so that their order stays the same when the timer is hidden or
  // comes back.
  if (!question || state === 'hidden') return null;
  return (
    <Question
      question={question}
      answer={timer}
      next={next}
      state={state}
      disabled={disabled}
      isPALS={isPALS}
      dose={dose}
      isIvIo={isIvIo}
      onRoute={setRoute}
      onAnswer={give}
    />
  );
}

/**
 * The cast holds because DrugTimer takes only the id of a drug and looks up its question by that
 * id.
 */
const give = ({id}: QuestionDefinition) => void dispatch(pressDrug(id as Drug));

const setRoute = (isIvIo: boolean) => void dispatch(updateCustom(ScenarioKeys.PALS_EPI_IVIO, isIvIo));

/**
 * Draws nothing for a child whose weight is missing, as deviceView is null then. Otherwise the
 * fields of the view become props of the question.
 */
export function DeviceChoice({isLow}: {isLow?: boolean}) {
  const {question, answer} = useQuestion(DEVICE);
  const view = useSelector(deviceView, shallowEqual);
  const cycle = useRunning(cycleState);
  if (!question || !view) return null;
  return (
    <Question
      question={question}
      answer={answer}
      isLow={isLow}
      cycle={cycle}
      onAnswer={answerDevice}
      onPreCharge={setCharge}
      {...view}
    />
  );
}

/** Whether a device was chosen. After that, the question only asks for a charge at the end of each cycle. */
export const isDeviceChosen = ({scenario: {custom}}: StoreState): boolean =>
  !custom[ScenarioKeys.SHOW_AVAILABLE_DEVICES] || Boolean(custom[ScenarioKeys.DEVICE_SELECTED]);

/**
 * Builds a new object on each call, so its caller has to compare with shallowEqual.
 */
function deviceView(state: StoreState) {
  const {scenario} = state;
  const {answers, preChargeDefib} = scenario;
  if (isPALSCB(answers) && !getPALSWeightOrNull(answers)) return null;
  return {
    disabled: awaitsCompressions(scenario),
    analysed: isDeviceChosen(state),
    preCharged: Boolean(preChargeDefib),
  } as const;
}

/**
 * Below zero means that no cycle is being timed, and a missing question is treated the same way
 * through -1. Exactly MIN_TIMER_LIMIT seconds already counts as 'ending'.
 */
function cycleState({scenario}: StoreState, now: Date): 'resting' | 'ending' | 'running' {
  const question = questionOf(scenario, COMPRESSIONS);
  const seconds = question ? timerSecondsLeft(question, answerOf(scenario.answers, COMPRESSIONS), now) : -1;
  return seconds < 0 ? 'resting' : seconds <= MIN_TIMER_LIMIT ? 'ending' : 'running';
}

const setCharge = (isCharged: boolean) => void dispatch(setPreChargeDefib(isCharged));

/**
 * The third argument decides: with it, the report goes to analyzeNow; without it, the choice is
 * only entered as the answer to the device question. A caller that drops it would never start the
 * analysis.
 */
function answerDevice(_question: QuestionDefinition, value: unknown, besides?: object): void {
  const report = value as InputOf<'selectDevice'>;
  dispatch(besides ? analyzeNow(report) : enter(DEVICE, report));
}

/** Whether the patient is a child whose weight wasn't entered. */
export const awaitsWeight = ({scenario: {answers}}: StoreState): boolean =>
  isPALSCB(answers) && !getPALSWeightOrNull(answers);
