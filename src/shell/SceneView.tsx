/*
 * Follows the navigator and draws the screen of its current scene, with the code's audio player
 * beside it. The player has a boundary of its own without a key, so it lives on when the screen
 * changes, and neither can take the other down.
 */
import {createElement, useEffect, useSyncExternalStore} from 'react';
import {View} from 'react-native';

import {CodeBlueAudioPlayer} from '@/frame/CodeBlueAudioPlayer';
import {createStyles} from '@/platform/sizes';

import {loadAhead} from './loadAhead';
import type {Navigator} from './navigator';
import {SceneBoundary} from './SceneBoundary';
import {screenOf} from './scenes';
import {Splash} from './Splash';

/** Shows the current screen, or the logo until the app has started. */
export function SceneView({navigator}: {navigator: Navigator}) {
  const scene = useSyncExternalStore(navigator.subscribe, navigator.current, navigator.current);
  // A plain boolean as the effect's dependency, so loadAhead runs when the first scene appears and
  // not at each change of screen.
  const hasStarted = !!scene;
  useEffect(() => {
    if (hasStarted) void loadAhead();
  }, [hasStarted]);
  if (!scene) return <Splash />;
  return (
    <>
      <SceneBoundary key={scene.visit}>
        <View style={styles.screen} testID={scene.key}>
          {createElement(screenOf(scene.key), scene.inputs)}
        </View>
      </SceneBoundary>
      <SceneBoundary isUnseen>
        <CodeBlueAudioPlayer screen={scene.key} />
      </SceneBoundary>
    </>
  );
}

const styles = createStyles({screen: {flex: 1}});
