/*
 * Defines three pages of the sepsis pathway: the SIRS questions, their verdict, and the signs of
 * infection. Each entry is a function of isFed, which switches on the parts that draw on the
 * medical record, and it yields the questions, the operation that takes the answers and the route
 * that follows. The SIRS verdict is not stored here but worked out from the event by sirsOf at
 * each call, so title, questions and route change together.
 */
import {AppConfig} from '@/core/config';
import type {Operation, StoreState} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {
  answerInfection,
  answerOrders,
  catchUpOnInfection,
  fillFromRecord,
  handleSirsTestAnswer,
} from './answering';
import {isOnPage, outcomeOf, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {fillScreening} from './fromRecord';
import {sepsisPages, type SepsisRoute} from './pages';
import {criteriaOf, isCriterion, signsOf, sirsOf, type Sirs} from './screening';
import {SirsVitals} from './SirsVitals';

const sirsTitles: Record<Sirs, string> = {
  yes: 'This Patient Has SIRS',
  maybe: 'Patient May Have SIRS',
  no: 'This patient does not have SIRS',
};
const sirs = ({scenario}: StoreState) => sirsOf(scenario);
/**
 * A 'maybe' counts as SIRS here, so such a patient still gets the order questions and goes on to
 * infection.
 */
const hasSirs = (event: SepsisEvent) => sirsOf(event) !== 'no';

const Orders = () =>
  useSelector(sirs) === 'yes' ? (
    <SubTitleText isBold text="If infection is suspected, consider ordering:" />
  ) : null;

function infectionTitle({scenario}: StoreState): string {
  // A missing outcome is read as 0 and shares the neutral title with ids that are not positive.
  const outcome = outcomeOf(scenario, ScenarioKeys.STEP_ONE_OUTCOME) ?? 0;
  if (outcome <= 0) return 'Evaluate for Infection';
  return outcome === Outcomes.PATIENT_CURRENTLY_DOES_NOT_HAVE_SIRS_ID
    ? 'The Patient May Have SIRS'
    : 'The Patient Has SIRS';
}

/** The medical record also knows a lactate order and time zero: nothing is left to ask then. */
function afterSigns(event: SepsisEvent, isFed: boolean): SepsisRoute {
  const {custom} = event;
  const isScreened = (outcomeOf(event, ScenarioKeys.STEP_ONE_OUTCOME) ?? 0) > 0;
  // Labs that are unavailable settle the lactate as well as an order does.
  const isLactateSettled = custom[ScenarioKeys.LACTATE_ORDERED] || custom[ScenarioKeys.LABS_UNAVAILABLE];
  // Example: a fed event with a step one outcome of 1 and a lactate order, but no time zero, goes
  // to InfectionResult; with time zero it goes back to the steps.
  const isAllKnown = isFed && isLactateSettled && timeZeroOf(event);
  return isScreened && !isAllKnown ? 'InfectionResult' : 'SepsisSteps';
}

/** Orders answer nothing: how far they are is shown. */
const showOrders = (): Operation => (dispatch, getState) =>
  dispatch(fillFromRecord(pageOf(getState().scenario, Steps.SIRS, 1), () => () => undefined, true));

export const screeningPages = sepsisPages({
  SirsTest: (isFed) => ({
    title: isFed ? 'SIRS Screen' : 'Does the Patient Have SIRS?',
    ...(isFed && {intro: SirsVitals, opens: fillScreening}),
    step: Steps.SIRS,
    // This question depends on the configuration alone, whatever its page; the others must stand
    // on page 0.
    asks: (question) =>
      question.name === 'LarkspurInitialSepsisId' ? AppConfig.larkspurUser : isOnPage(0, question),
    takes: handleSirsTestAnswer,
    needs: isCriterion,
    isReady: ({scenario}) => criteriaOf(scenario).areAllAnswered,
    back: 'SepsisSteps',
    // A fed page skips the verdict when there is no SIRS; a plain one shows it in any case.
    leadsTo: (event) => (isFed && !hasSirs(event) ? 'SepsisSteps' : 'SirsResult'),
  }),

  SirsResult: (isFed) => ({
    title: (state) => sirsTitles[sirs(state)],
    intro: Orders,
    ...(isFed && {opens: showOrders}),
    step: Steps.SIRS,
    asks: (question, event) => isOnPage(1, question) && hasSirs(event),
    takes: answerOrders,
    isDense: !isFed,
    isSettled: () => true,
    back: 'SirsTest',
    leadsTo: (event) => (hasSirs(event) ? 'HasSirs' : 'SepsisSteps'),
    nextText: ({scenario}) => (hasSirs(scenario) ? 'Begin Evaluating for Infection' : 'Continue'),
  }),

  HasSirs: (isFed) => ({
    title: infectionTitle,
    intro: () => <SubTitleText isBold text="Does the patient have an infection or suspected infection?" />,
    opens: catchUpOnInfection,
    step: Steps.INFECTION,
    takes: answerInfection,
    isDense: true,
    // The test is against undefined, so a falsy result would count as an answer too.
    isReady: ({scenario}) => signsOf(scenario) !== undefined,
    missing: () => ({text: 'a sign, or that there is none'}),
    isSettled: () => true,
    back: 'SepsisSteps',
    leadsTo: (event) => afterSigns(event, isFed),
  }),
});
