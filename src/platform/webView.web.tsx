import {useEffect, useEffectEvent, useRef, useState} from 'react';
import {ActivityIndicator, StyleSheet, View} from 'react-native';

import {createStyles} from './sizes';
import type {WebPageProps} from './webView';

/**
 * Its cookies are forgotten when the app starts anew. Not every browser knows that, and React has no name for it: there a
 * frame has the cookies of the browser.
 */
const ownCookies = {credentialless: ''};

/**
 * A frame tells its address only to a page of the same server. A page of another server reports it itself:
 * `parent.postMessage({navigatedTo: location.href}, '*')`.
 */
export function WebPage({address, onNavigate, onUnreachable, style}: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [loaded, setLoaded] = useState('');

  const report = useEffectEvent((event: MessageEvent) => {
    const navigatedTo: unknown = event.data?.navigatedTo;
    if (event.source === frame.current?.contentWindow && typeof navigatedTo === 'string') {
      onNavigate?.(navigatedTo);
    }
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => report(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  const onLoad = () => {
    setLoaded(address);
    const shown = ownAddress(frame.current);
    if (shown && shown !== 'about:blank') onNavigate?.(shown);
    // a frame doesn't say that it shows the browser's own word of a failure
    else if (address && onUnreachable) fetch(address, {mode: 'no-cors'}).catch(onUnreachable);
  };

  return (
    <View style={[styles.frame, style]}>
      <iframe
        ref={frame}
        title="Web page"
        {...ownCookies}
        src={address || 'about:blank'}
        onLoad={onLoad}
        style={{border: 0, width: '100%', height: '100%'}}
      />
      {loaded !== address && <ActivityIndicator size="large" style={StyleSheet.absoluteFill} />}
    </View>
  );
}

function ownAddress(frame: HTMLIFrameElement | null): string | undefined {
  try {
    return frame?.contentWindow?.location.href;
  } catch {
    return undefined; // another server's page
  }
}

const styles = createStyles({frame: {flex: 1, overflow: 'hidden'}});
