import type {ReactNode} from 'react';

import {navigate} from '@/core/runtime';
import type {PageStack} from '@/settings/menu';

import {HeaderBar} from './HeaderBar';
import {MainFooter} from './MainFooter';
import {Page} from './Page';

interface SettingsPageProps {
  /** The groups of the menu that were open. The way back leads there; without any there is none. */
  pageStack?: PageStack;
  /** Keys for the content, in place of the tabs. */
  pad?: ReactNode;
  children: ReactNode;
}

/** A screen that the settings menu opens. */
export function SettingsPage({pageStack = [], pad, children}: SettingsPageProps) {
  const goBack = () => navigate('Settings', {pageStack});
  return (
    <Page
      header={<HeaderBar showLogo backTarget={pageStack.length ? goBack : undefined} />}
      footer={!pad && <MainFooter isManageActive />}
      pad={pad}
      plain
      fadesIn
    >
      {children}
    </Page>
  );
}
