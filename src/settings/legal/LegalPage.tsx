import {StyleSheet, View} from 'react-native';

import type {NavigationTarget} from '@/shell/routes';
import {FadeIn} from '@/ui/FadeIn';
import {HeaderBar} from '@/ui/HeaderBar';
import {MAIN_FOOTER_HEIGHT, MainFooter} from '@/ui/MainFooter';
import {ScrollPage} from '@/ui/ScrollPage';
import {ApplicationStyles} from '@/ui/theme';

import {LegalText} from './LegalText';
import type {LegalBlock} from './terms';

interface LegalPageProps {
  title: string;
  blocks: readonly LegalBlock[];
  backTarget: NavigationTarget;
  /** Nothing on the page leads into the app. */
  signedOut?: boolean;
}

/** A legal text to read. */
export function LegalPage({title, blocks, backTarget, signedOut = false}: LegalPageProps) {
  return (
    <View style={ApplicationStyles.screen}>
      <HeaderBar showLogo backTarget={backTarget} hideNotificationIcon={signedOut} />
      <ScrollPage style={!signedOut && styles.aboveFooter}>
        <FadeIn style={[ApplicationStyles.column, styles.column]}>
          <LegalText title={title} blocks={blocks} />
        </FadeIn>
      </ScrollPage>
      {!signedOut && <MainFooter isManageActive />}
    </View>
  );
}

const styles = StyleSheet.create({
  column: {paddingBottom: 20},
  aboveFooter: {paddingBottom: MAIN_FOOTER_HEIGHT},
});
