/*
 * A value is typed into one field, or into two with a slash between them for a blood pressure. The
 * texts live in useTypedEntry under the names first and second; on entry they go to valueTyped in
 * that order, and what it returns is reported. With clearOnEntry the fields start empty, otherwise
 * the first starts from the stored answer. The focus matters as well: it decides when old text is
 * cleared and when the warning about an unrecorded value may show.
 */
import {useRef, useState} from 'react';
import {View} from 'react-native';

import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Questions} from '@/scenariomodel/keys';
import {makeRoomAt, unfinishedAt} from '@/scenariomodel/unfinished';
import {Text} from '@/ui/Text';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {useTypedEntry} from '../controls/useTypedEntry';
import {ValueField} from '../controls/ValueField';
import {valueFault, valueTyped} from '../operations';

/**
 * These words go into the labels of the two fields, which would otherwise read the same. A single
 * value has its unit in the label instead.
 */
const PRESSURES = {first: 'systolic', second: 'diastolic'};

/**
 * A field for a value with its unit. A blood pressure has two fields, and the keyboard's "done" leads from the first to
 * the second.
 */
export const TypedValue: QuestionView<'cbFreeText'> = ({question, answer, onButtonPress}) => {
  const {clearOnEntry: clears, text, unit} = question;
  const isPressure = question.id === Questions.BLOOD_PRESSURE;
  // The order counts: it is the order in which the texts are joined and entered, and the last name
  // gets the unit and finishes the entry.
  const names = isPressure ? (['first', 'second'] as const) : (['first'] as const);
  const secondField = useRef<TextInputHandle>(null);
  // While the first field has the focus, the second doesn't warn that the value isn't recorded.
  const [isInFirst, setInFirst] = useState(false);

  const textsOf = (typed: Record<string, string>) => names.map((name) => typed[name] ?? '');
  const place = testIdOf(question);
  const {texts, change, fieldOf} = useTypedEntry({
    place,
    // Empty parts are dropped before joining: 120 and 80 give "120/80", while 120 alone gives
    // "120" without a slash. The trim removes the space that a missing unit would leave.
    textOf: (typed) => `${text}: ${textsOf(typed).filter(Boolean).join('/')} ${unit ?? ''}`.trim(),
    clears,
    fadingMs: 1000,
    start: clears ? {} : {first: answer?.answer?.split('/')[0] ?? ''},
    // Null says that nothing was entered, and nothing is reported then. After an entry, a pressure
    // gives back its texts as typed, but a single value gives back the form that valueTyped made
    // of it.
    enter: (typed, time) => {
      const value = valueTyped(question, answer, textsOf(typed), time);
      if (!value) return null;
      onButtonPress(value);
      return isPressure ? typed : {first: value.answer ?? ''};
    },
  });

  return (
    <View style={styles.fields}>
      {names.map((name) => {
        const field = fieldOf(name);
        // True just for the first of two fields; a single field is also the last one. There
        // "submit" keeps the keyboard open while the focus moves on.
        const goesOn = name !== names.at(-1);
        // what is recorded leaves its field: an alert or another screen has interrupted whoever typed this
        const waits = clears && !goesOn && !isInFirst && textsOf(texts).join('').trim() !== '';
        // a new first value clears the second field, which belongs to the last pressure
        const type = (typed: string) => change(goesOn ? {first: typed, second: ''} : {[name]: typed});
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
            label={[text, isPressure ? PRESSURES[name] : unit].filter(Boolean).join(', ')}
            testID={testIdOf(question, name)}
            placeholder="0"
            unit={name === names.at(-1) ? unit : undefined}
            inputMode="decimal"
            fault={valueFault(question, field.value) || (waits ? 'Not recorded yet' : '')}
            returnKeyType="done"
            autoCorrect={false}
            onChangeText={type}
            onFocus={() => {
              // This handler replaces the one spread from field above, so that one has to be
              // called here, as in onBlur.
              field.onFocus();
              setInFirst(goesOn);
              if (goesOn) dispatch(makeRoomAt(place));
              const waiting = unfinishedAt(place);
              // Focusing starts a new value unless one is still being typed. In the first field of
              // a pressure this empties the second as well.
              if (!waiting || waiting.isLeft) type('');
            }}
            onBlur={(event) => {
              field.onBlur(event);
              setInFirst(false);
            }}
            submitBehavior={goesOn ? 'submit' : 'blurAndSubmit'}
            onSubmitEditing={goesOn ? () => secondField.current?.focus() : field.onSubmitEditing}
          />,
        ];
      })}
    </View>
  );
};

const styles = createStyles({
  fields: {flexDirection: 'row', gap: Space.s},
  field: {flex: 1},
  // in the middle of the fields, also while a line stands below one of them
  slash: {...Type.heading, lineHeight: 54, color: Colors.navyBlue},
});
