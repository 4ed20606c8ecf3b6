/**
 * What must arrive and stands nowhere else: photos, messages to the team, requests for help. Each waits on the phone until
 * the server has it, also across restarts and while somebody else uses the phone. `rules.ts` says when one goes out.
 */
import {logFailure, Logger} from '@/core/logger';
import {authorNow, mayStillSucceed, OUTDATED, RequestQueue, type RequestResult} from '@/core/queue';
import {storeInTheEnd} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';
import {randomUuid} from '@/platform/random';

import {askServer} from '../scenario/owner';
import {joinFirst} from '../scenario/upload';
import {contentOf, dropContent, keepContent} from './contents';
import {storeRhythmPhoto, tellNotSaved} from './photos';
import {DONE, LATER, LOOK, saysSame, send, stateOf, type Outgoing} from './rules';

export type Waiting = Outgoing & {
  id: string;
  /** 0 before anybody has signed in: whoever does sends it. */
  userId: number;
  /** Milliseconds. */
  since: number;
};

/** Nobody misses it by then. */
const KEPT_MS = 30 * 24 * 3600_000;

const underWay = new Set<Waiting>();

/** Who waits for the server's word. */
const askers = new WeakMap<Waiting, (isAccepted: boolean) => void>();

/** `content` is a picture, or a long text. The promise says whether the server has accepted it, or refused it for good. */
export function post(outgoing: Outgoing, content = ''): Operation<Promise<boolean>> {
  return (dispatch, getState) => {
    const item: Waiting = {...outgoing, id: randomUuid(), userId: authorNow(), since: Date.now()};
    const {outbox} = getState().app;
    const outdated = outbox.filter((other) => saysSame(other, item));
    outdated.forEach(dropContent);
    dispatch(keep([...outbox.filter((other) => !outdated.includes(other)), item]));
    keepContent(item, content, () => getState().app.outbox.includes(item)).catch((error) => {
      logFailure(`Could not keep ${item.is} on the phone`, error);
      const words = item.is === 'help' ? 'Your request for help' : 'Your photo';
      showDialog('Phone Storage Full', `${words} is lost if the app is closed before it was sent.`);
    });
    const outcome = new Promise<boolean>((resolve) => askers.set(item, resolve));
    dispatch(sendOutbox());
    return outcome;
  };
}

const PHOTO = {sent: 'Saved a photo', failed: 'Could not save CB Photo'};

/** For the log. */
const TEXTS: Record<Outgoing['is'], typeof PHOTO> = {
  picture: PHOTO,
  rhythm: PHOTO,
  alert: {
    sent: 'Sent notification to all event users',
    failed: 'Failed to send notification to all event users',
  },
  help: {
    sent: 'Feedback email sent',
    failed: 'Could not send feedback email',
  },
};

function keep(outbox: readonly Waiting[]): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_OUTBOX', payload: outbox});
    void storeInTheEnd(StorageKeys.OUTBOX, JSON.stringify(outbox));
  };
}

/** Puts another one in the place of an item, or none. */
function replace(item: Waiting, ...next: Waiting[]): Operation {
  return (dispatch, getState) => {
    if (!next.length) dropContent(item);
    const outbox = getState().app.outbox.flatMap((other) => (other === item ? next : other));
    dispatch(keep(outbox));
  };
}

/** The server has no such event for this user any more. */
export function withdraw(localId: string): Operation {
  return (dispatch, getState) => {
    for (const item of getState().app.outbox)
      if (item.is !== 'help' && item.event === localId) dispatch(replace(item));
  };
}

/** At the start of the app. */
export function loadOutbox(stored: Waiting[]): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_OUTBOX', payload: stored});
    for (const item of stored) if (Date.now() - item.since > KEPT_MS) dispatch(replace(item));
    dispatch(sendOutbox());
  };
}

/** Another tab of this browser has changed what waits. What this one is sending stays the same item. */
export function hearOfOutbox(stored: Waiting[]): Operation {
  return (dispatch, getState) => {
    const {outbox} = getState().app;
    const payload = stored.map((item) => outbox.find(({id}) => id === item.id) ?? item);
    dispatch({type: 'SET_OUTBOX', payload});
  };
}

/** Whatever may go out now. Called whenever that may have changed. */
export function sendOutbox(): Operation {
  return (dispatch, getState) => {
    const author = authorNow();
    const isOwn = ({userId}: Waiting) => author > 0 && (!userId || userId === author);
    for (const item of getState().app.outbox) {
      if (underWay.has(item) || !(isOwn(item) || item.is === 'help')) continue;
      const state = stateOf(item, getState());
      if (state === DONE) dispatch(replace(item));
      else if (state === LOOK && item.is !== 'help')
        void dispatch(askServer(RequestQueue.getServerIdFromKmap(item.event)));
      else if (state !== LATER) void dispatch(deliver(item, state));
    }
  };
}

/** The phone had no room for its content. */
const LOST: RequestResult = {ok: false, problem: 'CLIENT_ERROR'};

function deliver(item: Waiting, state: string): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    let isOver = false;
    const isReplaced = () => !getState().app.outbox.includes(item);
    underWay.add(item);
    try {
      const found = contentOf(item);
      const content = typeof found === 'string' ? found : await found;
      if (!content && item.is !== 'alert') throw LOST;
      const request = send(item, content, state);
      // After a refused token it may go on waiting in the queue, while the outbox sends it anew.
      const isOutdated = () => isOver || isReplaced() || stateOf(item, getState()) !== state;
      request.isOutdated = isOutdated;
      let isSent = true;
      // another phone may have sent a picture under this number
      if (item.is === 'picture')
        request.precheck = joinFirst(item.event, () => {
          isSent = !isOutdated();
          return !isSent;
        });
      await request.promise;
      if (isSent) Logger.logInfo(TEXTS[item.is].sent);
      if (isSent && !isReplaced()) dispatch(accepted(item, state));
    } catch (error) {
      const failure = error as RequestResult;
      if (failure.data !== OUTDATED) logFailure(TEXTS[item.is].failed, failure);
      if (mayStillSucceed(failure) && failure.data !== OUTDATED) return; // the queue reminds the app of it
      if (!mayStillSucceed(failure) && !isReplaced()) dispatch(refused(item));
    } finally {
      isOver = true;
      underWay.delete(item);
    }
    dispatch(sendOutbox());
  };
}

function accepted(item: Waiting, state: string): Operation {
  return (dispatch) => {
    const isStored = item.is !== 'rhythm' || dispatch(storeRhythmPhoto(item.event, item.photo));
    dispatch(item.is === 'picture' ? replace(item, {...item, sentAs: state}) : replace(item));
    askers.get(item)?.(isStored);
  };
}

function refused(item: Waiting): Operation {
  return (dispatch) => {
    dispatch(replace(item));
    if (item.is === 'rhythm' || (item.is === 'picture' && !item.sentAs)) tellNotSaved();
    askers.get(item)?.(false);
  };
}
