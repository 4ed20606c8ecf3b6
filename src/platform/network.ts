import NetInfo from '@react-native-community/netinfo';

// Whether the server answers is asked of the server itself, not of an address on the internet.
NetInfo.configure({reachabilityShouldRun: () => false});

/** Null while the phone has not found out. */
type Connected = boolean | null;

const ANSWER_WITHIN = 1000;

/** Some phones never answer: then this fails. */
export function isConnected(): Promise<Connected> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(reject, ANSWER_WITHIN, new Error('the phone does not tell its network state'));
    NetInfo.fetch()
      .then((state) => resolve(state.isConnected), reject)
      .finally(() => clearTimeout(timer));
  });
}

/** Reports the present state first and then every change. */
export function onConnectionChange(listener: (connected: Connected) => void): () => void {
  return NetInfo.addEventListener((state) => listener(state.isConnected));
}
