import {StatusBar} from 'expo-status-bar';
import {StyleSheet} from 'react-native';
import {initialWindowMetrics, SafeAreaProvider, SafeAreaView} from 'react-native-safe-area-context';
import {Provider} from 'react-redux';

import {LayerHost} from '@/ui/LayerHost';
import {Colors} from '@/ui/theme';

import {NoticeDrawer} from './drawer/NoticeDrawer';
import {SceneView} from './SceneView';
import {start} from './start';

const {store, navigator} = start();

export function AppRoot() {
  return (
    <Provider store={store as never}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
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

const styles = StyleSheet.create({
  app: {flex: 1, backgroundColor: Colors.navigationBackground},
});
