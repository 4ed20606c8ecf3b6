/** What slices are made of. The store itself is put together in the shell. */
import type {IndexedDbState} from '@/account/database/state';
import type {UserState} from '@/account/user/state';
import type {EmrState} from '@/scenariomodel/emr/state';
import type {EventsState} from '@/scenariomodel/events/state';
import type {TeamsState} from '@/scenariomodel/teams/state';
import type {HeartAttackTimerState} from '@/pathways/heartattack/state';
import type {SepsisTimerState} from '@/pathways/sepsis/state';
import type {StrokeTimerState} from '@/pathways/stroke/state';
import type {AnalyticsState} from '@/portal/analytics/state';
import type {AuditState} from '@/portal/audit/state';
import type {ChecklistsState} from '@/portal/checklists/state';
import type {CareScenarioEditorState} from '@/portal/editor/state';
import type {EmailConfirmState} from '@/portal/emailconfirm/state';
import type {PasswordResetState} from '@/portal/passwordreset/state';
import type {ActiveCareScenarioState} from '@/portal/runner/state';
import type {PortalScenarioState} from '@/portal/scenarios/state';
import type {Scenario} from '@/scenariomodel/types';

import type {AppState} from './app/state';
import type {SocketState} from './live/state';
import type {NoticeState} from './notices/state';

/** The whole state, one key for each slice, in the order in which they take an action. */
export interface StoreState {
  events: EventsState;
  user: UserState;
  timer: StrokeTimerState;
  sepsisTimer: SepsisTimerState;
  scenario: Scenario;
  heartAttackTimer: HeartAttackTimerState;
  checklists: ChecklistsState;
  analytics: AnalyticsState;
  audit: AuditState;
  portalscenario: PortalScenarioState;
  activecs: ActiveCareScenarioState;
  cseditor: CareScenarioEditorState;
  app: AppState;
  notice: NoticeState;
  reset: PasswordResetState;
  teams: TeamsState;
  emr: EmrState;
  confirm: EmailConfirmState;
  socket: SocketState;
  indexedDB: IndexedDbState;
}

export interface Action<P = any> {
  type: string;
  payload?: P;
}

/** An asynchronous operation: runs at once when dispatched, and gives its result to the caller. */
export type Operation<R = void> = (dispatch: Dispatch, getState: () => StoreState) => R;

export interface Dispatch {
  <R>(operation: Operation<R>): R;
  <A extends Action>(action: A): A;
}

export interface AppStore {
  getState(): StoreState;
  dispatch: Dispatch;
  subscribe(listener: () => void): () => void;
}

/** One line of a reducer: what an action type does to the slice. */
export type Update<S> = (state: S, payload: any) => S;

/** A reducer that is a table. Action types are looked up with own keys only. */
export function tableReducer<S>(start: S, updates: Record<string, Update<S>>) {
  return (state: S = start, action: Action): S =>
    Object.hasOwn(updates, action.type) ? updates[action.type]!(state, action.payload) : state;
}

/** The update that puts the payload into one field. */
export const into =
  <S>(field: keyof S): Update<S> =>
  (state, payload) => ({...state, [field]: payload});

/** An action creator with one argument, the payload. */
export const setter =
  <P>(type: string) =>
  (payload: P): Action<P> => ({type, payload});

interface Field<T> {
  start: T;
  action: string | undefined;
}

/** One field of a slice: its start value, and the action type that replaces it, if there is one. */
export const field = <T>(start: T, action?: string): Field<Widened<T>> => ({
  start: start as Widened<T>,
  action,
});

type Widened<T> = T extends boolean ? boolean : T extends string ? string : T extends number ? number : T;

export type StateOf<Fields extends Record<string, Field<any>>> = {
  [Name in keyof Fields]: Fields[Name]['start'];
};

/**
 * A slice whose actions mostly replace one field each: a list of its fields, whatever else it takes, and the
 * actions that bring back the start values.
 */
export function sliceFields<Fields extends Record<string, Field<any>>>(
  fields: Fields,
  more: Record<string, Update<StateOf<Fields>>> = {},
  resets: readonly string[] = [],
) {
  type State = StateOf<Fields>;
  const named = Object.entries(fields);
  const start = Object.freeze(Object.fromEntries(named.map(([name, {start}]) => [name, start]))) as State;
  const updates = Object.fromEntries(
    named.flatMap(([name, {action}]) => (action ? [[action, into<State>(name as keyof State)]] : [])),
  );
  const reset = Object.fromEntries(resets.map((type) => [type, () => start]));
  return {start, reducer: tableReducer<State>(start, {...updates, ...more, ...reset})};
}
