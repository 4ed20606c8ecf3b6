/*
 * Shows a name field for each role and reports all names together when they are saved. While
 * someone types, the names are held by useUnfinished, and onButtonPress gets them only on saving.
 * Save and Skip both end in leave, which finishes the unfinished entry before it calls onLeave.
 * The keyboard's next key moves from field to field and saves after the last one.
 */
import {useRef} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Labelled} from '@/ui/Labelled';
import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Space} from '@/ui/theme';
import {PageTitle} from '@/ui/titles';

import {testIdOf, type QuestionView} from '../contract';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {useUnfinished} from '../controls/useUnfinished';

/** Asks who had which role in the code. Roles with a name get a check mark, so missing ones are easy to see. */
export const CbStaffQuestion: QuestionView<'cbStaff'> = ({question, answer, onButtonPress, onLeave}) => {
  const roles = question.options ?? [];
  // There is one name for each role, in the order of the roles. A role without a stored name
  // starts as an empty text, so its field has a value from the first render and the list has no
  // holes.
  const {
    value: names,
    change,
    finish,
  } = useUnfinished(
    testIdOf(question),
    roles.map((_, position) => answer?.answer?.[position] ?? ''),
  );
  // Holds the fields by the position of their role, so that one field can pass the focus to the
  // next.
  const fields = useRef<(TextInputHandle | null)[]>([]);

  // Skip comes straight here, so the names typed so far are dropped without being reported. The
  // argument tells onLeave whether the keyboard's key ended the entry.
  const leave = (isByKeyboard = false) => {
    finish();
    onLeave(isByKeyboard);
  };
  // Reports the names before leave ends the unfinished entry and the page.
  const save = (isByKeyboard: boolean) => {
    onButtonPress(names);
    leave(isByKeyboard);
  };
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <PageTitle titleText={question.text ?? ''} />
      {roles.map((role, position) => (
        <Labelled key={position} label={role?.text}>
          <TextField
            ref={(field) => {
              fields.current[position] = field;
            }}
            label={role?.text}
            testID={testIdOf(question, position)}
            placeholder={role?.label}
            autoCorrect={false}
            autoComplete="off" // a phone would offer its owner's name for every role
            returnKeyType="next"
            submitBehavior="submit"
            value={names[position]}
            onChangeText={(name) =>
              change(names.map((before, place) => (place === position ? name : before)))
            }
            onSubmitEditing={() => {
              // With three roles, the field at position 2 finds nothing at position 3, so its key
              // saves.
              const next = fields.current[position + 1];
              if (next) next.focus();
              else save(true);
            }}
            right={
              !!names[position] && (
                <View style={styles.check}>
                  <Icon name="ios-checkmark" size={22} color={Colors.lightBlue} />
                </View>
              )
            }
            style={styles.field}
          />
        </Labelled>
      ))}
      <View style={styles.buttons}>
        <Button kind="quiet" text="Skip" onPress={() => leave()} style={styles.button} />
        <Button text="Save" onPress={() => save(false)} style={styles.button} />
      </View>
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, alignSelf: 'center', gap: Space.s},
  field: {minHeight: 52},
  check: {justifyContent: 'center', paddingRight: Space.m},
  buttons: {flexDirection: 'row', gap: Space.m, marginTop: Space.m},
  button: {flex: 1},
});
