/** What stands over and under the document of an event: by the kind of care, and by who looks at it. */
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {confirmObserverLeaveCB} from '@/scenariomodel/scenario/asking';
import type {NavigationTarget} from '@/shell/routes';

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
  | {piece: 'connection'}
  | {piece: 'miniTimers'};

export type Footer =
  | {tabs: 'home'}
  | {tabs: 'viewer'; events: NavigationTarget}
  /** The mode tab of a finished code leads nowhere. */
  | {tabs: 'code'; hasModeTab: boolean};

/** One row for each kind of care. */
const careTypes: Partial<
  Record<number, {header: (view: EventView) => HeaderPiece[]; footer: (view: EventView) => Footer}>
> = {
  [CareScenarioIds.CODEBLUEID]: {header: codeHeader, footer: codeFooter},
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

/** Who leaves a running code is asked first. */
const leaveCode = ({isFinished}: EventView): NavigationTarget =>
  isFinished ? 'EventsMain' : confirmObserverLeaveCB;

export const headerOf = (view: EventView): HeaderPiece[] => careTypes[view.careType]?.header(view) ?? [];

export function footerOf(view: EventView): Footer | undefined {
  if (view.isArchived && view.isSignedIn) return {tabs: 'home'};
  return careTypes[view.careType]?.footer(view);
}
