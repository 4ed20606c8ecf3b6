import type {ComponentType} from 'react';

import {PlainScreen} from './PlainScreen';
import {RouteTitles, type RouteKey} from './routes';

/**
 * The screen of each route. It gets the inputs of the move as its props; opened again over itself it stays and gets
 * new ones. A route without a row shows its title on a plain page.
 */
const screens: Partial<Record<RouteKey, ComponentType<any>>> = {};

const plain = Object.fromEntries(
  Object.keys(RouteTitles).map((route) => [
    route,
    function Plain(inputs: object) {
      return <PlainScreen {...inputs} route={route as RouteKey} />;
    },
  ]),
) as Record<RouteKey, ComponentType<any>>;

export const scenes = {...plain, ...screens};
