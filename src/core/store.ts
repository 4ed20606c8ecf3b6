/** What slices are made of. The store itself is put together in the shell. */
import type {reducer as indexedDB} from '@/account/database/state';
import type {reducer as user} from '@/account/user/state';
import type {reducer as heartAttackTimer} from '@/pathways/heartattack/state';
import type {reducer as sepsisTimer} from '@/pathways/sepsis/state';
import type {reducer as timer} from '@/pathways/stroke/state';
import type {reducer as analytics} from '@/portal/analytics/state';
import type {reducer as audit} from '@/portal/audit/state';
import type {reducer as checklists} from '@/portal/checklists/state';
import type {reducer as cseditor} from '@/portal/editor/state';
import type {reducer as confirm} from '@/portal/emailconfirm/state';
import type {reducer as reset} from '@/portal/passwordreset/state';
import type {reducer as activecs} from '@/portal/runner/state';
import type {reducer as portalscenario} from '@/portal/scenarios/state';
import type {reducer as emr} from '@/scenariomodel/emr/state';
import type {reducer as events} from '@/scenariomodel/events/state';
import type {reducer as scenario} from '@/scenariomodel/scenario/state';
import type {reducer as teams} from '@/scenariomodel/teams/state';

import type {reducer as app} from './app/state';
import type {Holder} from './belongings';
import type {reducer as socket} from './live/state';
import type {reducer as notice} from './notices/state';

/** The slices, in the order in which they take an action. */
export interface Reducers {
  events: typeof events;
  user: typeof user;
  timer: typeof timer;
  sepsisTimer: typeof sepsisTimer;
  scenario: typeof scenario;
  heartAttackTimer: typeof heartAttackTimer;
  checklists: typeof checklists;
  analytics: typeof analytics;
  audit: typeof audit;
  portalscenario: typeof portalscenario;
  activecs: typeof activecs;
  cseditor: typeof cseditor;
  app: typeof app;
  notice: typeof notice;
  reset: typeof reset;
  teams: typeof teams;
  emr: typeof emr;
  confirm: typeof confirm;
  socket: typeof socket;
  indexedDB: typeof indexedDB;
}

/** The whole state, one key for each slice. */
export type StoreState = {
  [Slice in keyof Reducers]: Reducers[Slice] extends Reducer<infer State, any> ? State : never;
};

/** What the slices take, and one action for all of them: the payload of each. */
type Payloads = TakenBy<Reducers[keyof Reducers]> & {BEGIN_WITH_ONLY: readonly Holder[]};

export type ActionType = keyof Payloads;

export type Payload<Type extends ActionType> = Payloads[Type];

/** An action that some slice takes, with the payload that it expects. */
export type Action<Type extends ActionType = ActionType> = {
  [Name in Type]: undefined extends Payloads[Name]
    ? {type: Name; payload?: Payloads[Name]}
    : {type: Name; payload: Payloads[Name]};
}[Type];

/** An asynchronous operation: runs at once when dispatched, and gives its result to the caller. */
export type Operation<R = void> = (dispatch: Dispatch, getState: () => StoreState) => R;

export interface Dispatch {
  <R>(operation: Operation<R>): R;
  <Type extends ActionType>(action: Action<Type>): Action<Type>;
}

export interface AppStore {
  getState(): StoreState;
  dispatch: Dispatch;
  subscribe(listener: () => void): () => void;
}

/** One line of a reducer: what an action type does to the slice. */
type Update<S> = (state: S, payload: never) => S;
type Updates<S> = Record<string, Update<S>>;

/** A reducer gets every action of the app. It names the payloads of those that it takes. */
export interface Reducer<S, Taken> {
  (state: S | undefined, action: {type: string; payload?: unknown}): S;
  readonly takes?: Taken;
}

type PayloadsOf<Table> = {
  [Type in keyof Table]: Table[Type] extends (...given: infer Given) => unknown
    ? Given extends [unknown, infer Payload]
      ? Payload
      : undefined
    : never;
};

/** Several slices may take the same action: its payload suits them all. */
type TakenBy<R> = (R extends Reducer<any, infer Taken> ? (taken: Taken) => void : never) extends (
  taken: infer All,
) => void
  ? All
  : never;

/** A reducer that is a table. Action types are looked up with own keys only. */
export function tableReducer<S, Table extends Updates<S>>(
  start: S,
  updates: Table,
): Reducer<S, PayloadsOf<Table>> {
  return (state = start, {type, payload}) =>
    Object.hasOwn(updates, type) ? updates[type]!(state, payload as never) : state;
}

/** The update that puts the payload into one field. */
export const into =
  <S, Name extends keyof S>(field: Name) =>
  (state: S, payload: S[Name]): S => ({...state, [field]: payload});

/** The creator of an action, with the payload as its argument. */
export const setter =
  <Type extends ActionType>(type: Type) =>
  (payload: Payload<Type>): Action<Type> => ({type, payload});

interface Field<T, Type extends string | undefined> {
  start: T;
  action: Type;
}

/** One field of a slice: its start value, and the action type that replaces it, if there is one. */
export const field = <T, Type extends string | undefined = undefined>(
  start: T,
  action?: Type,
): Field<T, Type> => ({start, action: action as Type});

type Fields = Record<string, Field<any, string | undefined>>;

export type StateOf<Named extends Fields> = {[Name in keyof Named]: Named[Name]['start']};

type SettersOf<Named extends Fields> = {
  [Name in keyof Named as Named[Name]['action'] & string]: Named[Name]['start'];
};

/**
 * A slice whose actions mostly replace one field each: a list of its fields, whatever else it takes, and the
 * actions that bring back the start values.
 */
export function sliceFields<
  Named extends Fields,
  More extends Updates<StateOf<Named>> = Record<never, never>,
  Reset extends string = never,
>(fields: Named, more: More = {} as More, resets: readonly Reset[] = []) {
  type State = StateOf<Named>;
  const named = Object.entries(fields);
  const start = Object.freeze(Object.fromEntries(named.map(([name, {start}]) => [name, start]))) as State;
  const updates = Object.fromEntries(
    named.flatMap(([name, {action}]) => (action ? [[action, into<State, keyof State>(name)]] : [])),
  );
  const reset = Object.fromEntries(resets.map((type) => [type, () => start]));
  const reducer = tableReducer<State, Updates<State>>(start, {...updates, ...more, ...reset});
  return {
    start,
    reducer: reducer as Reducer<State, SettersOf<Named> & PayloadsOf<More> & Record<Reset, undefined>>,
  };
}
