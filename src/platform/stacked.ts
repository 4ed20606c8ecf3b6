import type {ViewStyle} from 'react-native';

/** A style for lists of hundreds of rows, one below the other. Phones need none. */
export const stacked: ViewStyle = {};
