/*
 * Chooses the tabs under an event: `footerOf` turns the selected view into a description, and its
 * `tabs` value picks the component, or nothing. The tabs of a code work out where they lead at the
 * press, not while drawing, so they follow the page remembered in the store at that moment.
 */
import {shallowEqual} from 'react-redux';

import {getState, navigate} from '@/core/runtime';
import type {NavigationTarget} from '@/shell/routes';
import {MainFooter} from '@/ui/MainFooter';
import {useSelector} from '@/ui/useSelector';

import {CodeBlueFooter} from './CodeBlueFooter';
import {eventView, footerOf} from './eventFrame';
import {PathwayTabs, ViewerTabs} from './EventTabs';

/** Under the document of an event and the screens around it. In a code, `lastPage` is the screen that it left. */
export function ScenarioFooter({lastPage}: {lastPage?: NavigationTarget}) {
  const footer = footerOf(useSelector(eventView, shallowEqual));
  switch (footer?.tabs) {
    case 'home':
      return <MainFooter isEventsActive />;
    case 'viewer':
      return <ViewerTabs active="document" events={footer.events} />;
    case 'pathway':
      return <PathwayTabs active="document" />;
    case 'code': {
      // The caller's page comes before the remembered one, and a null in the store becomes
      // undefined.
      const codePage = () => lastPage ?? getState().app.documentLastPage ?? undefined;
      return (
        <CodeBlueFooter
          isActiveActive={false}
          isDocumentActive
          onPressActive={() => {
            const back = codePage();
            // Without a mode tab or a page to return to, the press does nothing.
            if (footer.hasModeTab && back) navigate(back);
          }}
          onPressDocument={() =>
            navigate('DocumentView', {lastPage: getState().app.documentLastPage ?? undefined})
          }
          onPressShare={() => navigate('Invite', {lastPage: codePage()})}
        />
      );
    }
    default:
      return null;
  }
}
