/*
 * Shows the care that follows the return of a pulse. Entering dispatches the start of that care;
 * until the scenario records it as initiated, a large round button takes the place of the advice
 * and the interventions stay disabled. A second flag in the scenario decides whether the
 * lost-pulse button is offered.
 */
import {Image} from 'react-native';

import {dispatch} from '@/core/runtime';
import {askForLostPulse} from '@/frame/askForLostPulse';
import {InterventionsButton, LostPulseButton} from '@/frame/CodeActionButton';
import {CodeScreen} from '@/frame/CodeScreen';
import {createStyles} from '@/platform/sizes';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {RoscIcon} from '@/ui/icons/SvgIcons';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {initiateCare} from '../presses/operations';
import {CareAdvice} from './CareAdvice';

/** The screen after ROSC. For 20 minutes one press resumes the code. */
export function RoscCB() {
  const isInitiated = useSelector(({scenario}) => Boolean(scenario.custom.ROSC_INITIATED));
  // The screen counts no time itself. The timers set this flag when the countdown starts and clear
  // it once no seconds are left, which removes the button.
  const canReactivate = useSelector(({scenario}) => Boolean(scenario.custom.ROSC_SHOW_LOST_PULSE));
  // The same operation runs here and from the button, so a press repeats the attempt made on
  // entry.
  useOnEntry(initiate);
  return (
    <CodeScreen
      page="RoscCB"
      actions={
        <>
          <InterventionsButton disabled={!isInitiated} />
          {canReactivate && <LostPulseButton onPress={confirmLostPulse} />}
        </>
      }
    >
      {isInitiated ? (
        <CareAdvice
          icon={RoscIcon}
          title="Post-Resuscitation Care"
          lines={['Consider TTM protocol', 'Optimize blood pressure', 'Get EKG/Chest Xray']}
        />
      ) : (
        <InitiateButton />
      )}
    </CodeScreen>
  );
}

const initiate = () => void dispatch(initiateCare());

const confirmLostPulse = () => askForLostPulse(CodeBlueModes.MODE_ROSC);

/**
 * Serves as the visible text and as the accessible label, so the two stay the same.
 */
const TEXT = 'Initiate Post-Resuscitation Care';

const InitiateButton = () => (
  <Touchable aria-label={TEXT} onPress={initiate} style={styles.initiate}>
    <Image source={Images.roscIcon} resizeMode="contain" style={styles.picture} />
    <Text style={styles.text}>{TEXT}</Text>
  </Touchable>
);

/**
 * The radius is half of the width and height, which makes the button a circle.
 */
const styles = createStyles({
  initiate: {
    width: 200,
    height: 200,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.s,
    padding: Space.l,
    borderRadius: 100,
    backgroundColor: '#1790E9',
  },
  picture: {width: 60, height: 50},
  text: {...Type.body, fontWeight: '700', textAlign: 'center', color: Colors.white},
});
