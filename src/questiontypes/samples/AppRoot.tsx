import {SafeAreaProvider} from 'react-native-safe-area-context';

import {LayerHost} from '@/ui/LayerHost';

import {openSampleEvent} from './sampleEvent';
import {SamplePage} from './SamplePage';

openSampleEvent();

/** Replaces the whole app in a build with SAMPLES=1: see `metro.config.js`. */
export const AppRoot = () => (
  <SafeAreaProvider>
    <LayerHost>
      <SamplePage />
    </LayerHost>
  </SafeAreaProvider>
);
