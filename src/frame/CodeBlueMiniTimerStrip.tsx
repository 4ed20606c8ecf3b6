/*
 * Lays out one small cell per timer of the code, each with a name, a count and a running time.
 * Which timers appear is decided once, from a snapshot of the store at mount, while the counts and
 * times inside the cells stay live. The ticking part is a component of its own, so a new second
 * doesn't redraw the names and counts around it.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {present} from '@/core/present';
import {getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {miniTimerCount, miniTimerState, miniTimerText} from '@/scenariomodel/code/miniTimer';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {ClockText} from '@/ui/clocks';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useClock} from '@/ui/useClock';
import {useSelector} from '@/ui/useSelector';

/** Keeps the cycle and the drugs in view where the code's own timers aren't. */
export function CodeBlueMiniTimerStrip() {
  // The function itself is handed to useState, so it runs on the first render only. If
  // SHOW_AMIODARONE is set while the strip is mounted, the new cell appears only after the strip
  // is mounted again.
  const [timers] = useState(timersOfCode);
  return (
    <View style={styles.strip} testID="CodeBlueMiniTimerStrip">
      {timers.map((question) => (
        <MiniMedTimer key={question.id} question={question} />
      ))}
    </View>
  );
}

/** The cells keep their places until the screen is left, so that nobody has to look for one. */
function timersOfCode(): QuestionDefinition[] {
  // The timers are taken from the second step, index 1; if that step is absent the strip is empty.
  // Without SHOW_AMIODARONE, a compressionTimer and a medTimer named epinephrine pass, while a
  // medTimer named amiodarone is dropped.
  const {steps, custom} = getState().scenario;
  return (steps[1]?.questions ?? []).filter(
    ({type, name}) =>
      type === 'compressionTimer' ||
      (type === 'medTimer' && (name !== 'amiodarone' || custom.SHOW_AMIODARONE)),
  );
}

export function MiniMedTimer({question}: {question: QuestionDefinition}) {
  const {id, name, miniText, unit} = question;
  const count = useSelector((state) => miniTimerCount(state.scenario, id));
  return (
    <View
      style={[styles.cell, {backgroundColor: grounds[name] ?? OTHER_GROUND}]}
      testID={`MiniMedTimer-${id}`}
    >
      <View style={styles.names}>
        <Text style={styles.name}>{miniText}</Text>
        <Text style={styles.count}>{`${unit} ${count}`}</Text>
      </View>
      <TimeLeft question={question} />
    </View>
  );
}

/** All that a second draws anew. */
function TimeLeft({question}: {question: QuestionDefinition}) {
  const code = useSelector(({scenario}) => scenario);
  // The state is worked out again on the clock's beat and picks the entry of the looks table
  // below, so each state that miniTimerState can return needs a key there.
  const state = useClock(() => miniTimerState(question, code, present()));
  return (
    <ClockText read={() => miniTimerText(question, code, present())} style={[styles.time, looks[state]]} />
  );
}

const OTHER_GROUND = '#E6FAF0';
/**
 * Keyed by the question's name, not its type; a name that isn't listed gets OTHER_GROUND.
 */
const grounds: Record<string, string> = {CompressionTimer: '#F5E9DF', epinephrine: '#F3E9F9'};

const styles = createStyles({
  strip: {height: 63, flexDirection: 'row', backgroundColor: Colors.white},
  cell: {
    flex: 1,
    minHeight: 60,
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: Space.xs,
    borderWidth: 2,
    borderColor: Colors.white,
  },
  names: {flexDirection: 'row', justifyContent: 'space-between'},
  name: {...Type.label, fontWeight: '700', color: Colors.navigationBackground},
  count: {...Type.label, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  time: {
    ...Type.display,
    fontSize: 18,
    lineHeight: 26,
    textAlign: 'center',
    borderRadius: 4,
    overflow: 'hidden',
    color: Colors.navigationBackground,
  },
});

const looks = createStyles({
  resting: {},
  running: {},
  ending: {color: Colors.yellowHighlight, backgroundColor: Colors.navigationBackground},
  due: {color: Colors.white, backgroundColor: Colors.redBackground},
});
