/*
 * Draws a speaker button that leads to the audio settings, with an icon that follows two flags of
 * the running scenario.
 */
import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useAudioAvailable} from '@/ui/useAudioAvailable';
import {useSelector} from '@/ui/useSelector';

/** Opens the sound settings, if the account has sounds. A code begins without any, and the icon says so. */
export function AudioButton() {
  // One sound is enough: with the metronome on and the voice off, the icon is still 'volume-high'.
  // Flags that were never set count as off.
  const isHeard = useSelector(({scenario: {custom}}) =>
    Boolean(custom.VOICE_AUDIO || custom.METRONOME_AUDIO),
  );
  // Returning comes after both hooks, since React needs the same hooks in every render.
  if (!useAudioAvailable()) return null;
  return (
    <Touchable
      aria-label="Audio Settings"
      testID="AudioButton"
      onPress={() => navigate('CBAudioControls')}
      style={styles.button}
    >
      <Icon name={isHeard ? 'volume-high' : 'volume-mute'} size={35} color={Colors.navigationBackground} />
    </Touchable>
  );
}

const size = Metrics.touchTarget;

const styles = createStyles({
  button: {width: size, height: size, alignItems: 'center', justifyContent: 'center'},
});
