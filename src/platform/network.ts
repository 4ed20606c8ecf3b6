import NetInfo from '@react-native-community/netinfo';

// Whether the server answers is asked of the server itself, not of an address on the internet.
NetInfo.configure({reachabilityShouldRun: () => false});

/** Null while the phone has not found out. */
export type Connected = boolean | null;

export async function isConnected(): Promise<Connected> {
  return (await NetInfo.fetch()).isConnected;
}

/** Reports the present state first and then every change. */
export function onConnectionChange(listener: (connected: Connected) => void): () => void {
  return NetInfo.addEventListener((state) => listener(state.isConnected));
}
