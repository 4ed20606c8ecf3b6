import {operations} from '@/core/runtime';
import {idleMoment, nextFrame} from '@/platform/idle';
import {fetchPictures} from '@/platform/pictures';
import {fetchSounds} from '@/platform/sound';
import {loadIconFont} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';
import {Sounds} from '@/ui/sounds';

import {RouteTitles, type RouteKey} from './routes';
import {screenOf} from './scenes';

const isOfCode = (route: RouteKey) => RouteTitles[route] === 'Code Blue' || route === 'Interventions';

/**
 * Loads the rest of the app while the user reads the first screen. It loads the parts one by one, those of a running
 * code first, so no later press has to wait.
 */
export async function loadAhead(): Promise<void> {
  await nextFrame();
  loadIconFont();
  await idleMoment();
  operations();
  void fetchPictures(Object.values(Images));
  void fetchSounds(Object.values(Sounds));
  const routes = Object.keys(RouteTitles) as RouteKey[];
  for (const route of [...routes.filter(isOfCode), ...routes]) {
    await idleMoment();
    screenOf(route);
  }
}
