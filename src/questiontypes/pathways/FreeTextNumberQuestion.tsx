import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {ChoiceBar} from '../controls/ChoiceBar';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {bolusVolume, shownWeight, typedWeight, type WeightUnit} from '../operations';

const UNITS: readonly WeightUnit[] = ['Kg', 'Lbs'];

/** The weight of the patient in kilograms or pounds, and the bolus that follows from it. */
export const FreeTextNumberQuestion: QuestionView<'freeTextNumber'> = ({question, answer, onButtonPress}) => {
  const stored = answer?.answer || '';
  const [unit, setUnit] = useState<WeightUnit>('Kg');
  const [text, setText] = useState(stored);

  // the first weight may come from the medical record; one that was typed here stays as it was typed
  const [before, setBefore] = useState(stored);
  if (stored !== before) {
    setBefore(stored);
    if (!before && stored !== typedWeight(text, unit)) setText(shownWeight(stored, unit));
  }

  const change = (typed: string) => {
    setText(typed);
    onButtonPress(typedWeight(typed, unit) ?? '');
  };
  const switchTo = (chosen: WeightUnit) => {
    if (chosen === unit) return;
    setUnit(chosen);
    setText(shownWeight(stored, chosen));
  };
  const title = `Enter ${question.text?.split(' in Kg')[0]}`;
  return (
    <View style={styles.question}>
      <Text style={styles.text}>{title}</Text>
      <View style={styles.entry}>
        <TextField
          label={title}
          testID={testIdOf(question)}
          value={text}
          onChangeText={change}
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
          chosen={UNITS.indexOf(unit)}
          onChoose={(position) => switchTo(UNITS[position]!)}
          style={styles.units}
        />
      </View>
      <Text style={[styles.text, styles.bolus]}>
        {stored || 0} kg x 30 mls = <Text style={styles.volume}>{bolusVolume(stored)}</Text> mls NS or LR
        bolus
      </Text>
    </View>
  );
};

const styles = StyleSheet.create({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s},
  text: {...Type.body, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  entry: {flexDirection: 'row', alignItems: 'stretch', gap: Space.m},
  field: {flex: 1},
  weight: {...Type.title, fontVariant: ['tabular-nums']},
  units: {width: 144},
  bolus: {minHeight: 2 * Type.body.lineHeight}, // a higher number may need the second line
  volume: {fontWeight: '700', color: Colors.blueBase},
});
