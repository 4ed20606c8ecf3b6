import {useSyncExternalStore} from 'react';
import {StyleSheet, View} from 'react-native';

import {CodeBlueAudioPlayer} from '@/frame/CodeBlueAudioPlayer';

import type {Navigator} from './navigator';
import {SceneBoundary} from './SceneBoundary';
import {scenes} from './scenes';
import {Splash} from './Splash';

/** The one screen on display; until the app has started, its logo. */
export function SceneView({navigator}: {navigator: Navigator}) {
  const scene = useSyncExternalStore(navigator.subscribe, navigator.current, navigator.current);
  if (!scene) return <Splash />;
  const Screen = scenes[scene.key];
  return (
    <>
      <SceneBoundary key={scene.visit}>
        <View style={styles.screen} testID={scene.key}>
          <Screen {...scene.inputs} />
        </View>
      </SceneBoundary>
      <SceneBoundary isUnseen>
        <CodeBlueAudioPlayer screen={scene.key} />
      </SceneBoundary>
    </>
  );
}

const styles = StyleSheet.create({screen: {flex: 1}});
