/*
 * Shows two settings pages, one for each sensor, built from one component and a table of texts.
 * The sensor and the choice come from the store, and a press on the switch dispatches the new
 * value there, so a change on one page shows on the other. The page name picks the texts, while
 * the sensor decides whether the switch can be used.
 */
import {setTouchIdEnabled} from '@/account/user/setters';
import {dispatch} from '@/core/runtime';
import {platformKind} from '@/platform/device';
import type {PageStack} from '@/settings/menu';
import {SettingsPage} from '@/ui/SettingsPage';
import {useSelector} from '@/ui/useSelector';

import {BiometricSwitch} from './BiometricChoice';

interface BiometricSettingsProps {
  pageStack?: PageStack;
}

const ALWAYS =
  'Quickly and easily login to your account. Most of the time you will not need to enter your password.';

/** Both screens set the same switch: one choice holds for whichever sensor the phone has. */
const TEXTS = {
  'Touch ID': {
    works: [
      ALWAYS,
      'Sharing your device with anyone who has a fingerprint or knows your passcode gives them access to your account. We don’t recommend using Touch ID if you share your device.',
      'Turn off Touch ID anytime from the Settings.',
    ],
    missing: 'Touch ID is not enabled. Enabled Touch ID on the device before it can be available.',
    owner: 'Touch ID is a registered trademark of Apple Inc.',
  },
  'Face ID': {
    works: [ALWAYS, 'Turn off Face ID anytime from the Settings.'],
    missing: 'Face ID is not enabled. Enabled Face ID on the device before it can be available.',
    owner: 'Face ID is a registered trademark of Apple Inc.',
  },
};

function BiometricSettings({pageStack, page}: BiometricSettingsProps & {page: keyof typeof TEXTS}) {
  const sensor = useSelector((state) => state.user.TouchIdAvailable);
  const enabled = useSelector((state) => state.user.TouchIdEnabled);
  // Android counts as having no sensor here even if the store names one: the switch is disabled,
  // stands at off and gets the missing text.
  const works = sensor !== '' && platformKind() !== 'android';
  // The rest keeps the table's works under texts, because works is already the name of the flag
  // above.
  const {missing, owner, ...texts} = TEXTS[page];
  // without a sensor each page draws the other's
  const ofFacePage = {sensor: works ? 'Face ID' : 'Touch ID', label: 'Enable Face ID®'};
  // The Touch ID page passes the stored sensor and leaves the label to BiometricSwitch, so a phone
  // with Face ID shows 'Enable Face ID®' there too. The owner line closes the notes in either
  // case.
  return (
    <SettingsPage name={page} pageStack={pageStack}>
      <BiometricSwitch
        {...(page === 'Touch ID' ? {sensor} : ofFacePage)}
        disabled={!works}
        on={enabled}
        onChange={(on) => dispatch(setTouchIdEnabled(on))}
        notes={[...(works ? texts.works : [missing]), owner]}
      />
    </SettingsPage>
  );
}

export const TouchId = (props: BiometricSettingsProps) => <BiometricSettings {...props} page="Touch ID" />;
export const FaceId = (props: BiometricSettingsProps) => <BiometricSettings {...props} page="Face ID" />;
