/** Fingerprint and face in place of the PIN or the password. Android phones have neither here. */
import {setTouchIdAvailable} from '@/account/user/setters';
import {Logger} from '@/core/logger';
import {dispatch, getState} from '@/core/runtime';
import {checkPerson, sensorKind} from '@/platform/biometrics';
import {platformKind} from '@/platform/device';

const SENSORS: Readonly<Record<string, {scan: string; failure: string} | undefined>> = {
  'Touch ID': {scan: 'Scan your fingerprint', failure: 'User failed touch id login'},
  'Face ID': {scan: 'Scan your Face', failure: 'User failed Face id login'},
};

/** Which sensor the phone has now: it may have been switched off since the last time. */
export async function refreshSensor(): Promise<void> {
  const kind = await sensorKind();
  const isKnown = Object.hasOwn(SENSORS, kind);
  if (!isKnown && platformKind() === 'ios') Logger.logError('Could not check touch id availability');
  dispatch(setTouchIdAvailable(isKnown ? kind : platformKind() === 'ios' ? 'ERROR' : ''));
}

/** Asks for the finger or the face, if the user has chosen that. `purpose` ends the sentence on the prompt. */
export async function recognisesUser(purpose: string): Promise<boolean> {
  const {TouchIdAvailable, TouchIdEnabled} = getState().user;
  const sensor = Object.hasOwn(SENSORS, TouchIdAvailable) && SENSORS[TouchIdAvailable];
  if (!sensor || !TouchIdEnabled) return false;
  const recognised = await checkPerson(`${sensor.scan} on the device scanner to ${purpose}`);
  if (!recognised) Logger.logError(sensor.failure);
  return recognised;
}
