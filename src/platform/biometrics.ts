import * as LocalAuthentication from 'expo-local-authentication';
import {Platform} from 'react-native';

export type SensorKind = 'Touch ID' | 'Face ID' | 'none' | 'failed';

/** The app offers the check on iOS only, so an Android phone has no sensor for it. */
export async function sensorKind(): Promise<SensorKind> {
  if (Platform.OS !== 'ios') return 'none';
  try {
    if (!(await LocalAuthentication.isEnrolledAsync())) return 'none';
    const types = await LocalAuthentication.supportedAuthenticationTypesAsync();
    if (types.includes(LocalAuthentication.AuthenticationType.FACIAL_RECOGNITION)) return 'Face ID';
    return types.includes(LocalAuthentication.AuthenticationType.FINGERPRINT) ? 'Touch ID' : 'none';
  } catch {
    return 'failed';
  }
}

/** Asks for the finger or the face. False when the person is not recognised or gives up. */
export async function checkPerson(text: string): Promise<boolean> {
  try {
    const answer = await LocalAuthentication.authenticateAsync({
      promptMessage: text,
      disableDeviceFallback: true,
    });
    return answer.success;
  } catch {
    return false;
  }
}
