import {shallowEqual} from 'react-redux';

import {canReopen} from '@/core/navigation';
import {getState, navigate} from '@/core/runtime';
import type {NavigationTarget, RouteKey} from '@/shell/routes';
import {MainFooter} from '@/ui/MainFooter';
import {useSelector} from '@/ui/useSelector';

import {CodeBlueFooter} from './CodeBlueFooter';
import {eventView, footerOf} from './eventFrame';
import {PathwayTabs, ViewerTabs} from './EventTabs';

interface ScenarioFooterProps {
  /** The working screen that the user came from. */
  lastPage?: NavigationTarget;
  inviteLastPage?: NavigationTarget;
}

/** Under the document of an event and the screens around it. */
export function ScenarioFooter({lastPage, inviteLastPage}: ScenarioFooterProps) {
  const footer = footerOf(useSelector(eventView, shallowEqual));
  switch (footer?.tabs) {
    case 'home':
      return <MainFooter isEventsActive />;
    case 'viewer':
      return <ViewerTabs active="document" events={footer.events} />;
    case 'pathway':
      return <PathwayTabs active="document" />;
    case 'code':
      return (
        <CodeBlueFooter
          isActiveActive={false}
          isDocumentActive
          onPressActive={() => {
            const back = lastPage ?? inviteLastPage ?? getState().app.documentLastPage;
            if (footer.hasModeTab && back) navigate(back);
          }}
          onPressDocument={() =>
            navigate('DocumentView', {lastPage: getState().app.documentLastPage ?? undefined})
          }
          onPressShare={() => navigate('Invite', {lastPage: backFromTeam(lastPage)})}
        />
      );
    default:
      return null;
  }
}

function backFromTeam(lastPage?: NavigationTarget): NavigationTarget | undefined {
  const {app, user} = getState();
  if (lastPage && user.UserLoggedIn) return lastPage;
  const before = app.lastRoute as RouteKey | '';
  return canReopen(before) ? before : undefined;
}
