/*
 * Declares the pages of the heart attack pathway as settings for stepScreen, with small components
 * for the notes and headings on them. Which questions are asked, when a page is ready and where it
 * leads comes from the rules in routing; what an answer does is left to the handlers from
 * answering. The notes select from the store, so they follow a corrected answer while the page is
 * open. Where a page goes next is a fixed route, a rule read from the current state, or a
 * dispatched action.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {dispatch, getState, navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {formatTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import {againstFibrinolysis, isFibrinolysisGiven} from '@/scenariomodel/fibrinolysis';
import {lineOrdered, orderedElsewhere, orderOf} from '@/scenariomodel/heartAttackOrders';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {answerOf} from '@/scenariomodel/utils';
import type {OpenRoute} from '@/shell/routes';
import {asTitle} from '@/ui/headings';
import {Colors, Space} from '@/ui/theme';
import {ModalTitle, StepMicroText, SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Caution} from '../Caution';
import {Result} from '../Result';
import {stepScreen, type PathwayPage, type StepPage} from '../StepScreen';
import {
  answerFibrinolysis,
  answerFinding,
  answerInstability,
  answerOrder,
  answerReach,
  answerScore,
  answerSymptom,
  decideOnFibrinolysis,
  takeRiskOver,
} from './answering';
import {
  afterFindings,
  afterOrders,
  afterReach,
  againstGiving,
  areFindingsComplete,
  areSymptomsComplete,
  asksForFinding,
  asksForSymptom,
  asksOnPage,
  isForEverybody,
  isNeededForScore,
  isRiskWithoutFindings,
  isScoreComplete,
  isUnstable,
  lateNote,
  onsetNote,
  Pages,
  relativeNote,
  riskNote,
} from './routing';
import {areCriteriaComplete, isOnsetOver12Hours} from './rules';

/**
 * Places counted from 0. The rules in routing read the completion counts by the same places, 0 for
 * the symptoms and 2 for the findings, so the order must stay.
 */
const [SYMPTOMS, ORDERS, FINDINGS, TREATMENT, SCORE] = [0, 1, 2, 3, 4];

/**
 * Spread first on each page, so that a next given further down replaces this one.
 */
const home = {backTarget: 'HeartAttackSteps', next: 'HeartAttackSteps'} as const;

/**
 * The state is read when the page is left, not when this module loads, so the route follows the
 * latest answers.
 */
const leadsBy = (rule: (state: StoreState) => OpenRoute) => () => navigate(rule(getState()));

type OrderPage = Pick<StepPage, 'step' | 'asks' | 'shownAs' | 'awaits' | 'recordOf'>;
/**
 * What the pages of orders and treatment share. It is spread before a page's own settings, which
 * may therefore replace any of these, as the NON-STEMI page does with asks.
 */
const page = (step: number, number: number): OrderPage => ({
  step,
  asks: asksOnPage(number),
  shownAs: (question, {answers}) => {
    // The warning is looked up for the line that lineOrdered returns, not for the question that
    // came in. With no warning the line passes through unchanged.
    const line = lineOrdered(question, answers);
    const warningText = orderedElsewhere(line, answers);
    return warningText ? {...line, warningText} : line;
  },
  awaits: isForEverybody,
  recordOf: (question, {answers}) => orderOf(question, answers),
});

export const HeartAttackStepOne: PathwayPage = stepScreen({
  ...home,
  title: 'Heart Attack',
  step: SYMPTOMS,
  asks: asksForSymptom,
  // Until the pain question is answered, neither list of symptoms is asked; yes brings the typical
  // ones, no the others. A later correction only swaps the lists, so it no longer counts.
  bringsList: ({id}, {answers}) => id === Questions.CARDIAC_CHEST_PAIN && answerOf(answers, id) === undefined,
  answers: answerSymptom,
  isReady: areSymptomsComplete,
});

/**
 * Only a yes to available labs leads to the page of labs. A no or an open answer goes back to the
 * list of steps.
 */
export const HeartAttackStepTwo: PathwayPage = stepScreen({
  ...home,
  ...page(ORDERS, Pages.ORDERS),
  title: 'Heart Attack',
  answers: answerOrder,
  next: leadsBy(afterOrders),
});

export const HeartAttackStepTwoLabs: PathwayPage = stepScreen({
  ...home,
  ...page(ORDERS, Pages.LABS),
  title: 'Heart Attack',
});

/** It comes with the first answer, and has its room before. */
const Onset = () => (
  <View style={styles.caution}>
    <Caution text={useSelector(onsetNote)} />
  </View>
);

/**
 * Ready as soon as the findings decide: ST elevation alone is enough, while ST depression or a
 * raised troponin also needs the list of instability. Three times no leads on to the HEART score,
 * anything else to the list of steps.
 */
export const HeartAttackStepThree: PathwayPage = stepScreen({
  ...home,
  above: Onset,
  title: 'STEMI vs. Non-STEMI',
  step: FINDINGS,
  asks: asksForFinding,
  answers: answerFinding,
  isReady: areFindingsComplete,
  next: leadsBy(afterFindings),
});

/** The title of a page that may lead to the drug, until a note speaks against it. Nothing moves when that comes. */
const TitleOrNote = ({note, children}: {note: string; children: ReactNode}) => (
  <View {...(note && asTitle)} style={styles.caution}>
    {note ? <Caution text={note} /> : children}
  </View>
);

/**
 * An onset that is unknown or over 12 hours puts a caution in place of the title. Once the drug is
 * given the note is empty and the title is back.
 */
const DrugOrCatheter = () => (
  <TitleOrNote note={useSelector(lateNote)}>
    <ModalTitle titleText="Fibrinolytic therapy or PCI-lasting less than 12 hrs" />
  </TitleOrNote>
);

/**
 * The criteria for the drug follow only if no catheter is in reach and the onset is known to be
 * under 12 hours, or the drug was already given. An unknown onset leads to the catheter.
 */
export const HeartAttackStepFour: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.PCI_IN_REACH),
  above: DrugOrCatheter,
  answers: answerReach,
  next: leadsBy(afterReach),
});

const Against = () => <Caution text={useSelector(({scenario}) => againstFibrinolysis(scenario))} />;
const RelativeExclusions = () => (
  <>
    <Against />
    <Caution text={useSelector(relativeNote)} />
  </>
);

export const HeartAttackFibrCriteria: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.FIBRINOLYSIS_CRITERIA),
  above: DrugOrCatheter,
  intro: RelativeExclusions,
  answers: answerFibrinolysis,
  // Complete does not mean met. A no to the inclusion criteria makes the page ready too, since
  // that also decides: for the catheter.
  isReady: ({scenario}) => areCriteriaComplete(scenario.answers),
  next: () => dispatch(decideOnFibrinolysis()),
});

const GIVEN = 'Fibrinolytic Therapy Initiated';
/**
 * The note is empty once the drug is given, so a late onset cannot hide the result.
 */
const Fibrinolysis = () => (
  <TitleOrNote note={useSelector(againstGiving)}>
    {useSelector(({scenario}) => isFibrinolysisGiven(scenario)) ? (
      <Result text={GIVEN} />
    ) : (
      <ModalTitle titleText="Complete checklist and give Fibronlytic treatment." />
    )}
  </TitleOrNote>
);

export const HeartAttackFibrChecklist: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.FIBRINOLYSIS),
  above: Fibrinolysis,
  intro: Against,
  answers: answerFibrinolysis,
  // True while a note speaks against the drug, and false again once it is given, because
  // againstGiving is then empty.
  isSettled: (state) => againstGiving(state) !== '',
});

/** Who goes on to a catheter after the drug bleeds more easily. */
function GivenBefore() {
  const given = useSelector(({scenario}) =>
    answerOf(scenario.answers, ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME),
  );
  return (
    <>
      {given && <Result text={`${GIVEN} ${formatTime(given.time, 'HH:mm')}`} />}
      <Against />
    </>
  );
}

export const HeartAttackPCIOnly: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.PCI),
  intro: GivenBefore,
  title:
    'Complete Checklist and provide PCI or Transfer patient to a PCI capable facility ( 90 min timeframe)',
});

/**
 * Null, an unknown onset, shows nothing here, unlike in lateNote, which warns of it.
 */
const LateOnset = () =>
  useSelector(({scenario}) => isOnsetOver12Hours(scenario)) ? (
    <SubTitleText text="Onset 12 Hour Banner Here!" />
  ) : null;

/** Opened by no other screen. */
export const HeartAttackPCI: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.PCI_ORDERS),
  title: 'Fibrinolytics therapy or PCI-lasting less than 12 hrs',
  intro: LateOnset,
  next: 'HeartAttackFibrChecklist',
});

/**
 * Uses the same isUnstable as the orders below it, so heading and orders change together. A list
 * not yet answered counts as stable.
 */
function NonStemiHeading() {
  return useSelector(({scenario}) => isUnstable(scenario)) ? (
    <>
      <ModalTitle titleText="Non-STEMI with qualifier." />
      <SubTitleText text="Consider Early Invasive Strategy (angiography in first 24 hours)" />
      <SubTitleText text="Initiate DAPT and Anticoagulants:" />
    </>
  ) : (
    <>
      <ModalTitle titleText="Non-STEMI" />
      <SubTitleText text="Medical management Initiate DAPT and Anticoagulants:" />
    </>
  );
}

export const HeartAttackNonStemi: PathwayPage = stepScreen({
  ...home,
  ...page(TREATMENT, Pages.NON_STEMI),
  above: NonStemiHeading,
  // Chosen anew for each question: signs at places 0 and 2 ask page 7, while "none" at place 5 or
  // an open list asks page 6.
  asks: (question, event) =>
    asksOnPage(isUnstable(event) ? Pages.UNSTABLE_NON_STEMI : Pages.NON_STEMI)(question, event),
});

export const HeartAttackStepFive: PathwayPage = stepScreen({
  ...home,
  title: 'Heart Attack',
  step: SCORE,
  answers: answerScore,
  // Four answers are enough to go on; the troponin level may come later and raise the score.
  isReady: ({scenario}) => isScoreComplete(scenario.answers),
  needs: isNeededForScore,
  // without the troponin level the score is too low: it stays the next question
  isSettled: () => false,
  next: 'HeartAttackScoreResult',
});

const Risk = () => <Result text={useSelector(riskNote)} />;

/**
 * The step is that of the findings, not of the score, because the one question asked here is the
 * list of instability.
 */
export const HeartAttackScoreResult: PathwayPage = stepScreen({
  ...home,
  title: 'Heart Attack Score Result',
  intro: Risk,
  step: FINDINGS,
  // With all findings negative, 5 points are an intermediate risk and bring the question; 2 points
  // are low and leave only the result.
  asks: ({id}, event) => id === Questions.INSTABILITY && isRiskWithoutFindings(event),
  answers: answerInstability,
  next: () => dispatch(takeRiskOver()),
});

/**
 * Shown when all findings are negative and the score is missing, or is low with some of its four
 * needed answers still open. It asks nothing itself.
 */
export const HeartAttackRunScore: PathwayPage = stepScreen({
  ...home,
  title: 'Run Heart Score',
  intro: () => <SubTitleText text="Need to run Heart Score to determine risk factor.  Proceed to step 5." />,
});

/**
 * Each text is also its key in the list below, so no two may be the same.
 */
const OTHER_CAUSES = [
  '- Pulmonary Causes- Pneumonia, Pneumothorax, Pleuritis',
  '- Gastrointestinal Causes- GERD, Esophageal Spasms, Peptic Ulcer Disease, Pancratitits, Biliary Disease ',
  '- Other Causes- Costochondritis, Cervical Radiculopathy, Psychiatic Disorders, Sickle Cell Disease, Herpes Zoster',
];

export const HeartAttackLowProb: PathwayPage = stepScreen({
  ...home,
  title: 'Low Probability of Heart Attack',
  // The 0-3 in this text is the low range of riskOf; a change to one needs the other.
  intro: () => (
    <>
      <SubTitleText text="Repeat Troponin and ECG at 3 hours" />
      <SubTitleText text="Risk Stratify with HEART SCORE" />
      <SubTitleText text="A Heart Score of 0-3 has a 0.9-1.7% risk of Major Adverse Cardiac Event (Defined as AMI, PCI, CABG, or death). In multiple HEART score studies, these patients were ultimately not admitted into the hospital for inpatient stay." />
      <View style={styles.causes}>
        <SubTitleText text="Non-ischemic Causes of Chest Pain:" />
        {OTHER_CAUSES.map((cause) => (
          <StepMicroText key={cause} text={cause} />
        ))}
      </View>
    </>
  ),
});

const styles = createStyles({
  // two lines of text
  caution: {minHeight: 80},
  causes: {gap: Space.s, borderTopWidth: 1, borderTopColor: Colors.dividersLight},
});
