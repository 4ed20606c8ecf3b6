import type {MouseEvent} from 'react';

import type {Tap} from './taps';

/** A browser leaves a field as soon as the button is down. What that stores is nothing that the press has led to. */
export const tellTaps = (tell: (tap: Tap) => void) => ({
  onMouseUp: ({nativeEvent}: MouseEvent) => tell(nativeEvent),
});
