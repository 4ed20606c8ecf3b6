import {toRoute} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import type {RouteKey} from '@/shell/routes';

import {HelpRequestLink} from './HelpRequestLink';
import {LinkRow} from './LinkRow';

interface SignInFooterProps {
  email: string;
  /** Takes what the help request reports. */
  onHelp: (report: string) => void;
  /** Where the privacy policy leads back to. */
  backTo: RouteKey;
  /** Stand before the others. */
  links?: readonly {text: string; onPress: () => unknown}[];
}

export function SignInFooter({email, onHelp, backTo, links = []}: SignInFooterProps) {
  const privacyPolicy = {
    text: 'Privacy Policy',
    onPress: () => navigate('PrivacyPolicy', {backTarget: toRoute(backTo)}),
  };
  return (
    <LinkRow links={[...links, privacyPolicy]}>
      <HelpRequestLink email={email} onPress={onHelp} />
    </LinkRow>
  );
}
