import type {platformKind} from '@/platform/device';

import {SettingsMenuOptions, type PageStack, type SettingsMenuOption} from './menu';

/** What the menu has to know of the phone and of the way its user signed in. */
export interface MenuReader {
  platform: ReturnType<typeof platformKind>;
  /** "Touch ID", "Face ID" or "ERROR"; empty until the phone has been asked. */
  biometricKind: string;
  ssoLogin: boolean;
}

export interface MenuRow {
  option: SettingsMenuOption;
  /** The entries of a group, or what an entry says of itself. */
  subText: string;
  /** Shown with a lock, and can't be tapped. */
  locked: boolean;
}

/** The rows of the group opened last, or of the top page. */
export function menuRows(pageStack: PageStack, reader: MenuReader): MenuRow[] {
  const {options} = pageStack.at(-1) ?? SettingsMenuOptions;
  return visible(options, reader).map((option) => ({
    option,
    subText:
      visible(option.options, reader)
        .map(({name}) => name)
        .join(', ') || option.sublabel,
    // the password of a single sign-on is the hospital's to change
    locked: !option.enabled || (reader.ssoLogin && option.name === 'Update Password'),
  }));
}

function visible(options: PageStack, {platform, biometricKind}: MenuReader): PageStack {
  return options.filter(({name}) => {
    if (name !== 'Touch ID' && name !== 'Face ID') return true;
    return platform === 'ios' && (biometricKind === '' || biometricKind === name);
  });
}
