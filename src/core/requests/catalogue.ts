import {RequestQueue, type Method, type OnRetrying, type Queued} from '@/core/queue';

/** The field that names an event. With `LOCAL` it holds the phone's own id, and the server's goes out for it. */
export const ID = 'patient_scenario_id';
export const LOCAL = {localValues: [ID]};

/** One request that the server knows: everything about it but the values. */
interface Row {
  /** Method and path as they go out. */
  send: `${Method} ${string}`;
  /** Names of the payload fields, one for each argument; 'whole' when the one argument is the payload. */
  payload?: readonly string[] | 'whole';
  /** Payload fields with a fixed value, or with a value for arguments that are left out. */
  fixed?: Record<string, unknown>;
  localValues?: readonly string[];
  waitFor?: readonly string[];
  priority?: boolean;
  lasting?: boolean;
  awaitsSignIn?: boolean;
  nowOrNever?: boolean;
  retry?: boolean;
}

/** A function that queues the row's request. Its last argument is told of retries. */
type Send<Args extends unknown[], Data, LocalIds extends string> = (
  ...args: [...Args, onRetrying?: OnRetrying]
) => Queued<Data, LocalIds>;

/**
 * Makes the function of one row. Its arguments are named by the type:
 * `request<[localId: string, status: string]>({send: 'PUT /patient/scenario/status', payload: ['patient_scenario_id', 'status']})`.
 */
export function request<Args extends unknown[] = [], Data = unknown, LocalIds extends string = never>(
  row: Row,
): Send<Args, Data, LocalIds> {
  const [method, endPoint] = row.send.split(' ') as [Method, string];
  const names = row.payload === 'whole' ? 1 : (row.payload?.length ?? 0);

  return (...args) => {
    const payload = payloadOf(row, args);
    return RequestQueue.add<Data, LocalIds>(
      {
        method,
        endPoint,
        ...(payload && {payload}),
        ...(row.localValues && {localValues: row.localValues}),
        ...(row.waitFor && {waitFor: row.waitFor}),
        ...(row.lasting && {lasting: true}),
        ...(row.awaitsSignIn && {awaitsSignIn: true}),
        ...(row.nowOrNever && {nowOrNever: true}),
        onRetrying: args[names] as OnRetrying | undefined,
      },
      row.priority,
      row.retry,
    );
  };
}

function payloadOf(row: Row, args: readonly unknown[]): Record<string, unknown> | undefined {
  if (row.payload === 'whole') return args[0] as Record<string, unknown> | undefined;
  if (!row.payload && !row.fixed) return undefined;
  const given = (row.payload ?? []).map((name, place) => [name, args[place]] as const);
  return {...row.fixed, ...Object.fromEntries(given.filter(([, value]) => value !== undefined))};
}
