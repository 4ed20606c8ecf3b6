/*
 * Takes a weight in kilograms or pounds, reports it in kilograms and shows the bolus for it. The
 * stored answer is the weight in kilograms, while "shown" holds the entry in the unit on screen,
 * and useTypedEntry holds the text being typed. Keeping them apart lets a unit change redraw a
 * stored weight without changing it.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {ChoiceBar} from '../controls/ChoiceBar';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {useTypedEntry} from '../controls/useTypedEntry';
import {bolusVolume, shownWeight, typedWeight, type WeightUnit} from '../operations';

const UNITS: readonly WeightUnit[] = ['Kg', 'Lbs'];

/**
 * Typing 150 with Lbs gives "68". A text that is no weight gives '', which clears the answer.
 */
const kilogramsOf = ({weight = '', unit}: Record<string, string>) =>
  typedWeight(weight, unit as WeightUnit) ?? '';
/**
 * The way back: "68" in Lbs is shown as "150". The empty isNew marks the number as converted, not
 * freshly typed.
 */
const inUnit = (kilograms: string, unit = 'Kg') => ({
  weight: shownWeight(kilograms, unit as WeightUnit),
  unit,
  isNew: '',
});

/** The patient's weight in kilograms or pounds, and the bolus calculated from it. */
export const FreeTextNumberQuestion: QuestionView<'freeTextNumber'> = ({question, answer, onButtonPress}) => {
  const stored = answer?.answer || '';
  const [shown, setShown] = useState<Record<string, string>>({weight: stored, unit: 'Kg'});
  const enter = (typed: Record<string, string>) => {
    setShown({...typed, isNew: ''});
    onButtonPress(kilogramsOf(typed));
    return typed;
  };
  const {texts, change, fieldOf} = useTypedEntry({place: testIdOf(question), start: shown, enter});

  // The first weight may come from the medical record. A weight that was typed here stays as it was typed.
  const [before, setBefore] = useState(stored);
  // Setting state during a render is only possible here because setBefore makes this condition
  // false on the next pass.
  if (stored !== before) {
    setBefore(stored);
    // Only a weight that arrives where none was stored replaces the field. If 150 Lbs was entered
    // here, "68" comes back and equals the converted entry, so 150 stays.
    if (!before && stored !== kilogramsOf(shown)) setShown(inUnit(stored, shown.unit));
  }

  // Compared by identity: while texts is the very object in shown, nothing newer is being typed.
  const isStored = texts === shown;
  // A stored weight is used as it is, not converted back from the screen. 4.1 kg shows as 9 Lbs,
  // which would come back as 4.
  const kilograms = isStored ? stored : kilogramsOf(texts);
  /** A number that is being typed takes the unit. Any other weight is converted. */
  const switchTo = (unit: WeightUnit) => {
    // Typing 70 and then pressing Lbs means 70 pounds. The flag is cleared with it, so the next
    // change of unit converts the number.
    if (texts.isNew) change({...texts, unit, isNew: ''});
    else if (unit !== texts.unit) (isStored ? setShown : change)(inUnit(kilograms, unit));
  };
  const title = `Enter ${question.text?.split(' in Kg')[0]}`;
  const {fading: _never, ...field} = fieldOf('weight');
  return (
    <View style={styles.question}>
      <Text style={styles.text}>{title}</Text>
      <View style={styles.entry}>
        <TextField
          label={title}
          testID={testIdOf(question)}
          {...field}
          onChangeText={(weight) => change({weight, isNew: 'yes'})}
          placeholder="0"
          inputMode="decimal"
          returnKeyType="done"
          maxLength={3}
          style={styles.field}
          textStyle={styles.weight}
        />
        <ChoiceBar
          question={question}
          label="Unit"
          texts={UNITS}
          chosen={UNITS.indexOf(texts.unit as WeightUnit)}
          onChoose={(position) => switchTo(UNITS[position]!)}
          style={styles.units}
        />
      </View>
      <Text style={[styles.text, styles.bolus]}>
        {kilograms || 0} kg x 30 mls = <Text style={styles.volume}>{bolusVolume(kilograms)}</Text> mls NS or
        LR bolus
      </Text>
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s},
  text: {...Type.body, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  entry: {flexDirection: 'row', alignItems: 'stretch', gap: Space.m},
  field: {flex: 1},
  weight: {...Type.title, fontVariant: ['tabular-nums']},
  units: {width: 144},
  bolus: {minHeight: 2 * Type.body.lineHeight}, // a higher number may need a second line
  volume: {fontWeight: '700', color: Colors.blueBase},
});
