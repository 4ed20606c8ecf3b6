import {useEffect, useState} from 'react';

import {codeHere} from '@/core/codeHere';
import {socketSubscribe} from '@/core/live/sharing';
import {getReadOnly} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import {askServer} from '@/scenariomodel/scenario/owner';
import {updateScenarioAnswers} from '@/scenariomodel/scenario/refresh';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

const EVERY_MS = 10_000;

/**
 * Keeps the document of somebody who watches up to date. Gives the time from which the document on display is: a
 * watcher's copy is as old as the last word from its owner.
 */
export function useFollowing(): string {
  const [hasWatched] = useState(() => getReadOnly(getState()));
  useOnEntry(() => {
    if (hasWatched) dispatch(socketSubscribe());
    else void dispatch(askServer(getState().scenario.serverId));
  });
  useEffect(() => {
    const timer = setInterval(() => {
      const state = getState();
      if (readsOwnCode(state)) {
        return void dispatch(askServer(state.scenario.serverId));
      }
      if (hasWatched && getReadOnly(state) && !isShownLive(state)) void dispatch(updateScenarioAnswers());
    }, EVERY_MS);
    return () => clearInterval(timer);
  }, [hasWatched]);

  const [openedAt] = useState(() => utcText(new Date()));
  return useSelector((state) =>
    getReadOnly(state) || readsOwnCode(state) ? state.app.eventSeenAt : openedAt,
  );
}

/** The owner has opened the code to read it. Another phone of the same user may still run it. */
const readsOwnCode = (state: StoreState): boolean => codeHere(state) === 'watching' && !getReadOnly(state);

/** The owner's phone itself sends each entry of such a code. */
const isShownLive = ({scenario, user}: StoreState): boolean =>
  scenario.typeId === CareScenarioIds.CODEBLUEID &&
  user.FeatureAccess.includes(FeatureNames.FEATURE_REAL_TIME_DOC);
