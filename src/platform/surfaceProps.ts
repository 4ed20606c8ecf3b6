import type {ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

export interface SurfaceProps {
  /** Something lies over it. */
  covered: boolean;
  /** Of what lies over a screen; the screen itself has none. */
  title?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}
