/*
 * Asks the event's owner to settle a doubtful weight, and draws nothing for others or without a
 * doubt. With a recorded weight the owner picks between the two, which dispatches `chooseWeight`;
 * without one, the only way on is to enter a weight.
 */
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {ownsEvent} from '@/core/owner';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {chooseWeight, weightInDoubt} from '@/scenariomodel/emr/childWeight';
import {Button} from '@/ui/Button';
import {Settling} from '@/ui/Settling';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {editPatient} from './editPatient';

/** Under the bars of a child's code, while the weight on which the doses rest is in doubt. It covers nothing. */
export function WeightDoubt() {
  // Compared field by field, so a new object with the same weights draws nothing anew.
  const doubt = useSelector(
    (state) => (ownsEvent(state) ? weightInDoubt(state.scenario) : undefined),
    shallowEqual,
  );
  if (!doubt) return null;
  // With `dosed` 12 and `recorded` 14 the text names 14 kg and the buttons offer "Keep 12 kg" and
  // "Use 14 kg". Without `recorded` the text says that 12 kg was another patient's weight.
  const {dosed, recorded} = doubt;
  // `after` joins both weights, as in "12 14", so it changes whenever either of them does.
  return (
    <Settling after={`${dosed} ${recorded}`} style={styles.bar}>
      <Text aria-live="polite" style={styles.text}>
        {recorded ? `Weight in record: ${recorded} kg` : `${dosed} kg was another patient's weight`}
      </Text>
      {recorded ? (
        <View style={styles.choice}>
          <Button kind="quiet" text={`Keep ${dosed} kg`} onPress={keep} style={styles.button} />
          <Button kind="quiet" text={`Use ${recorded} kg`} onPress={take} style={styles.button} />
        </View>
      ) : (
        <Button kind="quiet" text="Enter Weight" onPress={() => editPatient()} style={styles.button} />
      )}
    </Settling>
  );
}

/**
 * False keeps the weight already used for dosing, true takes the one from the record.
 */
const keep = () => dispatch(chooseWeight(false));
const take = () => dispatch(chooseWeight(true));

const styles = createStyles({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.s,
    paddingVertical: Space.xs,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  text: {...Type.note, flex: 1, fontWeight: '700', color: Colors.redBackground},
  choice: {flexDirection: 'row', gap: Space.s},
  button: {minHeight: Metrics.touchTarget, paddingHorizontal: Space.s, paddingVertical: 0},
});
