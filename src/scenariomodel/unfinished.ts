/**
 * What is being entered for the open event and isn't finished yet. An alert, the lock, another app or a restart takes
 * its field away: whoever was typing finds it there again. What still waits when a code ends becomes a comment.
 */
import {afterFrame} from '@/core/afterFrame';
import {dispatch, getState} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import {storeInTheEnd} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation, StoreState} from '@/core/store';
import {readTime, utcMillisText} from '@/core/time';

import {CareScenarioIds} from './constants';
import {addComments} from './scenario/answering';

interface Unfinished<Value = unknown> {
  /** As its field needs it to go on. */
  value: Value;
  /** "Calcium Chloride: 1 mg", for whoever reads that it was not finished. Without it no comment is made of it. */
  text?: string;
  /** The user went elsewhere and left it incomplete. */
  isLeft?: boolean;
  /** When it was typed. */
  time: string;
}

export interface KeptEntry extends Unfinished {
  userId: number;
  event: string;
  /** Names the field among all of the event. */
  place: string;
}

const KEPT_MS = 24 * 3600_000;

/** A code may be begun before anybody has signed in. */
const isOfOpenEvent = ({userId, event}: KeptEntry, {scenario, user}: StoreState): boolean =>
  event === scenario.patient_scenario_id && (!userId || userId === user.UserId);

export function unfinishedAt<Value>(place: string): Unfinished<Value> | undefined {
  const state = getState();
  const isIt = (kept: KeptEntry) => kept.place === place && isOfOpenEvent(kept, state);
  return state.app.unfinished.find(isIt) as Unfinished<Value>;
}

/** Null once it is finished, or emptied. What is given without a time was typed now. */
export function keepUnfinished(place: string, given: (Omit<Unfinished, 'time'> & {time?: string}) | null) {
  const before = unfinishedAt(place);
  const {app, scenario, user} = getState();
  const others = app.unfinished.filter((kept) => kept !== before);
  const whose = {userId: user.UserId, event: scenario.patient_scenario_id, place};
  if (given) keep([...others, {time: utcMillisText(), ...given, ...whose}]);
  else if (before) keep(others);
}

function keep(next: readonly KeptEntry[]): void {
  const payload = next.filter(({time}) => Date.now() - (readTime(time)?.getTime() ?? 0) < KEPT_MS);
  dispatch({type: 'SET_UNFINISHED', payload});
  afterFrame('unfinished entries', () => {
    void storeInTheEnd(StorageKeys.UNFINISHED_ENTRIES, JSON.stringify(payload));
  });
}

/** Before a code ends or changes hands: nobody would find the fields again. With a `place`, only what waits there. */
export function commentUnfinished(place?: string): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (state.scenario.typeId !== CareScenarioIds.CODEBLUEID) return; // only its document has comments
    const {unfinished} = state.app;
    const isMeant = (kept: KeptEntry) => kept.text && (place === undefined || kept.place === place);
    const waiting = unfinished.filter((kept) => isMeant(kept) && isOfOpenEvent(kept, state));
    if (!waiting.length) return;
    keep(unfinished.filter((kept) => !waiting.includes(kept)));
    const user = UserSelectors.getUserAnswerObject(state);
    dispatch(addComments(...waiting.map(({text, time}) => ({text: `${text}, not finished`, time, user}))));
  };
}

const SLIP_MS = 60_000;

/**
 * Before another value is typed where one was left: a blood pressure by palpation has no second half, and stays readable.
 * What is put right within a minute was a slip.
 */
export function makeRoomAt(place: string): Operation {
  return (dispatch) => {
    const waiting = unfinishedAt(place);
    const age = Date.now() - (readTime(waiting?.time)?.getTime() ?? Infinity);
    if (waiting?.isLeft && age >= SLIP_MS) dispatch(commentUnfinished(place));
  };
}
