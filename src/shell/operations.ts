/**
 * The merged table of operations: everything that the modules below export. If two share a name, the later one wins.
 * The table is bound to the store. `core/calls.ts` lists what the app calls through it.
 */
import * as database from '@/account/database/operations';
import * as user from '@/account/user/operations';
import * as codeBlueHandover from '@/codeblue/flow/handover';
import * as codeBlueFlow from '@/codeblue/flow/operations';
import * as codeBlueResumption from '@/codeblue/flow/resume';
import * as codeBlueUnattended from '@/codeblue/flow/unattended';
import * as codeBluePresses from '@/codeblue/presses/operations';
import * as codeBlueTimers from '@/codeblue/timers/operations';
import * as app from '@/core/app/operations';
import * as live from '@/core/live/operations';
import * as notices from '@/core/notices/operations';
import * as push from '@/core/push/operations';
import type {Dispatch, Operation} from '@/core/store';
import * as emr from '@/scenariomodel/emr/operations';
import * as events from '@/scenariomodel/events/operations';
import * as teams from '@/scenariomodel/teams/operations';
import * as concluding from '@/pathways/concluding';
import * as heartAttack from '@/pathways/heartattack/operations';
import * as sepsis from '@/pathways/sepsis/operations';
import * as stroke from '@/pathways/stroke/operations';
import * as analytics from '@/portal/analytics/operations';
import * as audit from '@/portal/audit/operations';
import * as checklists from '@/portal/checklists/operations';
import * as editor from '@/portal/editor/operations';
import * as emailConfirm from '@/portal/emailconfirm/operations';
import * as passwordReset from '@/portal/passwordreset/operations';
import * as runner from '@/portal/runner/operations';
import * as portalScenarios from '@/portal/scenarios/operations';
import * as scenario from '@/scenariomodel/scenario/operations';

import * as reactions from './reactions/operations';

const modules = [
  events,
  user,
  concluding,
  stroke,
  sepsis,
  push,
  reactions,
  scenario,
  codeBlueFlow,
  codeBlueHandover,
  codeBlueResumption,
  codeBlueUnattended,
  codeBlueTimers,
  codeBluePresses,
  heartAttack,
  // The portal's editor also has a `setScenario`. Import the one for the open event.
  checklists,
  analytics,
  audit,
  portalScenarios,
  runner,
  editor,
  app,
  notices,
  passwordReset,
  teams,
  emr,
  emailConfirm,
  live,
  database,
] as const;

/** Joins the types of the modules in the same way as the table joins their values. */
type Merged<Modules extends readonly unknown[]> = Modules extends readonly [...infer Earlier, infer Last]
  ? Omit<Merged<Earlier>, keyof Last> & Last
  : unknown;

type ActionCreatorTable = Merged<typeof modules>;

export const ActionCreators = Object.assign({}, ...modules) as ActionCreatorTable;

type Bound<F> = F extends (...given: infer Given) => infer Result
  ? (...given: Given) => Result extends Operation<infer Value> ? Value : Result
  : F;

/** Every operation as callers see it: calling it with its arguments runs it and returns its result. */
export type BoundOperations = {[Name in keyof ActionCreatorTable]: Bound<ActionCreatorTable[Name]>};

export function bindOperations(dispatch: Dispatch): BoundOperations {
  const bound = Object.entries(ActionCreators).map(([name, creator]) => [
    name,
    typeof creator === 'function'
      ? (...given: unknown[]) => dispatchResult(dispatch, creator, given)
      : creator,
  ]);
  return Object.fromEntries(bound) as BoundOperations;
}

/** Modules may also export plain functions. Their results are returned unchanged. */
function dispatchResult(
  dispatch: Dispatch,
  creator: (...given: any[]) => unknown,
  given: unknown[],
): unknown {
  const made = creator(...given) as any;
  const dispatchable = typeof made === 'function' || typeof made?.type === 'string';
  return dispatchable ? dispatch(made) : made;
}
