import Ionicons from '@expo/vector-icons/Ionicons';
import type {ComponentProps} from 'react';

import {enlarged} from '@/platform/sizes';

type Glyph = ComponentProps<typeof Ionicons>['name'];

/** The icon names in the app's tables and designs, with the glyph for each. */
const glyphs = {
  'ios-checkmark': 'checkmark',
  'ios-close-circle-outline': 'close-circle-outline',
  'ios-photos': 'albums',
  'ios-wifi': 'wifi',
  'md-add': 'add',
  'md-call': 'call',
  'md-clock': 'time',
  'md-create': 'create',
  'md-more': 'ellipsis-vertical',
  'md-notifications': 'notifications',
  'md-settings': 'settings-sharp',
} as const satisfies Record<string, Glyph>;

export type IconName = keyof typeof glyphs | Glyph;

interface IconProps extends Omit<ComponentProps<typeof Ionicons>, 'name'> {
  name: IconName;
}

const isRole = (name: IconName): name is keyof typeof glyphs => Object.hasOwn(glyphs, name);

/** A glyph of the icon font. Screen readers skip it, because the control around it has the name. */
export function Icon({name, size, ...rest}: IconProps) {
  return (
    <Ionicons
      name={isRole(name) ? glyphs[name] : name}
      size={size && enlarged(size)}
      allowFontScaling={false}
      aria-hidden
      {...rest}
    />
  );
}

/** Loads the font early, so that the first icons appear in time. */
export function loadIconFont(): void {
  Ionicons.loadFont().catch(() => undefined);
}
