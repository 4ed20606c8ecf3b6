import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {platformKind} from '@/platform/device';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {FadeIn} from '@/ui/FadeIn';
import {HeaderBar} from '@/ui/HeaderBar';
import {MAIN_FOOTER_HEIGHT, MainFooter} from '@/ui/MainFooter';
import {ScrollPage} from '@/ui/ScrollPage';
import {ApplicationStyles} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import type {PageStack, SettingsMenuOption} from '../menu';
import {menuRows} from '../menuRows';
import {SettingsRow} from '../SettingsRow';
import {SignOutButton} from '../SignOutButton';

/** One page of the settings menu: the top page, or that of the group opened last. */
export function Settings({pageStack: opened = []}: {pageStack?: PageStack}) {
  const [pageStack, setPageStack] = useState(opened);
  const biometricKind = useSelector((state) => state.user.TouchIdAvailable);
  const ssoLogin = useSelector((state) => Boolean(state.app.ssoLogin));

  const group = pageStack.at(-1);
  const goBack = group && (() => setPageStack(pageStack.slice(0, -1)));
  const open = (option: SettingsMenuOption) =>
    option.onPress ? option.onPress({pageStack}) : setPageStack([...pageStack, option]);

  return (
    <View style={ApplicationStyles.screen}>
      <HeaderBar showLogo backTarget={goBack} />
      <ConnectionBanner />
      <FadeIn style={styles.body}>
        {/* each page starts at its top */}
        <ScrollPage key={group?.name} style={styles.content}>
          <View style={ApplicationStyles.column}>
            {menuRows(pageStack, {platform: platformKind(), biometricKind, ssoLogin}).map((row) => (
              <SettingsRow key={row.option.name} {...row} onPress={() => open(row.option)} />
            ))}
            {!group && <SignOutButton />}
          </View>
        </ScrollPage>
      </FadeIn>
      <MainFooter isManageActive onPressManage={goBack} />
    </View>
  );
}

const styles = StyleSheet.create({
  body: {flex: 1},
  content: {paddingBottom: MAIN_FOOTER_HEIGHT + 20},
});
