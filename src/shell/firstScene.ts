import type {AppState} from '@/core/app/state';

import type {OpenRoute} from './routes';

type Flags = Pick<AppState, 'firstLaunch' | 'tokenValid' | 'ssoLogin'>;

/** Chooses the first screen from what the boot loader has found. */
export function firstScene({firstLaunch, tokenValid, ssoLogin}: Flags): OpenRoute {
  if (firstLaunch) return 'NewWelcome';
  if (tokenValid) return 'NewPinLogin';
  return ssoLogin ? 'SsoLogin' : 'NewLogin';
}
