/*
 * Draws one decimal field for each item and lets useTypedEntry hold the texts until they form an
 * entry. The texts are then turned into answers and passed to onButtonPress, while textOf words
 * the entry as a single line.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Card, Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {useTypedEntry} from '../controls/useTypedEntry';
import {ValueField} from '../controls/ValueField';
import {listOf, submitMultiFreeTextAnswers} from '../operations';

/**
 * Several values that make one entry, such as the settings of a pacemaker. The entry is stored when the last field is
 * left.
 */
export const MultiFreeTextQuestion: QuestionView<'multiFreeText'> = ({question, answer, onButtonPress}) => {
  const items = listOf<{id: string; unit?: string; placeholder?: string}>(question.items);
  const {fieldOf} = useTypedEntry({
    place: testIdOf(question),
    textOf: (texts) => {
      // Empty fields are left out. With 70 in a field of unit "bpm" and 60 in one of unit "mA",
      // the line ends in "70 bpm 60 mA".
      const typed = items.filter(({id}) => texts[id]).map(({id, unit = ''}) => `${texts[id]} ${unit}`);
      return `${question.text}: ${typed.join(' ')}`;
    },
    clears: question.clearOnEntry,
    fadingMs: 1500,
    enter: (texts, time) => {
      // No result means there is nothing to store, so the button press is skipped and null is
      // returned. Otherwise the values of the last entry go back to the hook.
      const entries = submitMultiFreeTextAnswers(question, answer, texts, time);
      if (entries) onButtonPress(entries);
      return entries?.at(-1)?.selectedValues ?? null;
    },
  });
  return (
    <View testID={testIdOf(question)} style={styles.card}>
      <Text style={styles.title}>{question.text}</Text>
      {items.map(({id, unit, placeholder}) => (
        <ValueField
          key={id}
          {...fieldOf(id)}
          label={`${question.text}, ${unit ?? id}`}
          testID={testIdOf(question, id)}
          placeholder={placeholder}
          unit={unit}
          inputMode="decimal"
        />
      ))}
    </View>
  );
};

const styles = createStyles({
  card: {...Card, width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s, padding: Space.m},
  title: {...Type.body, fontWeight: '600', color: Colors.navyBlue},
});
