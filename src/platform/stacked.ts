import type {ViewStyle} from 'react-native';

/** For lists of hundreds of rows that stand below each other. On phones all views do. */
export const stacked: ViewStyle = {};
