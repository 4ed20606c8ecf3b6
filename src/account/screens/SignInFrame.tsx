import type {ReactNode, Ref} from 'react';
import {Image, StyleSheet, View, type ScrollView} from 'react-native';

import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {FadeIn} from '@/ui/FadeIn';
import {Images} from '@/ui/images';
import {ScrollPage} from '@/ui/ScrollPage';
import {Colors, Metrics} from '@/ui/theme';

interface SignInFrameProps {
  children: ReactNode;
  /** The bar with the way back, where there is one. */
  header?: ReactNode;
  /** Stays at the lower edge. */
  footer?: ReactNode;
  withoutLogo?: boolean;
  scrollRef?: Ref<ScrollView>;
}

/** The page of every sign-in screen. */
export function SignInFrame({children, header, footer, withoutLogo, scrollRef}: SignInFrameProps) {
  return (
    <View style={styles.page}>
      {header}
      <ConnectionBanner hideTokenEpired />
      <ScrollPage ref={scrollRef}>
        <View style={styles.column}>
          {!withoutLogo && (
            <FadeIn>
              <Image
                source={Images.morvanehorizontalalphalogo}
                aria-label="Morvane Health"
                style={styles.logo}
              />
            </FadeIn>
          )}
          {children}
        </View>
      </ScrollPage>
      {footer}
    </View>
  );
}

const isNarrow = Metrics.windowWidth < 350;
const isLow = Metrics.windowHeight < 641;

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: Colors.background},
  column: {
    width: '100%',
    maxWidth: Metrics.columnWidth,
    alignSelf: 'center',
    gap: isLow ? 6 : 12,
    paddingHorizontal: isNarrow ? 10 : 20,
    paddingBottom: 20,
  },
  logo: {
    width: isNarrow ? 252 : 300,
    height: isNarrow ? 90 : 107,
    marginTop: isLow ? 0 : 20,
    alignSelf: 'center',
    resizeMode: 'contain',
  },
});
