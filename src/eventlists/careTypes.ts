/** What tells the kinds of care apart where events are listed and started. */
import type {ImageSourcePropType} from 'react-native';

import {CareScenarioIds} from '@/scenariomodel/constants';
import {Questions} from '@/scenariomodel/keys';
import {answerOf} from '@/scenariomodel/utils';
import type {NavigationTarget} from '@/shell/routes';
import {Images} from '@/ui/images';
import {Colors} from '@/ui/theme';

import {since, timeWithoutPulse, type Clock} from './clocks';

export interface CareType {
  id: number;
  /** On the button that starts an event. */
  startLabel: string;
  icon: ImageSourcePropType;
  /** What follows the patient's details. A code starts without them. */
  steps?: NavigationTarget;
  colour: string;
  /** The same colour, dark enough to be read on white. */
  ink: string;
  /** Where the history of events has another one. */
  archivedColour?: string;
  clockLabel: string;
  clock: Clock;
}

const sepsisLook = {
  icon: Images.sepsisIcon,
  colour: Colors.orangeBackground,
  ink: '#B3560B',
  clockLabel: 'Time Zero',
  clock: since((answers) => answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer),
};

/** In the order in which they are offered. */
export const careTypes: readonly CareType[] = [
  {id: CareScenarioIds.SEPSISID, startLabel: 'Sepsis', steps: 'SepsisSteps', ...sepsisLook},
  {
    id: CareScenarioIds.STROKEID,
    startLabel: 'Stroke',
    steps: 'StrokeSteps',
    icon: Images.strokeIcon,
    colour: Colors.greenBackground,
    ink: '#1A7F4B',
    clockLabel: 'Time Last Normal',
    clock: since((answers) => answerOf(answers, Questions.STROKE_LAST_NORMAL)?.SelectionText),
  },
  {
    id: CareScenarioIds.CODEBLUEID,
    startLabel: 'Resuscitation',
    icon: Images.codeblueIcon,
    colour: Colors.blueBase,
    ink: Colors.blueBase,
    clockLabel: 'Total Pulseless',
    clock: timeWithoutPulse,
  },
  {
    id: CareScenarioIds.HEARTATTACKID,
    startLabel: 'Heart Attack',
    steps: 'HeartAttackSteps',
    icon: Images.heartattackIcon,
    colour: Colors.redBackground,
    ink: Colors.redBackground,
    clockLabel: 'Since Arrival',
    clock: since((answers) => answerOf(answers, Questions.HEART_ATTACK_ARRIVAL)?.selectionText),
  },
  {
    id: CareScenarioIds.SEPSISEMRID,
    startLabel: 'Sepsis EMR',
    steps: 'SepsisStepsEMR',
    archivedColour: Colors.navigationBackground,
    ...sepsisLook,
  },
];

const unknownCare = {
  colour: Colors.blueBase,
  ink: Colors.blueBase,
  clockLabel: '',
  clock: () => undefined,
} satisfies Partial<CareType>;

export const careTypeOf = (typeId: number): Omit<CareType, 'id' | 'startLabel' | 'icon'> =>
  careTypes.find(({id}) => id === typeId) ?? unknownCare;
