/*
 * Defines the page that gathers the signs of severity and the one that shows the verdict, where
 * first treatment is asked for if the sepsis is not severe. Both judge by severityOf, worked out
 * anew from the event and not read from the stored outcome, so title, questions and route agree.
 */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Result} from '../Result';
import {answerFirstTreatment, catchUpOnSeverity, handleEvaluateSevSepAnser} from './answering';
import {asksForSeverity} from './asked';
import {reportSeverity} from './deciding';
import {isOnPage, isTreatmentLocked, outcomeOf, Steps, type SepsisEvent} from './event';
import {fillFirstTreatment, fillSeverity} from './fromRecord';
import {sepsisPages, ticked, type SepsisRoute} from './pages';
import {RecordColumns} from './RecordColumns';
import {isSeverityKnown, severityOf} from './severity';

const {STEP_ONE_OUTCOME, STEP_TWO_OUTCOME} = ScenarioKeys;
const {PATIENT_HAS_SEPTIC_SHOCK_ID: SHOCK, PATIENT_HAS_SEVERE_SEPSIS_ID: SEVERE} = Outcomes;

const isSevere = (event: SepsisEvent) => [SHOCK, SEVERE].includes(severityOf(event) as never);

/**
 * A sepsis that is not severe has no entry and falls back to the plain title in Severity.
 */
const titles = new Map<number, string>([
  [SHOCK, 'This Patient Has Septic Shock'],
  [SEVERE, 'This Patient Has Severe Sepsis'],
]);

const Severity = () => (
  <Result
    isWarning
    text={useSelector(({scenario}) => titles.get(severityOf(scenario))) ?? 'Patient has Sepsis'}
  />
);

/**
 * Stricter than hasEarlierOutcomes: an outcome of 0 passes there, but not here.
 */
const hasEarlierSteps = (event: SepsisEvent) =>
  [STEP_ONE_OUTCOME, STEP_TWO_OUTCOME].every((key) => (outcomeOf(event, key) ?? 0) > 0);

/** What the bundles still lack is asked for first. */
const toBundles = (event: SepsisEvent): SepsisRoute =>
  isTreatmentLocked(event) ? 'InfectionResult' : 'SepsisSteps';

export const severityPages = sepsisPages({
  EvaluateSevereSepsis: (isFed) => ({
    title: 'Evaluate Sepsis Severity',
    intro: () => (
      <>
        <SubTitleText text="Does the patient have an ACUTE WORSENING of the following?" />
        {isFed && <RecordColumns />}
      </>
    ),
    step: Steps.SEVERITY,
    asks: asksForSeverity,
    isDense: !isFed,
    // The types left out are the ones that failingOrgans counts by tick; a blank one just adds
    // nothing.
    awaits: ({type}) => type !== 'checkBox' && type !== 'emrLabResult',
    takes: handleEvaluateSevSepAnser,
    opens: isFed ? fillSeverity : catchUpOnSeverity,
    isReady: ({scenario}) => isSeverityKnown(scenario),
    leaves: reportSeverity,
    back: 'SepsisSteps',
    // the record's orders stand in the bundles: a severe sepsis goes straight on to them
    leadsTo: (event) => {
      if (!hasEarlierSteps(event)) return 'SepsisSteps';
      // Example: with a high lactate, a fed event skips SevereResult and goes to InfectionResult
      // while treatment is locked, or else to the steps. A plain event sees the verdict first.
      return isFed && isSevere(event) ? toBundles(event) : 'SevereResult';
    },
  }),
  SevereResult: (isFed) => ({
    above: Severity,
    step: Steps.SEVERITY,
    // Once the sepsis is severe these questions vanish, and the bundles take over what was ticked
    // here.
    asks: (question, event) => isOnPage(1, question) && !isSevere(event),
    recordOf: ticked,
    ...(isFed && {opens: fillFirstTreatment}),
    takes: answerFirstTreatment,
    back: 'EvaluateSevereSepsis',
    leadsTo: (event) => (isSevere(event) ? toBundles(event) : 'SepsisSteps'),
    nextText: ({scenario}) => (isSevere(scenario) ? 'Begin Treatment Bundle' : 'Continue'),
  }),
});
