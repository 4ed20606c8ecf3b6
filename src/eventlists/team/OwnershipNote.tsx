/*
 * Tells the user how a request to take over the open event is doing, and forgets the answer when
 * the note goes away.
 */
import {useEffect} from 'react';
import {View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {setOwnershipRequest} from '@/scenariomodel/teams/setters';
import type {OwnershipRequest} from '@/scenariomodel/teams/state';
import {StatusText} from '@/ui/StatusText';
import {useSelector} from '@/ui/useSelector';

const texts: Record<OwnershipRequest['state'], string> = {
  waits: 'waits to be sent',
  sent: 'sent',
  failed: 'failed. Please ask again.',
};

/** Whether somebody who was asked to take the event over will read it. */
export function OwnershipNote() {
  // A request that belongs to another event gives null, so it isn't shown here.
  const request = useSelector(({teams, scenario}) =>
    teams.ownershipRequest?.event === scenario.patient_scenario_id ? teams.ownershipRequest : null,
  );
  // The effect does nothing but return its cleanup, which therefore runs on unmounting.
  useEffect(() => forgetOnceSettled, []);
  if (!request) return null;
  return (
    <View role="alert">
      <StatusText isGood={request.state !== 'failed'}>
        Ownership request to {request.name}: {texts[request.state]}
      </StatusText>
    </View>
  );
}

/** What was read once isn't news any more. */
function forgetOnceSettled(): void {
  const request = getState().teams.ownershipRequest;
  // A request that still waits is kept, so its outcome can be shown later.
  if (request && request.state !== 'waits') dispatch(setOwnershipRequest(null));
}
