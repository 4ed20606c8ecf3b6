/*
 * Defines the three treatment pages of a sepsis as plain descriptions, which `sepsisPages` turns
 * into components. Each builder is told whether the page is fed from the patient's record, and
 * picks its intro, its opening step and its answer handler accordingly. The path runs from the
 * three-hour bundle to the six-hour bundle, and from there either to the reassessment of a shock
 * or straight back to the list of steps. Headings are computed per question from the questions
 * that the event's protocol has on the same page.
 */
import {CheckBoxRow} from '@/questiontypes/controls/CheckBoxRow';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Result} from '../Result';
import {answerReassessment, handleSixHourAnswer, handleThreeHourAnswer} from './answering';
import {asksInSixHours, asksInThreeHours, isVasopressor, placeInSixHours} from './asked';
import {isNeededInSixHours, isReassessed, needsReassessment} from './bundles';
import {isWithoutLabs, pageOf, Steps, type SepsisEvent} from './event';
import {answerSixHours, fillSixHours, fillThreeHours} from './fromRecord';
import {sepsisPages, ticked} from './pages';

const {HIGH_LACTATE, VERY_HIGH_LACTATE} = ScenarioKeys;

/**
 * Makes a component around a test for shock. The selector yields one of two strings, so the banner
 * changes only when the wording does.
 */
const resultOf = (isShock: (event: SepsisEvent) => boolean) =>
  function Severity() {
    const severity = useSelector(({scenario}) => (isShock(scenario) ? 'Septic Shock' : 'Severe Sepsis'));
    return <Result isWarning text={`Patient has ${severity}`} />;
  };

/**
 * The flag for a high level is looked at first and wins if both are set; with neither set the text
 * is '< 2'.
 */
function firstLactate(event: SepsisEvent): string {
  if (event.custom[HIGH_LACTATE]) return '≥ 2';
  return event.custom[VERY_HIGH_LACTATE] ? '≥ 4' : '< 2';
}

function FirstLactate() {
  // Without this check an event that has no labs would claim '< 2', since no flag is set.
  const isUnknown = useSelector(({scenario}) => isWithoutLabs(scenario));
  const band = useSelector(({scenario}) => firstLactate(scenario));
  return isUnknown ? null : <CheckBoxRow checkState checkText={`Initial Lactate level is ${band}`} />;
}

/** A question may be shown in another form than the protocol has it in. */
const isFirst = ({id}: QuestionDefinition, event: SepsisEvent, page: number, group: typeof isVasopressor) =>
  pageOf(event, Steps.TREATMENT, page).find(group)?.id === id;

/**
 * Gives false for every vasopressor but the first, so the heading stands once, above the group.
 */
const vasopressorHeading = (question: QuestionDefinition, event: SepsisEvent) =>
  isFirst(question, event, 1, isVasopressor) && 'Vasopressors Initiated';

const isExam = ({part}: QuestionDefinition) => part === 1;

/**
 * Exams are the questions of part 1. The second heading needs part 2 and the first place among all
 * that are no exams: with parts 1, 1, 2, 2 the headings stand above the first and the third
 * question.
 */
function reassessmentHeading(question: QuestionDefinition, event: SepsisEvent): string | false {
  if (isExam(question)) return isFirst(question, event, 2, isExam) && 'Practioner to perform THIS';
  return (
    question.part === 2 &&
    isFirst(question, event, 2, (other) => !isExam(other)) &&
    'Or Order TWO of the FOLLOWING'
  );
}

export const treatmentPages = sepsisPages({
  // Spreading `false` adds nothing, so a page that is not fed has no `opens` at all.
  ThreeHourBundle: (isFed) => ({
    above: resultOf(({custom}) => Boolean(custom[VERY_HIGH_LACTATE])),
    intro: () => (
      <>
        {!isFed && <FirstLactate />}
        <SubTitleText text="To be completed within 3 hours: " />
      </>
    ),
    step: Steps.TREATMENT,
    asks: asksInThreeHours,
    recordOf: ticked,
    ...(isFed && {opens: fillThreeHours}),
    takes: handleThreeHourAnswer,
    back: 'SepsisSteps',
    leadsTo: 'SixHourBundle',
  }),
  SixHourBundle: (isFed) => ({
    above: resultOf(needsReassessment),
    intro: isFed ? undefined : () => <SubTitleText text="To be completed within 6 hours" />,
    step: Steps.TREATMENT,
    asks: asksInSixHours,
    places: placeInSixHours,
    awaits: isNeededInSixHours,
    heads: vasopressorHeading,
    ...(isFed && {opens: fillSixHours}),
    takes: isFed ? answerSixHours : handleSixHourAnswer,
    back: 'ThreeHourBundle',
    // Decided from the event at hand, by the same rule that chooses the banner above, so banner
    // and next page agree.
    leadsTo: (event) => (needsReassessment(event) ? 'SixHourSepticShock' : 'SepsisSteps'),
  }),
  SixHourSepticShock: () => ({
    above: () => <Result isWarning text="Patient has Septic Shock" />,
    intro: () => (
      <>
        <SubTitleText text="To be completed within 6 hours: " />
        <SubTitleText text="Patient needs volume status and/or tissue perfusion reassessed." />
      </>
    ),
    step: Steps.TREATMENT,
    // The same page index that `reassessmentHeading` searches; change both together, or the
    // headings get lost.
    asks: ({pageIndex}) => pageIndex === 2,
    heads: reassessmentHeading,
    isSettled: ({scenario}) => isReassessed(scenario),
    takes: answerReassessment,
    back: 'SixHourBundle',
    leadsTo: 'SepsisSteps',
  }),
});
