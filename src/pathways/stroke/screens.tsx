/*
 * Describes each stroke page to stepScreen: its step, what it asks, what it warns of and where it
 * leads. The plain steps return to the list of steps, while the treatment step is spread over
 * several pages that share its questions. There the options lead to eligibility or straight to the
 * page for no candidate, and eligibility leads to one of three result pages or back to the list.
 * Headings and cautions are selected from the store, so they follow changes to the event while a
 * page is open.
 */
import {dispatch} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {againstOrder, againstTpa, isTooLate, isTpaOrdered} from '@/scenariomodel/strokeDrug';
import {PRE_TREATMENT} from '@/scenariomodel/strokeScale';
import type {ScenarioCustom} from '@/scenariomodel/types';
import {ModalTitle} from '@/ui/titles';
import {useClock} from '@/ui/useClock';
import {useSelector} from '@/ui/useSelector';

import {Caution} from '../Caution';
import {Result} from '../Result';
import {stepScreen, type PathwayPage, type StepPage} from '../StepScreen';
import {answerForCandidate, answerForDecision, answerSymptom, carryOut, dropOtherSymptoms} from './answering';
import {
  afterEligibility,
  afterOptions,
  areOptionsComplete,
  asksAsOption,
  asksForEligibility,
  asksInFirstStep,
  awaitsForEligibility,
  isEligibilityComplete,
  isNoCandidate,
  isOnPage,
  isRuledOut,
  ORDERS,
  Pages,
  POST_TREATMENT,
  SYMPTOMS,
  thirdHourNote,
  timeWarning,
  TREATMENT,
} from './rules';

/**
 * Turns a rule on the event into a selector on the whole store, so that the rules needn't know the
 * store.
 */
const ofEvent =
  <Result,>(rule: (event: StoreState['scenario']) => Result) =>
  ({scenario}: StoreState): Result =>
    rule(scenario);

/**
 * One flag that is set is enough.
 */
const hasFlag = (...flags: (keyof ScenarioCustom)[]) =>
  ofEvent(({custom}) => flags.some((flag) => custom[flag]));

const home = {backTarget: 'StrokeSteps', next: 'StrokeSteps'} as const;

export const StrokeStepOne: PathwayPage = stepScreen({
  ...home,
  title: 'Is this a stroke?',
  step: SYMPTOMS,
  asks: asksInFirstStep,
  inputs: (_, event) => ({showWarning: isTooLate(event)}),
  answers: answerSymptom,
  follows: dropOtherSymptoms,
});
/**
 * The points entered here decide between the two candidate pages: below 5 the drug is considered,
 * from 5 on the patient is a candidate.
 */
export const StrokeStepTwo: PathwayPage = stepScreen({
  ...home,
  title: 'Pre-Treatment NIH',
  step: PRE_TREATMENT,
});
export const StrokeStepThree: PathwayPage = stepScreen({
  ...home,
  title: 'Lab/Radiology Ordered',
  step: ORDERS,
});
export const StrokeStepFive: PathwayPage = stepScreen({
  ...home,
  title: 'Post-Treatment NIH',
  step: POST_TREATMENT,
});

const NO_CANDIDATE = 'Patient is not an IV TPA Candidate';
const AgainstOrder = () => <Caution text={useSelector(ofEvent(againstOrder))} />;
/**
 * The first caution ends with an order for the drug, since isRuledOut is false from then on;
 * objections to the order itself come from the second.
 */
const RuledOut = () => (
  <>
    <Caution text={useSelector(ofEvent(isRuledOut)) && NO_CANDIDATE} />
    <AgainstOrder />
  </>
);

export const StrokeStepFour: PathwayPage = stepScreen({
  backTarget: 'StrokeSteps',
  above: RuledOut,
  title: 'Treatment Options',
  step: TREATMENT,
  asks: asksAsOption,
  answers: answerForDecision,
  isReady: ofEvent(areOptionsComplete),
  // The rule is handed over, not its result, so nothing is decided before the button is pressed.
  next: () => dispatch(carryOut(afterOptions)),
});

/**
 * More is asked than awaited: the consult and the other diagnosis are shown but don't keep the
 * page from being ready.
 */
export const IVTPA: PathwayPage = stepScreen({
  backTarget: 'StrokeStepFour',
  above: RuledOut,
  title: 'Is the Patient IV TPA Eligible?',
  step: TREATMENT,
  asks: asksForEligibility,
  // This flag is set by a yes to 3 to 4.5 hours, as long as the whole window is also answered with
  // yes.
  inputs: (_, {custom}) => ({
    showAdditional: Boolean(custom[ScenarioKeys.SHOW_ADDITIONAL_RELATIVE_OPTIONS]),
  }),
  awaits: awaitsForEligibility,
  warns: timeWarning,
  answers: answerForDecision,
  isReady: ofEvent(isEligibilityComplete),
  // For example, 4 points without exclusions record outcome 11 and open IVTPAconsider; a missing
  // last normal time leads to the list of steps instead.
  next: () => dispatch(carryOut(afterEligibility)),
});

const IntensiveCare = () => (
  <ModalTitle titleText="Patient needs to be admitted to the ICU for close monitoring" />
);

/**
 * Only questions with a list of pages belong to results; those with a single number are options or
 * eligibility. The pages for candidates count as settled once the patient is no longer one, which
 * an order for the drug prevents.
 */
const resultPage = (page: number): Pick<StepPage, 'step' | 'asks' | 'isSettled' | 'next'> => ({
  step: TREATMENT,
  // another phone may have ordered the drug while this page was open: aspirin isn't offered beside it
  asks: (question, event) =>
    Array.isArray(question.PageIndex) &&
    isOnPage(page, question) &&
    !(page === Pages.NO_CANDIDATE && isTpaOrdered(event)),
  isSettled: ofEvent((event) => page !== Pages.NO_CANDIDATE && isNoCandidate(event)),
  next: 'StrokeSteps',
});

function ThirdHour() {
  const event = useSelector(({scenario}) => scenario);
  // The date is made inside the callback, so that each evaluation uses the current time and not
  // that of the render.
  return <Caution text={useClock(() => thirdHourNote(event, new Date()))} />;
}

/** The heading of a page for who may get the drug, until that is no longer so. */
function CandidateResult({text}: {text: string}) {
  const isOver = useSelector(ofEvent(isNoCandidate));
  const isOrdered = useSelector(ofEvent(isTpaOrdered));
  // Either laboratory value that is still pending brings up the same caution.
  const isLabPending = useSelector(hasFlag(ScenarioKeys.INR_WARNING, ScenarioKeys.PLATELET_WARNING));
  const isRelative = useSelector(hasFlag(ScenarioKeys.RELATIVE_WARNING));
  return (
    <>
      {isOver ? <Caution text={NO_CANDIDATE} /> : <Result text={isOrdered ? 'IV TPA ordered' : text} />}
      <Caution text={useSelector(ofEvent(againstTpa))} />
      <ThirdHour />
      <Caution text={isLabPending && 'Lab Results Pending'} />
      <Caution text={isRelative && 'Relative Exclusions Present'} />
    </>
  );
}

export const IVTPAconsider: PathwayPage = stepScreen({
  ...resultPage(Pages.CONSIDER),
  backTarget: 'IVTPA',
  above: () => <CandidateResult text="Highly consider giving IV TPA" />,
  intro: IntensiveCare,
  answers: answerForCandidate,
});

export const IVTPAcandidate: PathwayPage = stepScreen({
  ...resultPage(Pages.CANDIDATE),
  backTarget: 'IVTPA',
  above: () => <CandidateResult text="Patient is an IV TPA Candidate" />,
  below: IntensiveCare,
  answers: answerForCandidate,
});

function NoCandidateResult() {
  const isOrdered = useSelector(ofEvent(isTpaOrdered));
  return (
    <>
      <Result text={isOrdered ? 'IV TPA ordered' : 'Patient does not appear to be an IV TPA candidate'} />
      <AgainstOrder />
    </>
  );
}

/**
 * Both the options and the eligibility page can lead here, but the way back is to the options in
 * either case. Once the drug is ordered, this page asks nothing more.
 */
export const NonIVTPA: PathwayPage = stepScreen({
  ...resultPage(Pages.NO_CANDIDATE),
  backTarget: 'StrokeStepFour',
  above: NoCandidateResult,
  below: IntensiveCare,
});
