import {Platform} from 'react-native';

/** Phones run animations beside the app's code, so that a busy moment doesn't stop them. A browser can't. */
export const useNativeDriver = Platform.OS !== 'web';
