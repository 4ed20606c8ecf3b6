import type {ReactNode, Ref} from 'react';
import type {ScrollView} from 'react-native';

import {navigate} from '@/core/runtime';
import type {PageStack} from '@/settings/menu';

import {HeaderBar} from './HeaderBar';
import {MainFooter} from './MainFooter';
import {Page} from './Page';
import {UnderKeyboard} from './UnderKeyboard';

interface SettingsPageProps {
  /** Where no title is in sight. */
  name?: string;
  /** The groups of the menu that were open. The way back leads there; without any there is none. */
  pageStack?: PageStack;
  /** Also from a screen that the first page of the menu opens. */
  alwaysBack?: boolean;
  /** Keys for the content, in place of the tabs. */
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
