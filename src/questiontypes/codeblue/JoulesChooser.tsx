/*
 * Offers the energies as radio rows and sends the user's presses to the owner of the shock cycle.
 * An adult gets a fixed list, while a child gets energies worked out from the weight, followed by
 * a custom amount and a row for neonates. The choice and the typed amount live in the cycle, so
 * the chooser keeps neither and simply draws what comes back. "Done" opens when canFinishJoules
 * accepts the cycle with the choice that is still on offer.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {AppConstants} from '@/scenariomodel/constants';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSideways} from '@/ui/useLowWindow';

import {testIdOf} from '../contract';
import {CheckBoxOption} from '../controls/CheckBoxOption';
import {CodeTitle} from '../controls/CodeTitle';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {ValueField} from '../controls/ValueField';
import {
  adultEnergies,
  canFinishJoules,
  palsEnergies,
  type JoulesChoice,
  type ShockCycle,
  type ShockPress,
} from '../operations';
import {doneHeight, isLow} from './places';

/**
 * What the chooser draws from, with a single callback for its results. The weight matters only
 * when isPALS is set.
 */
interface JoulesChooserProps {
  question: QuestionDefinition;
  cycle: ShockCycle;
  isPALS: boolean;
  weight: number;
  /**
   * Takes a chosen row, text typed into the amount field, or the final "Done". The press kind
   * tells them apart.
   */
  press(press: ShockPress): void;
}

/** Asks for the energy to which the defibrillator was charged. */
export function JoulesChooser({question, cycle, isPALS, weight, press}: JoulesChooserProps) {
  // Stays null for an adult. If no energies can be worked out for a child, the list is empty, but
  // the custom and neonate rows are still offered.
  const child = isPALS ? palsEnergies(question, weight) : null;
  const energies = isPALS ? (child?.choices ?? []) : adultEnergies();
  // A listed choice counts only while its row still shows the same energy. If row 1 was chosen at
  // 40 and a corrected weight turns that row into 60, the choice becomes null here, no row is
  // ticked, and "Done" is judged without it. Custom and neonate choices don't depend on the list
  // and pass unchanged.
  const choice = isOffered(cycle.choice, energies) ? cycle.choice : null;
  const isSideways = useSideways();
  const cell = isSideways && styles.cell;
  // Builds one radio row. The id serves as key and test ID: a position for listed energies, a word
  // for the others. A row is dimmed only when a different row is chosen, so with no choice all
  // rows look equally available.
  const row = (id: number | string, text: string, choose: JoulesChoice, large?: boolean) => (
    <View key={id} style={cell}>
      <CheckBoxOption
        role="radio"
        large={large}
        testID={testIdOf(question, id)}
        checkText={text}
        checkState={isSame(choice, choose)}
        dimmed={!!choice && !isSame(choice, choose)}
        checkFunction={() => press({press: 'choose', choice: choose})}
      />
    </View>
  );
  // Upright, "Done" stands below the energies. Sideways, it moves beside them and the rows form
  // two columns. Focusing the amount field also chooses the custom row, so typing needs no
  // separate tick.
  return (
    <View testID={testIdOf(question)} style={[styles.chooser, isSideways && styles.sideways]}>
      <View style={isSideways && styles.beside}>
        <CodeTitle text={isPALS ? 'Defibrillator Charged To' : 'Defibrillator Charged to'} />
        <View
          role="radiogroup"
          aria-label="Energy"
          style={[styles.rows, isPALS && styles.childRows, isSideways && styles.twoColumns]}
        >
          {energies.map(({value, label}, position) =>
            row(position, label, {kind: 'listed', value, position}, true),
          )}
          {isPALS && (
            <>
              {row('custom', 'Custom Amount', {kind: 'custom'})}
              <View style={[styles.custom, cell]}>
                <ValueField
                  label="Custom Amount in J"
                  testID={testIdOf(question, 'amount')}
                  placeholder="____"
                  unit="J"
                  inputMode="numeric"
                  maxLength={3}
                  returnKeyType="done"
                  value={cycle.customJoules}
                  onChangeText={(text) => press({press: 'type', text})}
                  onFocus={() => press({press: 'choose', choice: {kind: 'custom'}})}
                  style={styles.field}
                />
                <View style={styles.advice}>
                  <Text style={styles.highest}>No higher than 10J/kg or adult dose.</Text>
                  {child && <Text style={styles.recommended}>{child.recommendation}</Text>}
                </View>
              </View>
              {row('neonate', AppConstants.SHOCK_NOT_INDICATED_NEONATE_TEXT, {kind: 'neonate'})}
            </>
          )}
        </View>
      </View>
      <Button
        text="Done"
        testID={testIdOf(question, 'done')}
        disabled={!canFinishJoules({...cycle, choice})}
        onPress={() => press({press: 'done'})}
        style={[styles.done, isSideways && styles.doneBeside]}
      />
    </View>
  );
}

/** Compares the position too, because two rows may show the same energy. */
const isSame = (one: JoulesChoice | null, other: JoulesChoice) =>
  one?.kind === other.kind &&
  (one.kind !== 'listed' || (other.kind === 'listed' && one.position === other.position));

/** The energies of a child change when the weight is corrected. */
const isOffered = (choice: JoulesChoice | null, energies: readonly {value: number | string}[]) =>
  choice?.kind !== 'listed' || energies[choice.position]?.value === choice.value;

/**
 * Two cells of 48% leave room for the gap between them, and flexGrow then fills the rest of the
 * line. At 50% each, the gap would push the second cell onto a new line.
 */
const styles = createStyles({
  chooser: {width: '100%', maxWidth: QUESTION_WIDTH, alignSelf: 'center', gap: Space.s},
  // a phone held sideways has no room for "Done" below the energies
  sideways: {maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: Space.m},
  beside: {flex: 1},
  twoColumns: {flexDirection: 'row', flexWrap: 'wrap'},
  cell: {width: '48%', flexGrow: 1},
  rows: {gap: Space.s},
  childRows: {gap: isLow ? Space.xs : Space.s}, // keeps "Done" visible on a low phone
  custom: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  field: {width: 104},
  advice: {flex: 1},
  highest: {...Type.note, color: Colors.navyBlue},
  recommended: {...Type.body, fontWeight: '700', color: Colors.blueBase},
  done: {minHeight: doneHeight},
  doneBeside: {width: 112},
});
