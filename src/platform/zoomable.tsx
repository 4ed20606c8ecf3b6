import {useRef, useState, type ReactNode} from 'react';
import {View, type GestureResponderEvent, type ViewStyle} from 'react-native';

import {createStyles} from './sizes';
import {follow, WHOLE, type Point, type Zoom} from './zoom';

const DOUBLE_TAP_MILLISECONDS = 300;

/** Two fingers, or a double tap, enlarge a picture up to 5 times; one finger moves it. */
export function Zoomable({children}: {children: ReactNode}) {
  const [zoom, setZoom] = useState(WHOLE);
  const frame = useRef({width: 0, height: 0});
  const gesture = useRef<{zoom: Zoom; fingers: Point[]; tappedAt: number}>({
    zoom: WHOLE,
    fingers: [],
    tappedAt: 0,
  });

  const begin = (event: GestureResponderEvent) => {
    const now = Date.now();
    const fingers = fingersOf(event);
    const again = fingers.length === 1 && now - gesture.current.tappedAt < DOUBLE_TAP_MILLISECONDS;
    const next = again ? doubleTapped(zoom, fingers[0]!, frame.current) : zoom;
    gesture.current = {zoom: next, fingers, tappedAt: again ? 0 : now};
    setZoom(next);
  };

  const move = (event: GestureResponderEvent) => {
    const fingers = fingersOf(event);
    // A finger was put down or lifted: go on from here.
    if (fingers.length !== gesture.current.fingers.length) gesture.current = {zoom, fingers, tappedAt: 0};
    setZoom(follow(gesture.current.zoom, gesture.current.fingers, fingers, frame.current));
  };

  return (
    <View
      style={styles.frame}
      onLayout={(event) => {
        frame.current = event.nativeEvent.layout;
      }}
      onStartShouldSetResponder={() => true}
      onResponderGrant={begin}
      onResponderMove={move}
      onResponderTerminationRequest={() => false}
    >
      <View
        style={[
          styles.content,
          {transform: [{translateX: zoom.x}, {translateY: zoom.y}, {scale: zoom.scale}]},
        ]}
      >
        {children}
      </View>
    </View>
  );
}

function doubleTapped(zoom: Zoom, finger: Point, frame: {width: number; height: number}): Zoom {
  if (zoom.scale > 1) return WHOLE;
  const around = (distance: number) => [
    {x: finger.x - distance, y: finger.y},
    {x: finger.x + distance, y: finger.y},
  ];
  return follow(zoom, around(10), around(25), frame);
}

function fingersOf({nativeEvent}: GestureResponderEvent): Point[] {
  const touches = nativeEvent.touches.length > 0 ? nativeEvent.touches : [nativeEvent];
  return touches.slice(0, 2).map((touch) => ({x: touch.locationX, y: touch.locationY}));
}

const styles = createStyles({
  // A browser would take the fingers for scrolling; phones don't know this style.
  frame: {flex: 1, overflow: 'hidden', ...({touchAction: 'none'} as ViewStyle)},
  // Touches belong to the frame, so that their places don't shift with the picture.
  content: {flex: 1, pointerEvents: 'none'},
});
