/**
 * The one table of operations: whatever the modules below export, in this order, a later one winning where two
 * share a name. It is bound to the store; what the app calls through it stands in `core/calls.ts`.
 */
import * as database from '@/account/database/operations';
import * as user from '@/account/user/operations';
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
  stroke,
  sepsis,
  push,
  reactions,
  scenario,
  codeBlueFlow,
  codeBlueResumption,
  codeBlueUnattended,
  codeBlueTimers,
  codeBluePresses,
  heartAttack,
  // The portal's editor has a `setScenario` too. The open event's is called by import.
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

/** The types of the modules, joined as the table joins their values. */
type Merged<Modules extends readonly unknown[]> = Modules extends readonly [...infer Earlier, infer Last]
  ? Omit<Merged<Earlier>, keyof Last> & Last
  : unknown;

type ActionCreatorTable = Merged<typeof modules>;

export const ActionCreators = Object.assign({}, ...modules) as ActionCreatorTable;

type Bound<F> = F extends (...given: infer Given) => infer Result
  ? (...given: Given) => Result extends Operation<infer Value> ? Value : Result
  : F;

/** Every operation as its callers see it: called with its arguments, it runs and gives its result. */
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

/** Plain functions may stand in a module beside its operations; what they give is handed on as it is. */
function dispatchResult(
  dispatch: Dispatch,
  creator: (...given: any[]) => unknown,
  given: unknown[],
): unknown {
  const made = creator(...given) as any;
  const dispatchable = typeof made === 'function' || typeof made?.type === 'string';
  return dispatchable ? dispatch(made) : made;
}
