import {useEffect, useState} from 'react';

import {socketSubscribe} from '@/core/live/sharing';
import {getReadOnly} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {updateScenarioAnswers} from '@/scenariomodel/scenario/refresh';
import {loadMembers, loadTeams} from '@/scenariomodel/teams/operations';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

const MEMBERS_EVERY_MS = 8000;

/** A code is followed live. */
const watchesPathway = (state: StoreState): boolean =>
  getReadOnly(state) && state.scenario.typeId !== CareScenarioIds.CODEBLUEID;

/**
 * Loads the lists, and keeps the members fresh while they are in sight. Says whether the screen has to wait for the
 * lists. It doesn't when the members are only loaded again.
 */
export function useTeam(showsMembers: boolean): boolean {
  useOnEntry(() => {
    dispatch(loadTeams());
    dispatch(socketSubscribe());
  });

  const [isRefreshing, setRefreshing] = useState(false);
  useEffect(() => {
    if (!showsMembers) return;
    const timer = setInterval(() => {
      if (getState().teams.loadingMembers) return; // without a network they would pile up
      setRefreshing(true);
      dispatch(loadMembers());
      if (watchesPathway(getState())) void dispatch(updateScenarioAnswers()); // it may have a new owner
    }, MEMBERS_EVERY_MS);
    return () => {
      clearInterval(timer);
      setRefreshing(false);
    };
  }, [showsMembers]);
  return useSelector(({teams}) => teams.loadingMembers) && !isRefreshing;
}
