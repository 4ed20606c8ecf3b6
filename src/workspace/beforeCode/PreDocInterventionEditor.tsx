/*
 * Shows a layer in which one question is answered with a value and a time, and keeps both in a
 * draft until "Save" hands them to `saveEntry`. The exported component turns an index into a
 * question, and the inner one holds the state. The controls report through `change`, which merges
 * their part into the draft and marks it as changed, and `canSave` reads that mark. "Save",
 * "Remove" and "Restore" go through `closeAfter`, which asks for permission first, while the ways
 * to cancel go straight to `close`.
 */
import {useState} from 'react';
import {ScrollView, View} from 'react-native';

import {getState, operations} from '@/core/runtime';
import {readTime} from '@/core/time';
import {KeyboardLift} from '@/platform/KeyboardLift';
import {createStyles} from '@/platform/sizes';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {useUnfinished} from '@/questiontypes/controls/useUnfinished';
import {editedEntry} from '@/questiontypes/operations';
import {FreeTextQuestion} from '@/questiontypes/pathways/FreeTextQuestion';
import {Question} from '@/questiontypes/Question';
import type {AnyInputs} from '@/questiontypes/contract';
import type {EarlierEntry} from '@/scenariomodel/answerForms';
import {DATETIME_FORMATS} from '@/scenariomodel/constants';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import {maySave} from '@/scenariomodel/scenario/asking';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Button} from '@/ui/Button';
import {CloseButton} from '@/ui/CloseButton';
import {DateTimeField} from '@/ui/DateTimeField';
import {asTitle} from '@/ui/headings';
import {Icon} from '@/ui/icons/Icon';
import {Labelled} from '@/ui/Labelled';
import {Layer} from '@/ui/Layer';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {earlierQuestions} from './earlierQuestions';
import {canSave, saveEntry, textOf, type Draft} from './saving';

interface PreDocInterventionEditorProps {
  /** The place of the question in its step. */
  selectedQuestionIndex: number;
  /** None for a new one. */
  editEntry?: DocumentEntry;
  /** The place of the entry in its answer, -1 for a new one. */
  editIndex: number;
  /** The editor was closed, whether something was saved or not. */
  onComplete: () => void;
}

/** Asks what was done before the app was in use, and when. Nothing is stored before "Save". */
export function PreDocInterventionEditor({selectedQuestionIndex, ...given}: PreDocInterventionEditorProps) {
  // An index without a question, such as the -1 of a failed `findIndex`, gives undefined here.
  // Nothing is drawn then, and `onComplete` isn't called.
  const question = earlierQuestions(getState())[selectedQuestionIndex];
  return question ? <Editor question={question} {...given} /> : null;
}

/**
 * Gets a question that is known to exist, so its hooks run in the same order on each render. An
 * early return above them would break that.
 */
function Editor({
  question,
  editEntry,
  editIndex,
  onComplete,
}: Omit<PreDocInterventionEditorProps, 'selectedQuestionIndex'> & {question: QuestionDefinition}) {
  // Read once when the editor opens, so the question's view isn't given another record while
  // someone is typing. `saveEntry` reads the stored answer again.
  const [record] = useState(() => getState().scenario.answers[question.id]);
  // the end of a cycle takes the editor away: who was typing finds the entry again
  const {value, finish, ...unfinished} = useUnfinished<Draft>(
    `before the code ${question.id} ${editIndex}`,
    {
      entry: editedEntry(question, record, editIndex),
      time: readTime(editEntry?.time),
      isChanged: false,
    },
    (draft) => textOf(question, draft),
  );
  // `readTime` is applied to each value, a Date as well as a text, because `canSave` and
  // `saveEntry` work with a Date or null.
  const draft = {...value, time: readTime(value.time)}; // a text after a restart
  // Stays the entry the editor was opened with, whether stored or unfinished. Later changes go to
  // `draft.entry` only and don't come back to `Question` through this value.
  const [edited] = useState(draft.entry);
  // The merge is shallow: `{time}` leaves the entry as it is, but `{entry: {value}}` replaces the
  // whole entry, so a view has to report all its fields. Typing the old text again doesn't reset
  // `isChanged`.
  const change = (part: Partial<Draft>) => unfinished.change({...draft, ...part, isChanged: true});
  // The unfinished draft is ended before the parent is told, because `onComplete` may take this
  // editor away.
  const close = () => {
    finish();
    onComplete();
  };
  // Builds a press handler. When `maySave` refuses, neither the work nor the closing happens, so
  // the editor stays open with its draft.
  const closeAfter = (work: () => void) => () => {
    if (!maySave()) return;
    work();
    close();
  };

  // Undefined for a new entry, which therefore gets no "Remove" or "Restore".
  const entryId = editEntry?.id;
  // Looked up in the stored answers on each render. The same value picks the label and the
  // operation, so the two can't disagree.
  const isStruck =
    entryId !== undefined && EventDocumentSelectors.getEntryDeleted(getState().scenario.answers, entryId);
  // Free text is shown from the draft itself, while the other types get the stored record and
  // report an entry back. The time passed on by "Save" can't be null, as `canSave` disables the
  // button without one.
  return (
    <Layer title={question.text ?? ''} onBack={close}>
      <KeyboardLift style={styles.room}>
        <View style={styles.shade}>
          <View style={styles.card}>
            <View style={styles.top}>
              <Text {...asTitle} style={styles.title}>
                {question.text}
              </Text>
              <CloseButton onPress={close} style={styles.close} />
            </View>
            <ScrollView
              keyboardShouldPersistTaps="handled"
              style={styles.scroll}
              contentContainerStyle={styles.body}
            >
              {question.type === 'cbFreeText' ? (
                <FreeTextQuestion
                  question={question}
                  answer={{answer: String(draft.entry?.value ?? '')}}
                  placeholder={`Enter ${question.text}`}
                  onButtonPress={(value) => change({entry: {value}})}
                />
              ) : (
                <Question
                  question={question}
                  answer={record}
                  onAnswer={(_, entry) => change({entry: entry as EarlierEntry})}
                  {...({edited} as AnyInputs)}
                />
              )}
              <Labelled label="Event Date/Time:">
                <DateTimeField
                  label="Event Date/Time:"
                  value={draft.time}
                  format={DATETIME_FORMATS.MM_DD_YYYY_HHMM}
                  placeholder="No Event Date/Time Set"
                  icon={<Icon name="calendar-outline" size={24} color={Colors.blueBase} />}
                  onChange={(time) => change({time})}
                />
              </Labelled>
            </ScrollView>
            <View style={styles.buttons}>
              {entryId !== undefined && (
                <Button
                  kind="quiet"
                  text={isStruck ? 'Restore' : 'Remove'}
                  style={styles.button}
                  onPress={closeAfter(() =>
                    isStruck
                      ? operations().handleRestoreEntry({id: entryId})
                      : operations().handleDeleteEntry({id: entryId}),
                  )}
                />
              )}
              <Button
                text="Save"
                disabled={!canSave(question, draft)}
                style={styles.button}
                onPress={closeAfter(() => saveEntry(question, editIndex, draft.entry, draft.time!))}
              />
            </View>
            <Button kind="link" text="Cancel" onPress={close} />
          </View>
        </View>
      </KeyboardLift>
    </Layer>
  );
}

/**
 * The card's greatest width adds its padding on both sides, which leaves `QUESTION_WIDTH` for the
 * content. The scrolling part doesn't grow but may shrink, so that on a low screen it gives way
 * and the buttons below it keep their place.
 */
const styles = createStyles({
  room: {flex: 1},
  shade: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 25,
    paddingVertical: Space.l,
    backgroundColor: 'rgba(0, 0, 0, 0.65)',
  },
  card: {
    width: '100%',
    maxWidth: QUESTION_WIDTH + 2 * Space.l,
    flexShrink: 1,
    padding: Space.l,
    paddingBottom: Space.s,
    borderRadius: 15,
    backgroundColor: Colors.white,
  },
  top: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  title: {...Type.title, flex: 1, color: Colors.navigationBackground},
  close: {marginRight: -Space.s},
  scroll: {flexGrow: 0, flexShrink: 1},
  body: {gap: Space.l, paddingVertical: Space.m},
  buttons: {flexDirection: 'row', gap: Space.m, paddingTop: Space.s},
  button: {flex: 1},
});
