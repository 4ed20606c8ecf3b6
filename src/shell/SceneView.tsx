import {useSyncExternalStore} from 'react';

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
    <SceneBoundary key={scene.visit}>
      <Screen {...scene.inputs} />
      <CodeBlueAudioPlayer screen={scene.key} />
    </SceneBoundary>
  );
}
