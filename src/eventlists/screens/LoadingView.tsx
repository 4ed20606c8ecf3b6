import {leadsCode} from '@/core/codeHere';

import {setLoadingEventGuid} from '@/core/app/setters';
import {canReopen} from '@/core/navigation';
import {dispatch, getState, navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {EventListStatus} from '@/frame/EventListStatus';
import {SepsisHeader} from '@/frame/StrokeHeader';
import {randomUuid} from '@/platform/random';
import {createStyles} from '@/platform/sizes';
import {ListStatus} from '@/scenariomodel/constants';
import type {OpenRoute, RouteKey} from '@/shell/routes';
import {Page} from '@/ui/Page';

/** While an event or a patient is fetched. Whoever fetches it goes on from here. */
export const LoadingView = () => (
  <Page name="Loading" header={<SepsisHeader backTarget={leave} homeTarget={leave} />} style={styles.middle}>
    <EventListStatus count={0} status={ListStatus.STATUS_LOADING} />
  </Page>
);

/** What comes after that opens nothing any more. */
function leave(): void {
  dispatch(setLoadingEventGuid(randomUuid()));
  navigate(wayBack(getState()));
}

/** A patient is looked for within a running code: its team gets back to it. */
export function wayBack(state: StoreState): OpenRoute {
  const before = state.app.lastPatientRoute as RouteKey | '';
  return leadsCode(state) && canReopen(before) ? before : 'EventsMain';
}

const styles = createStyles({middle: {justifyContent: 'center'}});
