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
 * The app starts with the code of its first screen. While that is read, the rest gets ready piece by piece, a running
 * code first, so that no later press waits for it.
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
