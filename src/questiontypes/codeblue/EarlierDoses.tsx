/**
 * Doses from before the app was in use, typed in. The editor stores them later, so the field itself remembers the text.
 */
import {useRef, useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';
import {Space} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {pressed} from '../controls/pressed';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {ValueField} from '../controls/ValueField';
import {earlierValue, typedDose, typedNumber} from '../operations';

/**
 * Reports the energy with each change of the text, so there is no separate step to confirm it.
 */
export const PreCodePALSShockQuestion: QuestionView<'preCodePALSShock'> = ({edited, ...props}) => {
  // A stored number becomes text for the field, and a missing one an empty text. A stored 0 stays
  // visible as 0.
  const [joules, setJoules] = useState(String(edited?.value ?? ''));
  const report = pressed(earlierValue<string>, props);
  return (
    <ValueField
      label="Joules"
      testID={testIdOf(props.question, 'joules')}
      placeholder="Enter Joules..."
      unit="Joules"
      autoFocus
      style={styles.field}
      value={joules}
      onChangeText={(text) => {
        // The field keeps exactly what was typed, while the report gets the text as typedNumber
        // returns it. Showing the shaped text instead could change the input under the typist's
        // hands.
        setJoules(text);
        report(typedNumber(text));
      }}
    />
  );
};

/**
 * The dose and its route form one value. The route field exists only if the question asks for it,
 * and then the keyboard's next key leads there.
 */
export const PreCodeFreeTextDosageQuestion: QuestionView<'preCodeFreeTextDosage'> = ({edited, ...props}) => {
  const {question} = props;
  const [dose, setDose] = useState({dosage: edited?.dosage ?? '', route: edited?.route ?? ''});
  const report = pressed(typedDose, props);
  // Stays null while there is no route field, so the focus call does nothing then.
  const routeField = useRef<TextInputHandle>(null);
  // Merges the changed part into the whole and reports both parts: if the dosage is 5, typing IV
  // as the route reports 5 and IV. The merged object is also what gets reported, because dose
  // keeps its old value until the next render.
  const change = (part: Partial<typeof dose>) => {
    const changed = {...dose, ...part};
    setDose(changed);
    report(changed);
  };
  return (
    <View testID={testIdOf(question)} style={styles.fields}>
      <ValueField
        testID={testIdOf(question, 'dose')}
        placeholder={question.placeholder}
        unit="mg"
        inputMode="decimal"
        returnKeyType="next"
        submitBehavior={question.show_route ? 'submit' : undefined}
        onSubmitEditing={() => routeField.current?.focus()}
        value={dose.dosage}
        onChangeText={(dosage) => change({dosage})}
      />
      {question.show_route && (
        <TextField
          ref={routeField}
          testID={testIdOf(question, 'route')}
          placeholder="Route"
          value={dose.route}
          onChangeText={(route) => change({route})}
        />
      )}
    </View>
  );
};

/**
 * Shared by the single field and the pair, so both have the same width.
 */
const field = {width: '100%', maxWidth: QUESTION_WIDTH} as const;

const styles = createStyles({field, fields: {...field, gap: Space.s}});
