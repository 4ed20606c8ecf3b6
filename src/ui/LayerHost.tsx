import {Component, memo, useLayoutEffect, useSyncExternalStore, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {onBackButton} from '@/platform/backButton';
import {dismissDialog} from '@/platform/dialogs';
import {allLayers, isOpen, onLayersChange, type DrawnLayer, type Layer} from '@/platform/layers';
import {Surface} from '@/platform/Surface';
import {createStyles} from '@/platform/sizes';

import {Dialog} from './Dialog';
import {remembersTaps, SecondTap, UncoveredScreen} from './SecondTap';

/**
 * Exists once, around the screen. It draws all open layers over the screen, the newest on top. Only the top one can be
 * used.
 */
export function LayerHost({children}: {children?: ReactNode}) {
  const layers = useSyncExternalStore(onLayersChange, allLayers, allLayers);
  const top = layers.findLast(isOpen);
  return (
    <View style={styles.window} {...remembersTaps}>
      <Surface covered={!!top} style={styles.window}>
        {children}
        <UncoveredScreen />
      </Surface>
      {layers.map((layer) => (
        <LayerView key={layer.id} layer={layer} isTop={layer === top} />
      ))}
      <SecondTap key={top?.id ?? 'screen'} isUnread={!!top} />
    </View>
  );
}

const LayerView = memo(function LayerView({layer, isTop}: {layer: Layer; isTop: boolean}) {
  useLayoutEffect(() => {
    if (!isTop) return;
    return onBackButton(() => {
      if (layer.kind === 'drawn') layer.onBack();
      else dismissDialog(layer);
      return true;
    });
  }, [layer, isTop]);

  const isDialog = layer.kind !== 'drawn';
  return (
    <Surface
      covered={!isTop}
      title={nameOf(layer)}
      // only the newest question is shown; the one below keeps its choices and comes back
      style={[StyleSheet.absoluteFill, isDialog && !isTop && styles.waiting]}
    >
      {isDialog ? <Dialog dialog={layer} /> : <Contents layer={layer} />}
    </Surface>
  );
});

/** A screen reader reads a question as a whole, because some have no title. */
const nameOf = (layer: Layer): string =>
  layer.kind === 'question' ? [layer.title, layer.message].filter(Boolean).join('\n') : layer.title;

/**
 * Passes an error on to the component that the contents belong to, as if they were drawn there. New contents are tried
 * again, because contents may be drawn once more with old values after a change of the store.
 */
class Contents extends Component<{layer: DrawnLayer}, {failed: boolean; layer?: DrawnLayer}> {
  override state = {failed: false};

  static getDerivedStateFromError() {
    return {failed: true};
  }

  static getDerivedStateFromProps({layer}: {layer: DrawnLayer}, state: {layer?: DrawnLayer}) {
    return layer === state.layer ? null : {layer, failed: false};
  }

  override componentDidCatch(error: unknown) {
    setTimeout(() => this.state.failed && this.props.layer.onFailure(error));
  }

  override render() {
    return this.state.failed ? null : this.props.layer.contents;
  }
}

const styles = createStyles({
  window: {flex: 1, overflow: 'hidden'},
  waiting: {opacity: 0},
});
