import {StyleSheet, View} from 'react-native';

import {ScenarioKeys} from '@/scenariomodel/keys';
import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {JoinedButtons} from './JoinedButtons';

interface ChildWeightProps extends TextFieldProps {
  isEstimated: boolean;
  /** Without it the kind of weight is only shown. */
  onKind?: (isEstimated: boolean) => void;
}

/** A child's weight in kilograms, and the colour of the tape that the stored one stands for. */
export const ChildWeight = ({isEstimated, onKind, ...field}: ChildWeightProps) => (
  <>
    <View style={styles.row}>
      <TextField
        {...field}
        inputMode="decimal"
        style={styles.box}
        right={<Text style={styles.unit}>kg</Text>}
      />
      <View style={styles.kind}>
        <JoinedButtons
          label="Type of weight"
          options={KINDS}
          selected={isEstimated ? ESTIMATED : ACTUAL}
          onChange={(kind) => onKind?.(kind === ESTIMATED)}
          colour={Colors.navigationBackground}
          disabled={!onKind}
        />
      </View>
    </View>
    <Tape />
  </>
);

const ESTIMATED = 0;
const ACTUAL = 1;
const KINDS = [
  {value: ESTIMATED, text: 'Estimated'},
  {value: ACTUAL, text: 'Actual'},
];

function Tape() {
  const tape = useSelector((state) => state.scenario.custom[ScenarioKeys.PALS_TAPE_COLOR]);
  const range = useSelector((state) => state.scenario.custom[ScenarioKeys.PALS_WEIGHT_RANGE]);
  const [colour, name] = Array.isArray(tape) ? tape : [];
  if (!name) return null;
  return (
    <View style={styles.tape}>
      <View>
        <Text style={styles.label}>Weight Range</Text>
        <Text style={styles.text}>{range} kg</Text>
      </View>
      <View>
        <Text style={styles.label}>Color</Text>
        <Text style={styles.text}>{name}</Text>
      </View>
      <View style={[styles.swatch, {backgroundColor: colour}]} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  box: {width: 130},
  kind: {flex: 1},
  unit: {...Type.body, alignSelf: 'center', paddingRight: Space.m, color: Colors.navigationBackground},
  tape: {flexDirection: 'row', alignItems: 'center', gap: Space.xl, paddingTop: Space.s},
  label: {...Type.note, color: Colors.mediumGrey},
  text: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  swatch: {width: 48, height: 32, borderRadius: 4, borderWidth: 1, borderColor: Colors.dividersLight},
});
