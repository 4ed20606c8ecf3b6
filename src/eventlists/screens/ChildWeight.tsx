import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {determinePatientTapeColor, enteredPALSWeight} from '@/protocols';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {JoinedButtons} from './JoinedButtons';

interface ChildWeightProps extends TextFieldProps {
  /** What stands in the field, unless it is the stored weight. */
  typed: string | undefined;
  isEstimated: boolean;
  /** Without it the kind of weight is only shown. */
  onKind?: (isEstimated: boolean) => void;
}

/** A child's weight in kilograms, and the colour of the tape that it stands for. */
export const ChildWeight = ({typed, isEstimated, onKind, ...field}: ChildWeightProps) => (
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
    <Tape typed={typed} />
  </>
);

const ESTIMATED = 0;
const ACTUAL = 1;
const KINDS = [
  {value: ESTIMATED, text: 'Estimated'},
  {value: ACTUAL, text: 'Actual'},
];

/** An old colour beside a new weight would mislead: it follows what is typed. */
function Tape({typed}: Pick<ChildWeightProps, 'typed'>) {
  const stored = useSelector((state) => state.scenario.custom[ScenarioKeys.PALS_TAPE_COLOR]);
  const storedRange = useSelector((state) => state.scenario.custom[ScenarioKeys.PALS_WEIGHT_RANGE]);
  const band = typed === undefined ? undefined : determinePatientTapeColor(enteredPALSWeight(typed));
  const [colour, name] = band ? [band.band_color, band.color_name] : Array.isArray(stored) ? stored : [];
  const range = band ? band.weight_range : storedRange;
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

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  box: {width: 130},
  kind: {flex: 1},
  unit: {...Type.body, alignSelf: 'center', paddingRight: Space.m, color: Colors.navigationBackground},
  tape: {flexDirection: 'row', alignItems: 'center', gap: Space.xl, paddingTop: Space.s},
  label: {...Type.note, color: Colors.mediumGrey},
  text: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  swatch: {width: 48, height: 32, borderRadius: 4, borderWidth: 1, borderColor: Colors.dividersLight},
});
