import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useAudioAvailable} from '@/ui/useAudioAvailable';

/** Opens the sound settings, if the account has sounds. */
export function AudioButton() {
  if (!useAudioAvailable()) return null;
  return (
    <Touchable
      aria-label="Audio Settings"
      testID="AudioButton"
      onPress={() => navigate('CBAudioControls')}
      style={styles.button}
    >
      <Icon name="volume-high" size={35} color={Colors.navigationBackground} />
    </Touchable>
  );
}

const size = Metrics.touchTarget;

const styles = createStyles({
  button: {width: size, height: size, alignItems: 'center', justifyContent: 'center'},
});
