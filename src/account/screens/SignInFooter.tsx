import {navigate} from '@/core/runtime';
import type {OpenRoute} from '@/shell/routes';

import {HelpRequestLink} from './HelpRequestLink';
import {LinkRow} from './LinkRow';

interface SignInFooterProps {
  email: string;
  /** Takes what the help request reports. */
  onHelp: (report: string) => void;
  /** Where the privacy policy leads back to. */
  backTo: OpenRoute;
  /** Stand before the others. */
  links?: readonly {text: string; onPress: () => unknown}[];
}

export function SignInFooter({email, onHelp, backTo, links = []}: SignInFooterProps) {
  const privacyPolicy = {
    text: 'Privacy Policy',
    onPress: () => navigate('PrivacyPolicy', {backTarget: backTo}),
  };
  return (
    <LinkRow links={[...links, privacyPolicy]}>
      <HelpRequestLink email={email} onPress={onHelp} />
    </LinkRow>
  );
}
