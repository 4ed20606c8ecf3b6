/*
 * Sets a legal text into the frame of a page, with a header that leads back to `backTarget` and
 * the main footer below. `signedOut` removes the footer and the notification icon together; the
 * text is the same either way.
 */
import type {NavigationTarget} from '@/shell/routes';
import {HeaderBar} from '@/ui/HeaderBar';
import {MainFooter} from '@/ui/MainFooter';
import {Page} from '@/ui/Page';

import {LegalText} from './LegalText';
import type {LegalBlock} from './terms';

interface LegalPageProps {
  title: string;
  /**
   * Shown in the order given. `LegalText` uses the text of a block as its React key, so no two
   * blocks of one page may have the same text.
   */
  blocks: readonly LegalBlock[];
  backTarget: NavigationTarget;
  /** Nothing on the page leads into the app. */
  signedOut?: boolean;
}

/** A legal text to read. */
export function LegalPage({title, blocks, backTarget, signedOut = false}: LegalPageProps) {
  return (
    <Page
      header={<HeaderBar showLogo backTarget={backTarget} hideNotificationIcon={signedOut} />}
      strip={null}
      footer={!signedOut && <MainFooter isManageActive />}
      plain
      fadesIn
    >
      <LegalText title={title} blocks={blocks} />
    </Page>
  );
}
