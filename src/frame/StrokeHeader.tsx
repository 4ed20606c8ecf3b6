import {Image, View} from 'react-native';

import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';
import {HeaderBar} from '@/ui/HeaderBar';
import {Icon} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';
import {Colors} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface StrokeHeaderProps {
  backTarget?: NavigationTarget;
  homeTarget: NavigationTarget;
  /** False where nothing leads back; the place stays. */
  renderBack?: boolean;
  renderPhone?: boolean;
}

/** Over the events of a stroke or heart attack, and over a code that is watched or over. */
export const StrokeHeader = ({backTarget, homeTarget, renderBack = true, renderPhone}: StrokeHeaderProps) => (
  <HeaderBar backTarget={renderBack ? backTarget : undefined}>
    {renderPhone && (
      <View style={styles.slot}>
        <Icon name="md-call" size={24} color={Colors.white} />
      </View>
    )}
    <Touchable aria-label="Home" testID="HomeButton" onPress={() => navigate(homeTarget)} style={styles.slot}>
      <Image source={Images.homeBtn2x} style={styles.home} />
    </Touchable>
  </HeaderBar>
);

/** The same bar over sepsis. */
export const SepsisHeader = StrokeHeader;

const styles = createStyles({
  slot: {width: 45, height: 45, alignItems: 'center', justifyContent: 'center'},
  home: {width: 26, height: 26, resizeMode: 'contain'},
});
