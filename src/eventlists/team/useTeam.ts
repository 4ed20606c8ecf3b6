import {useEffect, useState} from 'react';

import {requestHandoff} from '@/core/live/handoff';
import {socketSubscribe} from '@/core/live/sharing';
import {getReadOnly} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import {loadMembers, loadTeams} from '@/scenariomodel/teams/operations';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

const MEMBERS_EVERY_MS = 8000;
const REQUEST_EVERY_MS = 10_000;

/**
 * Loads the lists, and keeps the members fresh while they are in sight. Says whether the lists have to be waited for,
 * which they haven't when members are only loaded again.
 */
export function useTeam(showsMembers: boolean): boolean {
  useOnEntry(() => {
    dispatch(loadTeams());
    dispatch(socketSubscribe());
  });
  useEffect(() => {
    const timer = setInterval(() => {
      const state = getState();
      if (getReadOnly(state) && state.socket.handoffInitiated) dispatch(requestHandoff());
    }, REQUEST_EVERY_MS);
    return () => clearInterval(timer);
  }, []);

  const [isRefreshing, setRefreshing] = useState(false);
  useEffect(() => {
    if (!showsMembers) return;
    const timer = setInterval(() => {
      if (getState().teams.loadingMembers) return; // without a network they would pile up
      setRefreshing(true);
      dispatch(loadMembers());
    }, MEMBERS_EVERY_MS);
    return () => {
      clearInterval(timer);
      setRefreshing(false);
    };
  }, [showsMembers]);
  return useSelector(({teams}) => teams.loadingMembers) && !isRefreshing;
}
