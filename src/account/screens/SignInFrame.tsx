import type {ReactNode, Ref} from 'react';
import {Image, View, type ScrollView} from 'react-native';

import {createStyles, enlarged, useWindow} from '@/platform/sizes';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {FadeIn} from '@/ui/FadeIn';
import {Images} from '@/ui/images';
import {Page} from '@/ui/Page';
import {useLowWindow} from '@/ui/useLowWindow';

import {PIN_PAD_HEIGHT} from './PinPad';

interface SignInFrameProps {
  children: ReactNode;
  /** Where no title is in sight. */
  name?: string;
  /** The bar with the way back, where there is one. */
  header?: ReactNode;
  /** Whose sign-in it is and what went wrong. When it grows, the logo gives way and never the fields. */
  status?: ReactNode;
  /** Stays at the lower edge. */
  footer?: ReactNode;
  /** Small ways out, below the footer. Held sideways they follow the content, which needs the height more. */
  links?: ReactNode;
  /** The keys for a PIN. */
  pad?: ReactNode;
  withoutLogo?: boolean;
  /** Somebody is: an old session is told, and renewed from here. */
  signedIn?: boolean;
  scrollRef?: Ref<ScrollView>;
}

/** The page of every sign-in screen. */
export function SignInFrame({
  children,
  status,
  footer,
  links,
  withoutLogo,
  signedIn,
  ...page
}: SignInFrameProps) {
  const {height} = useWindow();
  const isLow = useLowWindow();
  const hasLogo = !isLow && !withoutLogo;
  const room = Math.min(224, (height - (page.pad ? PIN_PAD_HEIGHT : 0)) * 0.3);
  return (
    <Page
      {...page}
      plain
      strip={<ConnectionBanner hideTokenEpired={!signedIn} />}
      footer={
        <>
          {footer}
          {!isLow && links}
        </>
      }
    >
      <View style={[styles.top, hasLogo && {minHeight: enlarged(room)}]}>
        {hasLogo && (
          <FadeIn style={styles.logo}>
            <Image
              source={Images.morvanehorizontalalphalogo}
              aria-label="Morvane Health"
              style={styles.picture}
            />
          </FadeIn>
        )}
        {status}
      </View>
      {children}
      {isLow && links}
    </Page>
  );
}

const styles = createStyles({
  top: {zIndex: 1}, // the list of saved accounts opens over the fields
  logo: {flex: 1, minHeight: 28, justifyContent: 'center'},
  picture: {width: '100%', height: '100%', maxHeight: 107, resizeMode: 'contain'},
});
