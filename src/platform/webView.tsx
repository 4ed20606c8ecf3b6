import {ActivityIndicator, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {WebView} from 'react-native-webview';

import {createStyles} from './sizes';

export interface WebPageProps {
  /** Empty text shows an empty page. */
  address: string;
  /** Gets the address of every page that the view turns to, redirects included. */
  onNavigate?: (address: string) => void;
  /** The server of a page doesn't answer. */
  onUnreachable?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** A page of the web inside a screen. It keeps nothing: on a shared phone the next person must not be the last one there. */
export function WebPage({address, onNavigate, onUnreachable, style}: WebPageProps) {
  return (
    <View style={[styles.frame, style]}>
      <WebView
        source={address ? {uri: address} : {html: ''}}
        incognito
        javaScriptEnabled
        allowFileAccess={false}
        setSupportMultipleWindows={false}
        startInLoadingState
        renderLoading={() => <ActivityIndicator size="large" style={StyleSheet.absoluteFill} />}
        onError={onUnreachable}
        onNavigationStateChange={({url}) => onNavigate?.(url)}
      />
    </View>
  );
}

const styles = createStyles({frame: {flex: 1, overflow: 'hidden'}});
