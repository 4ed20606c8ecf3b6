/*
 * Lets the user switch voice prompts and the metronome on or off and set the metronome's tempo.
 * Each setting is held twice: in the state of this screen, which draws it, and in the scenario's
 * custom data, where the rest of the app reads it. A change is written to both at once, so there
 * is nothing to save on leaving. The button at the end returns to the AED screen or the main one,
 * depending on the answers in the store.
 */
import {useState, type ReactNode} from 'react';
import {View} from 'react-native';

import {dispatch, getState, navigate} from '@/core/runtime';
import {CodeScreen} from '@/frame/CodeScreen';
import {createStyles} from '@/platform/sizes';
import {isAedAnalysing} from '@/scenariomodel/code/device';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import type {ScenarioCustom} from '@/scenariomodel/types';
import {Button} from '@/ui/Button';
import {asGroupTitle, asTitle} from '@/ui/headings';
import {SwitchRow} from '@/ui/SwitchRow';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {MetronomeTempoControl} from './MetronomeTempoControl';

const {VOICE_AUDIO, METRONOME_AUDIO, MERTRONOME_TEMPO} = ScenarioKeys;

/**
 * Settings for the sounds of the running code. Nothing is heard here; the sounds begin again on the screen that the
 * team returns to.
 */
export function CBAudioControls() {
  // The defaults apply only while a flag is undefined, and they aren't written to the store. A
  // tempo that was never chosen shows as 100 here but stays undefined in the scenario until the
  // user changes it.
  const [voice = false, setVoice] = useFlag(VOICE_AUDIO);
  const [metronome = false, setMetronome] = useFlag(METRONOME_AUDIO);
  const [tempo = 100, setTempo] = useFlag(MERTRONOME_TEMPO);
  // The label and the target of the button both follow this one value, so they can't disagree.
  const isAed = useSelector((state) => isAedAnalysing(state.scenario.answers));
  return (
    <CodeScreen
      actions={
        <Button
          text={isAed ? 'Return to AED Screen' : 'Return to Main Screen'}
          onPress={() => navigate(isAed ? 'AedCB' : 'MainCompressionCB')}
          style={styles.back}
        />
      }
    >
      <Text {...asTitle} style={styles.title}>
        Audio Settings
      </Text>
      <Section title="Audio Prompts">
        <SwitchRow text="Play Voice Prompts" on={voice} onChange={setVoice} />
      </Section>
      <Section title="Metronome">
        <SwitchRow text="Play Metronome" on={metronome} onChange={setMetronome} />
        {metronome && (
          <View style={styles.row}>
            <Text style={styles.label}>Default BPM</Text>
            <MetronomeTempoControl tempo={tempo} onChange={setTempo} />
          </View>
        )}
      </Section>
    </CodeScreen>
  );
}

/** A setting as it was when the screen opened, or as the user has changed it since. */
function useFlag<Name extends keyof ScenarioCustom>(flag: Name) {
  // The store is read once, on the first render. If something else changes the flag while this
  // screen is open, the switch keeps its old value.
  const [value, setValue] = useState(() => getState().scenario.custom[flag]);
  // setValue redraws this screen, and the dispatch makes the choice known elsewhere. Without the
  // first, the switch would not move, as nothing here subscribes to the flag.
  const set = (chosen: ScenarioCustom[Name]) => {
    setValue(chosen);
    dispatch(updateCustom(flag, chosen));
  };
  // `as const` makes this a pair and not an array of mixed items, so that the value and its setter
  // keep their own types when they are taken apart.
  return [value, set] as const;
}

function Section({title, children}: {title: string; children: ReactNode}) {
  return (
    <View>
      <Text {...asGroupTitle} style={styles.band}>
        {title}
      </Text>
      <View style={styles.rows}>{children}</View>
    </View>
  );
}

const styles = createStyles({
  title: {...Type.title, fontSize: 28, lineHeight: 36, fontWeight: '700', color: Colors.navigationBackground},
  band: {
    ...Type.body,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    borderRadius: 4,
    fontWeight: '700',
    color: Colors.navigationBackground,
    backgroundColor: Colors.timerGrey,
  },
  rows: {gap: Space.s, padding: Space.m},
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  label: {...Type.body, flex: 1, color: Colors.navigationBackground},
  back: {minHeight: 60},
});
