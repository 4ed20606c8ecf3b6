import {navigate} from '@/core/runtime';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ModalTitle} from '@/ui/titles';

import {PasswordField} from './fields';
import {SignInFrame} from './SignInFrame';

/** Only leads back to the sign-in: a forgotten password is replaced on the page that the mailed link opens. */
export function EnterNewPassword() {
  return (
    <SignInFrame withoutLogo header={<ModuleHeader moduleText="Enter New Password" backTarget="NewLogin" />}>
      <ModalTitle titleText="Enter your new password" />
      <PasswordField isNew placeholder="New Password" />
      <PasswordField isNew placeholder="Re-enter Password" />
      <FullButton text="Save Password" onPress={() => navigate('NewLogin')} />
    </SignInFrame>
  );
}
