import {View} from 'react-native';

import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {MainFooter} from '@/ui/MainFooter';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {ScreenTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {RouteTitles, type RouteKey, type SceneInputs} from './routes';

/** A screen that the app doesn't have yet. */
export function PlainScreen({route, lastPage}: SceneInputs & {route: RouteKey}) {
  const signedIn = useSelector((state) => state.user.UserLoggedIn);
  return (
    <View style={ScreenStyles.mainContainer} testID={route}>
      <View>
        <HeaderBar showLogo backTarget={lastPage && (() => lastPage())} />
        <ConnectionBanner />
        <View style={ScreenStyles.innerContainer}>
          <ScreenTitle titleText={RouteTitles[route] || route} />
        </View>
      </View>
      {signedIn && (
        <MainFooter
          isEventsActive={route === 'EventsMain'}
          isPathwaysActive={route === 'PathwayEntry'}
          isManageActive={RouteTitles[route] === 'Settings'}
        />
      )}
    </View>
  );
}
