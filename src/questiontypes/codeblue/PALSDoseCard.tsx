/*
 * Shows a child's drug with its concentration, a progress bar, the dose and either a start button
 * or the time left. Pressing the button calls give, which MedTimerQuestion supplies, and the card
 * changes to the countdown once the state becomes running. For epinephrine there is also a switch
 * between two routes. The card stores neither the route nor the dose: a press asks onRoute for the
 * other route, and what is shown follows from the new props.
 */
import type {ComponentProps} from 'react';
import {View} from 'react-native';

import {present} from '@/core/present';
import {createStyles, enlarged} from '@/platform/sizes';
import {wholeDose} from '@/protocols';
import {remainingTimeText, timerShareLeft} from '@/scenariomodel/code/clocks';
import {Questions} from '@/scenariomodel/keys';
import {ClockText} from '@/ui/clocks';
import {Flashing} from '@/ui/Flashing';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf} from '../contract';
import {ProgressBar} from '../controls/ProgressBar';
import {drugLook} from './drugLook';
import type {MedTimerQuestion} from './MedTimerQuestion';
import {childDoseHeight, isDoseLow} from './places';

/**
 * Built from the props of MedTimerQuestion, which in turn draws this card. Only the type is
 * imported, so the two modules don't need each other in a circle at run time.
 */
type Props = ComponentProps<typeof MedTimerQuestion> & {give: () => void};

/** A child's dose, calculated from the weight, with its route. */
export function PALSDoseCard({question, answer, state, dose, isIvIo = false, onRoute, give}: Props) {
  // The card has a white ground, so it takes only the text colour of the drug and uses it for the
  // words, the border, the bar and the start button.
  const {text: color} = drugLook(question, true);
  // Decides between clock and button, so a dose can't be started here while the time runs. Any
  // other state that reaches the card shows the button. The clock drops the letters m and s from
  // the remaining time, leaving the digits and what separates them.
  const isRunning = state === 'running';
  // The bar is full while no time runs. Once running, it starts near empty and fills up: with a
  // quarter of the interval left, it stands at 0.75. It is a function so that the time is taken at
  // each reading, not once per render.
  const progress = () => (isRunning ? 1 - timerShareLeft(question, answer, present()) : 1);
  // May be empty when no dose could be calculated. The card then says so in place of the amount,
  // and trim removes the space that would end the button's label. The button itself stays, so the
  // drug can still be recorded.
  const amount = wholeDose(dose?.calcResult ?? '');
  return (
    <View
      testID={testIdOf(question)}
      style={[styles.card, {minHeight: enlarged(childDoseHeight(question.id)), borderColor: color}]}
    >
      <View style={styles.row}>
        <View style={styles.drug}>
          <View style={styles.names}>
            <Text style={[styles.name, {color}]}>{question.medication}</Text>
            {!!dose?.concentration && (
              <Text style={[styles.concentration, {color}]}>{`(${dose.concentration})`}</Text>
            )}
          </View>
          <ProgressBar rounded progress={progress} color={color} style={styles.bar} />
        </View>
        {question.id === Questions.EPINEPHRINE && (
          <Touchable
            role="switch"
            aria-label="Route: IV/IO"
            aria-checked={isIvIo}
            testID={testIdOf(question, 'route')}
            reach="none"
            onPress={() => onRoute?.(!isIvIo)}
            style={styles.routes}
          >
            <Text style={[styles.route, {color}, !isIvIo && styles.chosen]}>ETT</Text>
            <Text style={[styles.route, {color}, isIvIo && styles.chosen]}>IV/IO</Text>
          </Touchable>
        )}
      </View>
      {/* side by side, so that on a small phone the button and its dose are seen together */}
      <View style={styles.row}>
        <Text testID={testIdOf(question, 'dose')} style={[styles.dose, {color}]}>
          {amount || 'No calculated dose'}
        </Text>
        {isRunning ? (
          <ClockText
            read={() =>
              remainingTimeText(answer?.startTime, question.interval, present()).replace(/[ms]/g, '')
            }
            testID={testIdOf(question, 'time')}
            style={[styles.time, {color}]}
          />
        ) : (
          <Touchable
            aria-label={`Start ${question.medication} ${amount}`.trim()}
            testID={testIdOf(question, 'start')}
            reach="none"
            onPress={give}
            style={[styles.start, {backgroundColor: color}]}
          >
            <Flashing style={styles.flash}>
              <Text style={styles.startText}>Start</Text>
            </Flashing>
          </Touchable>
        )}
      </View>
    </View>
  );
}

/**
 * Both routes carry a border that is transparent until chosen, so switching doesn't shift the
 * words. On screens where isDoseLow holds, gap and padding shrink to keep the card small.
 */
const styles = createStyles({
  card: {
    width: '100%',
    justifyContent: 'space-between',
    gap: isDoseLow ? 0 : Space.xs,
    padding: isDoseLow ? 2 : Space.xs,
    paddingLeft: Space.m,
    borderWidth: 2,
    borderRadius: 8,
    backgroundColor: Colors.white,
  },
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space.s},
  drug: {flex: 1, gap: 2},
  bar: {minHeight: 6},
  // the concentration is never cut off: it moves below the name
  names: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: Space.xs},
  name: {...Type.heading, lineHeight: 24, fontWeight: '700'},
  concentration: {...Type.note, lineHeight: 16},
  time: {...Type.display, fontSize: 28, lineHeight: 48, paddingRight: Space.s},
  start: {borderRadius: 4},
  flash: {minWidth: 80, height: Metrics.touchTarget, alignItems: 'center', justifyContent: 'center'},
  startText: {...Type.heading, fontWeight: '700', color: Colors.white},
  dose: {...Type.heading, flexShrink: 1, fontWeight: '700'},
  routes: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center'},
  route: {
    ...Type.body,
    minWidth: 44,
    paddingHorizontal: 6,
    paddingVertical: Space.xs,
    textAlign: 'center',
    borderWidth: 1,
    borderRadius: 4,
    borderColor: Colors.transparent,
  },
  chosen: {
    fontWeight: '700',
    borderColor: Colors.mediumGrey,
    backgroundColor: Colors.selectedInterventionButton,
  },
});
