import type {ReactNode, Ref} from 'react';
import type {ScrollView} from 'react-native';

import {navigate} from '@/core/runtime';
import type {PageStack} from '@/settings/menu';

import {HeaderBar} from './HeaderBar';
import {MainFooter} from './MainFooter';
import {Page} from './Page';
import {UnderKeyboard} from './UnderKeyboard';

interface SettingsPageProps {
  /** The name for screen readers, if the page shows no title. */
  name?: string;
  /** The menu groups that were open. The back button leads there. Without them there is no back button. */
  pageStack?: PageStack;
  /** Shows the back button even if the first page of the menu has opened the screen. */
  alwaysBack?: boolean;
  /** Keys for the content. They replace the tabs. */
  pad?: ReactNode;
  scrollRef?: Ref<ScrollView>;
  children: ReactNode;
}

/** A screen that the settings menu opens. */
export function SettingsPage({
  name,
  pageStack = [],
  alwaysBack,
  pad,
  scrollRef,
  children,
}: SettingsPageProps) {
  const goBack = () => navigate('Settings', {pageStack});
  return (
    <Page
      name={name}
      header={<HeaderBar showLogo backTarget={pageStack.length || alwaysBack ? goBack : undefined} />}
      footer={
        !pad && (
          <UnderKeyboard>
            <MainFooter isManageActive />
          </UnderKeyboard>
        )
      }
      pad={pad}
      scrollRef={scrollRef}
      plain
      fadesIn
    >
      {children}
    </Page>
  );
}
