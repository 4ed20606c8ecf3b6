/*
 * Starts the app and wraps its one tree of views: the store for the screens, the safe area, the
 * layers, and in them the current screen and the notice drawer.
 */
import {StatusBar} from 'expo-status-bar';
import {Dimensions} from 'react-native';
import {initialWindowMetrics, SafeAreaProvider, SafeAreaView} from 'react-native-safe-area-context';
import {Provider} from 'react-redux';

import {createStyles} from '@/platform/sizes';
import {LayerHost} from '@/ui/LayerHost';
import {Colors} from '@/ui/theme';

import {NoticeDrawer} from './drawer/NoticeDrawer';
import {SceneView} from './SceneView';
import {start} from './start';
import {forScreens} from './store';

/**
 * Runs when the module is loaded, before anything is drawn, and once only. Inside AppRoot it would
 * start the app again with each render.
 */
const {store, navigator} = start();
/**
 * Made outside the component so that Provider gets the same store object at each render.
 */
const shownStore = forScreens(store);

export function AppRoot() {
  return (
    <Provider store={shownStore as never}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics ?? wholeWindow}>
        <SafeAreaView style={styles.app}>
          <StatusBar style="light" />
          <LayerHost>
            <SceneView navigator={navigator} />
            <NoticeDrawer />
          </LayerHost>
        </SafeAreaView>
      </SafeAreaProvider>
    </Provider>
  );
}

/** In a browser the safe edges are known only once something is drawn. */
const wholeWindow = {
  frame: {x: 0, y: 0, ...Dimensions.get('window')},
  insets: {top: 0, right: 0, bottom: 0, left: 0},
};

/**
 * The colour also fills the strips at the edges that the safe area keeps free.
 */
const styles = createStyles({
  app: {flex: 1, backgroundColor: Colors.navigationBackground},
});
