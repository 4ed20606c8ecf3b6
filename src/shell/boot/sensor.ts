import {setTouchIdAvailable} from '@/account/user/setters';
import {Logger} from '@/core/logger';
import {dispatch} from '@/core/runtime';
import {sensorKind} from '@/platform/biometrics';

/** Checks the sensor at every start, because the user may have switched it off since the last one. */
export async function refreshTouchIdAvailable(stored?: string): Promise<void> {
  const kind = await sensorKind();
  if (kind === 'Touch ID' || kind === 'Face ID') {
    dispatch(setTouchIdAvailable(kind));
    return;
  }
  if (kind === 'failed') Logger.logError('Could not get sensor availability'); // having no sensor is no error
  if (stored !== undefined) dispatch(setTouchIdAvailable('ERROR'));
}
