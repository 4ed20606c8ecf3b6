/*
 * Walks through the settings menu without leaving the screen: the path of opened groups is a stack
 * in local state, and its last entry decides which rows are drawn. Pressing a group adds it to the
 * stack, and going back takes off the last one. An option with its own onPress is given the stack,
 * so that the screen it opens can hand it back.
 */
import {useState} from 'react';

import {platformKind} from '@/platform/device';
import {createStyles} from '@/platform/sizes';
import {HeaderBar} from '@/ui/HeaderBar';
import {MainFooter} from '@/ui/MainFooter';
import {Page} from '@/ui/Page';
import {useSelector} from '@/ui/useSelector';

import type {PageStack, SettingsMenuOption} from '../menu';
import {menuRows} from '../menuRows';
import {SettingsRow} from '../SettingsRow';
import {SignOutButton} from '../SignOutButton';

/** One page of the settings menu: the top page, or that of the group opened last. */
export function Settings({pageStack: opened = []}: {pageStack?: PageStack}) {
  // The prop only sets the starting page. From then on the stack changes here, always as a new
  // array.
  const [pageStack, setPageStack] = useState(opened);
  const biometricKind = useSelector((state) => state.user.TouchIdAvailable);
  const ssoLogin = useSelector((state) => Boolean(state.app.ssoLogin));

  const group = pageStack.at(-1);
  // Undefined on the top page, where there is no group to leave.
  const goBack = group && (() => setPageStack(pageStack.slice(0, -1)));
  const open = (option: SettingsMenuOption) =>
    option.onPress ? option.onPress({pageStack}) : setPageStack([...pageStack, option]);

  return (
    <Page
      key={group?.name} // each page starts at its top
      name={group?.name ?? 'Settings'}
      header={<HeaderBar showLogo backTarget={goBack} />}
      footer={<MainFooter isManageActive onPressManage={goBack} />}
      fadesIn
      style={styles.rows}
    >
      {menuRows(pageStack, {platform: platformKind(), biometricKind, ssoLogin}).map((row) => (
        <SettingsRow key={row.option.name} {...row} onPress={() => open(row.option)} />
      ))}
      {!group && <SignOutButton />}
    </Page>
  );
}

const styles = createStyles({rows: {gap: 0, paddingTop: 0}});
