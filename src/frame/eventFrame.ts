/** What stands over and under the document of an event: by the kind of care, and by who looks at it. */
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {confirmObserverLeaveCB} from '@/scenariomodel/scenario/asking';
import type {NavigationTarget, OpenRoute} from '@/shell/routes';

export interface EventView {
  careType: number;
  isArchived: boolean;
  /** Somebody else leads the event. */
  isWatched: boolean;
  /** The user's own event, but its working screens are closed to them. */
  isTabOff: boolean;
  isFinished: boolean;
  isPulseless: boolean;
  isSignedIn: boolean;
  isSocketOpen: boolean;
}

export const eventView = (state: StoreState): EventView => ({
  careType: state.scenario.typeId,
  isArchived: state.scenario.status !== 'active',
  isWatched: ScenarioSelectors.getReadOnly(state),
  isTabOff: state.app.disableActiveTab === true,
  isFinished: Boolean(ScenarioSelectors.getFinishedCB(state)),
  isPulseless: ScenarioSelectors.getCbMode(state) === CodeBlueModes.MODE_CB,
  isSignedIn: state.user.UserLoggedIn,
  isSocketOpen: state.socket.open,
});

/** The pieces of a header, from top to bottom. */
export type HeaderPiece =
  | {piece: 'eventBar'; back?: NavigationTarget; home: NavigationTarget}
  | {piece: 'backBar'}
  | {piece: 'codeBar'; canEnd: boolean}
  | {piece: 'patientBar'}
  /** With the clocks of a pathway. */
  | {piece: 'pathwayBar'}
  | {piece: 'connection'}
  | {piece: 'miniTimers'};

type Footer =
  | {tabs: 'home'}
  | {tabs: 'viewer'; events: NavigationTarget}
  | {tabs: 'pathway'}
  /** The mode tab of a finished code leads nowhere. */
  | {tabs: 'code'; hasModeTab: boolean};

/** How the first tab of a pathway is called, and where it leads. */
export const pathways: Partial<Record<number, {tab: string; steps: OpenRoute}>> = {
  [CareScenarioIds.SEPSISID]: {tab: 'Sepsis', steps: 'SepsisSteps'},
  [CareScenarioIds.SEPSISEMRID]: {tab: 'Sepsis', steps: 'SepsisStepsEMR'},
  [CareScenarioIds.STROKEID]: {tab: 'Stroke', steps: 'StrokeSteps'},
  [CareScenarioIds.HEARTATTACKID]: {tab: 'Heart Attack', steps: 'HeartAttackSteps'},
};

const connection: HeaderPiece = {piece: 'connection'};
const miniTimers: HeaderPiece = {piece: 'miniTimers'};

function codeHeader(view: EventView): HeaderPiece[] {
  const {isArchived, isWatched, isTabOff, isFinished, isPulseless, isSocketOpen} = view;
  if (isArchived)
    return [{piece: 'eventBar', back: 'EventsMain', home: 'EventsMain'}, {piece: 'patientBar'}, connection];
  const isRunning = isPulseless && !isFinished;
  if (isWatched || isTabOff) {
    return [
      {piece: 'eventBar', home: isWatched ? leaveCode(view) : 'EventsMain'},
      {piece: 'codeBar', canEnd: false},
      connection,
      // without the live connection a watcher's timers would be behind
      ...(isRunning && isWatched && isSocketOpen ? [miniTimers] : []),
    ];
  }
  return [
    isFinished ? {piece: 'eventBar', home: 'EventsMain'} : {piece: 'backBar'},
    {piece: 'codeBar', canEnd: !isFinished},
    connection,
    ...(isRunning ? [miniTimers] : []),
  ];
}

function codeFooter(view: EventView): Footer {
  if (view.isWatched || view.isTabOff) return {tabs: 'viewer', events: leaveCode(view)};
  return {tabs: 'code', hasModeTab: !view.isFinished};
}

function pathwayHeader({careType, isArchived, isWatched}: EventView): HeaderPiece[] {
  const steps = pathways[careType]?.steps;
  const back = isArchived || isWatched || !steps ? 'EventsMain' : steps;
  const bars: HeaderPiece[] = [{piece: 'eventBar', back, home: 'EventsMain'}, connection];
  // a newer server may know more kinds of care
  return steps ? [...bars, {piece: isArchived ? 'patientBar' : 'pathwayBar'}] : bars;
}

function pathwayFooter({careType, isArchived, isWatched}: EventView): Footer | undefined {
  if (!pathways[careType]) return undefined;
  const isClosed = isArchived && careType === CareScenarioIds.HEARTATTACKID;
  return isWatched || isClosed ? {tabs: 'viewer', events: 'EventsMain'} : {tabs: 'pathway'};
}

/** Who leaves a running code is asked first. */
const leaveCode = ({isFinished}: EventView): NavigationTarget =>
  isFinished ? 'EventsMain' : confirmObserverLeaveCB;

const isCode = ({careType}: EventView) => careType === CareScenarioIds.CODEBLUEID;

export const headerOf = (view: EventView): HeaderPiece[] =>
  isCode(view) ? codeHeader(view) : pathwayHeader(view);

export function footerOf(view: EventView): Footer | undefined {
  if (view.isArchived && view.isSignedIn) return {tabs: 'home'};
  return isCode(view) ? codeFooter(view) : pathwayFooter(view);
}
