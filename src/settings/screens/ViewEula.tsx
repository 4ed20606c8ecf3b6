import {navigate} from '@/core/runtime';

import {LegalPage} from '../legal/LegalPage';
import {termsOfUse} from '../legal/terms';
import type {PageStack} from '../menu';

/** The terms that the user has accepted, to read again. */
export function ViewEula({pageStack}: {pageStack?: PageStack}) {
  return (
    <LegalPage
      title="Morvane Health Terms of Use"
      blocks={termsOfUse}
      backTarget={() => navigate('Settings', {pageStack})}
    />
  );
}
