import {navigate} from '@/core/runtime';
import type {NavigationTarget} from '@/shell/routes';

import {LegalPage} from '../legal/LegalPage';
import {privacyPolicy} from '../legal/privacyPolicy';
import type {PageStack} from '../menu';

interface PrivacyPolicyProps {
  /** Of the settings menu. */
  pageStack?: PageStack;
  /** The sign-in screen that opened it, before anybody is signed in. */
  backTarget?: NavigationTarget;
}

export function PrivacyPolicy({pageStack, backTarget}: PrivacyPolicyProps) {
  return (
    <LegalPage
      title="Morvane Health Privacy Policy"
      blocks={privacyPolicy}
      backTarget={backTarget ?? (() => navigate('Settings', {pageStack}))}
      signedOut={Boolean(backTarget)}
    />
  );
}
