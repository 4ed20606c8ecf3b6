/*
 * Advises what to monitor while the patient has a pulse, and offers the interventions and the
 * lost-pulse button. Entering the screen may set the mode of the code. As long as a weight is
 * awaited, the advice is shortened and the weight entry appears below it.
 */
import {dispatch, getState} from '@/core/runtime';
import {askForLostPulse} from '@/frame/askForLostPulse';
import {InterventionsButton, LostPulseButton} from '@/frame/CodeActionButton';
import {CodeScreen} from '@/frame/CodeScreen';
import {WeightEntry} from '@/frame/WeightEntry';
import {CodeBlueModes, Questions} from '@/scenariomodel/keys';
import {RespIcon} from '@/ui/icons/SvgIcons';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {setMode} from '../flow/operations';
import {CareAdvice} from './CareAdvice';
import {awaitsWeight} from './CodeTimers';

/** The screen for a patient who has a pulse but may lose it. */
export function RespArrestCB() {
  const isWeightMissing = useSelector(awaitsWeight);
  useOnEntry(() => {
    // An answer about rescue breathing leaves the mode as it is. The state is read at the moment
    // of entry, so a later answer does not run this again.
    if (!getState().scenario.answers[Questions.RESCUE_BREATHING])
      dispatch(setMode(CodeBlueModes.MODE_RESP_ARREST));
  });
  return (
    <CodeScreen
      page="RespArrestCB"
      actions={
        <>
          <InterventionsButton />
          <LostPulseButton onPress={confirmLostPulse} />
        </>
      }
    >
      <CareAdvice
        icon={RespIcon}
        isShort={isWeightMissing}
        title="Monitor for signs of instability"
        lines={['Mental Status', 'Vital Signs', 'Breathing']}
      />
      {isWeightMissing && <WeightEntry />}
    </CodeScreen>
  );
}

const confirmLostPulse = () => askForLostPulse(CodeBlueModes.MODE_RESP_ARREST);
