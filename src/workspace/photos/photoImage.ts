import {envVars} from '@/core/config';
import {getState} from '@/core/runtime';

/** Where a picture of the open event is loaded from. The token travels in the header only, never in the address. */
export function photoImageRequest(
  imageNumber: number | string,
  size: 'thumb' | 'full',
  more: Record<string, string> = {},
): {address: string; headers: Record<string, string>} {
  const {app, scenario} = getState();
  const query = new URLSearchParams({
    patient_scenario_id: String(scenario.serverId),
    image_number: String(imageNumber),
    thumb: String(size === 'thumb'),
    ...more,
  });
  return {
    address: `${envVars.API}/patient/scenario/image?${query}`,
    headers: {Authorization: `Bearer ${app.token}`},
  };
}
