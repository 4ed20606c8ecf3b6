/*
 * Fades in the logo on a coloured ground, for the time in which there is no scene to show.
 */
import {Image, View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {FadeIn} from '@/ui/FadeIn';
import {Images} from '@/ui/images';
import {Colors} from '@/ui/theme';

export function Splash() {
  return (
    <View style={styles.splash} testID="splash">
      <FadeIn delay={0} duration={2000}>
        <Image source={Images.lightbluewhitelogo} style={styles.logo} accessibilityLabel="Morvane Health" />
      </FadeIn>
    </View>
  );
}

/**
 * With 'stretch' the picture fills the 200 by 280 box exactly, so changing one side alone distorts
 * the logo.
 */
const styles = createStyles({
  splash: {flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.spashBlue},
  logo: {width: 200, height: 280, resizeMode: 'stretch'},
});
