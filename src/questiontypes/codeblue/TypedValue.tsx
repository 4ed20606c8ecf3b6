import {useRef} from 'react';
import {StyleSheet, View} from 'react-native';

import {Questions} from '@/scenariomodel/keys';
import {Text} from '@/ui/Text';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {useTypedEntry} from '../controls/useTypedEntry';
import {ValueField} from '../controls/ValueField';
import {valueTyped} from '../operations';

/** The field of a value with its unit, or the two of a blood pressure: "done" in the first leads to the second. */
export const TypedValue: QuestionView<'cbFreeText'> = ({question, answer, onButtonPress}) => {
  const {clearOnEntry: clears, text, unit} = question;
  const isPressure = question.id === Questions.BLOOD_PRESSURE;
  const names = isPressure ? ['first', 'second'] : ['first'];
  const secondField = useRef<TextInputHandle>(null);

  const {texts, fieldOf} = useTypedEntry({
    clears,
    fadingMs: 1000,
    start: clears ? {} : {first: answer?.answer?.split('/')[0] ?? ''},
    enter: (typed) => {
      const value = valueTyped(
        question,
        answer,
        names.map((name) => typed[name] ?? ''),
        new Date(),
      );
      if (!value) return null;
      onButtonPress(value);
      return isPressure ? typed : {first: value.answer ?? ''};
    },
  });

  return (
    <View style={styles.fields}>
      {names.map((name) => {
        const field = fieldOf(name);
        const goesOn = isPressure && name === 'first' && !texts.second;
        return [
          name === 'second' && (
            <Text key="slash" style={styles.slash}>
              /
            </Text>
          ),
          <ValueField
            key={name}
            {...field}
            style={styles.field}
            ref={name === 'second' ? secondField : undefined}
            label={isPressure ? `${text}, ${name}` : text}
            testID={testIdOf(question, name)}
            placeholder="0"
            unit={name === names.at(-1) ? unit : undefined}
            inputMode="decimal"
            returnKeyType="done"
            autoCorrect={false}
            onFocus={() => {
              field.onFocus();
              field.onChangeText('');
            }}
            submitBehavior={goesOn ? 'submit' : 'blurAndSubmit'}
            onSubmitEditing={() => goesOn && secondField.current?.focus()}
          />,
        ];
      })}
    </View>
  );
};

const styles = StyleSheet.create({
  fields: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  field: {flex: 1},
  slash: {...Type.heading, color: Colors.navyBlue},
});
