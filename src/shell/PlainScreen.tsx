/*
 * Stands in for a route by showing its title in the usual frame. The header's back target depends
 * on where the user came from and whether they are signed in, and the footer is there for
 * signed-in users only.
 */
import {HeaderBar} from '@/ui/HeaderBar';
import {MainFooter} from '@/ui/MainFooter';
import {Page} from '@/ui/Page';
import {ScreenTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {RouteTitles, type NavigationTarget, type RouteKey, type SceneInputs} from './routes';

interface PlainScreenProps extends SceneInputs {
  route: RouteKey;
  backTarget?: NavigationTarget;
}

/** A screen that the app doesn't have yet. */
export function PlainScreen({route, lastPage, backTarget}: PlainScreenProps) {
  const signedIn = useSelector((state) => state.user.UserLoggedIn);
  // The last page goes first, then the given target. Without either, a signed-out user is led to
  // the sign-in, and a signed-in one gets no target, having the footer.
  const back = lastPage ?? backTarget ?? (signedIn ? undefined : 'NewLogin');
  return (
    <Page
      header={<HeaderBar showLogo backTarget={back} />}
      footer={
        signedIn && (
          <MainFooter
            isEventsActive={route === 'EventsMain'}
            isPathwaysActive={route === 'PathwayEntry'}
            isManageActive={RouteTitles[route] === 'Settings'}
          />
        )
      }
    >
      <ScreenTitle titleText={RouteTitles[route] || route} />
    </Page>
  );
}
