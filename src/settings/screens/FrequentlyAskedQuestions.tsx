/*
 * Shows the web page that HELP_URL names inside the app. The back button hands the received
 * pageStack to Settings again, so the menu reopens at the page from which the user came.
 */
import {envVars} from '@/core/config';
import {navigate} from '@/core/runtime';
import {pageToLoad} from '@/core/webPages';
import {WebPage} from '@/platform/webView';
import {HeaderBar} from '@/ui/HeaderBar';
import {Page} from '@/ui/Page';

import type {PageStack} from '../menu';

/** The help page, as its makers keep it on the web. */
export function FrequentlyAskedQuestions({pageStack}: {pageStack?: PageStack}) {
  return (
    <Page
      name="FAQ's"
      header={<HeaderBar showLogo backTarget={() => navigate('Settings', {pageStack})} />}
      strip={null}
      scrolls={false}
      plain
    >
      <WebPage address={pageToLoad(envVars.HELP_URL)} />
    </Page>
  );
}
