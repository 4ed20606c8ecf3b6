/*
 * Offers a one-line text field with Save, Close and optional stock phrases, and hands the finished
 * comment to its host. What is typed goes both into local state and into the store of unsaved
 * texts, from which the field is filled again on mount or when another comment is to be edited.
 * Saving trims the text, adds the time and the user, and lets the host refuse. The host owns the
 * visibility: the bar only asks to be hidden, and keeps its state as long as it stays mounted.
 */
import {useEffect, useEffectEvent, useLayoutEffect, useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';

import {present} from '@/core/present';
import {UserSelectors} from '@/core/selectors';
import {getState} from '@/core/runtime';
import {onBackButton} from '@/platform/backButton';
import {KeyboardLift} from '@/platform/KeyboardLift';
import {createStyles} from '@/platform/sizes';
import {getQuickComments, isPALSCB} from '@/protocols';
import {COMMENT_PLACEHOLDER_ADD} from '@/scenariomodel/keys';
import type {AnswerUser} from '@/scenariomodel/types';
import {uncoverScreen} from '@/ui/SecondTap';
import {Text} from '@/ui/Text';
import {TextInput} from '@/ui/TextInput';
import {ApplicationStyles, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {keepUnsaved, unsavedText, type Place} from './unsavedComments';

/**
 * Put together at the moment of saving, so time and user are those of the save and not of the
 * first keystroke.
 */
export interface WrittenComment {
  /** Never empty. */
  text: string;
  time: Date;
  user: AnswerUser;
}

interface CommentInputProps {
  /**
   * Together with startText it identifies the unsaved text, so two hosts with the same pair share
   * one draft.
   */
  place: Place;
  /** A hidden bar keeps its text. */
  display: boolean;
  /** False keeps the bar and its text: nothing was saved. */
  onSubmit: (comment: WrittenComment) => boolean | void;
  /** Asks for the bar to be hidden. */
  onBlur: () => void;
  /** What is edited; a new one takes the place of what was typed. */
  startText?: string;
  placeholder?: string;
  hideQuickComments?: boolean;
}

/** One line for a free text about the event, at the lower edge of its screen. What becomes of it is the host's. */
export function CommentInput({
  place,
  display,
  onSubmit,
  onBlur,
  startText,
  placeholder = COMMENT_PLACEHOLDER_ADD,
  hideQuickComments = false,
}: CommentInputProps) {
  const [text, setText] = useState(() => unsavedText(place, startText));
  // Identifies what is being edited. For place "code" without a startText it reads "code
  // undefined", which serves well enough because it is only compared with itself.
  const about = `${place} ${startText}`;
  const [shown, setShown] = useState(about);
  // State is set during the render on purpose: React starts the render over at once, so the old
  // text is never painted for the new comment. The comparison stops it from looping, since shown
  // equals about the second time round.
  if (shown !== about) {
    setShown(about);
    setText(unsavedText(place, startText));
  }
  // As an effect event it calls the latest onBlur, so the effect below can depend on display alone
  // and doesn't register the back button anew on each render.
  const leave = useEffectEvent(() => {
    onBlur();
    return true;
  });
  useEffect(() => (display ? onBackButton(() => leave()) : undefined), [display]);
  // uncoverScreen is returned, not called: it runs as the cleanup, when the bar is hidden or
  // unmounted, and not when it appears.
  useLayoutEffect(() => (display ? uncoverScreen : undefined), [display]); // a drug may stand behind "Save"
  // This must stay below all the hooks, since React needs the same hooks in the same order whether
  // or not the bar is shown.
  if (!display) return null;

  const type = (written: string) => {
    setText(written);
    keepUnsaved(place, startText, written);
  };
  // Takes the text as an argument because the keyboard's submit event brings its own, which is
  // stored first. Three blanks enable Save but stop at the trim check, leaving the bar open.
  // Otherwise " IV in " reaches the host as "IV in". Only an explicit false from the host counts
  // as a refusal; undefined goes on to close the bar and clear the draft.
  const submit = (written: string) => {
    type(written);
    if (written.trim() === '') return;
    const user = UserSelectors.getUserAnswerObject(getState());
    if (onSubmit({text: written.trim(), time: present(), user}) === false) return;
    onBlur();
    type('');
  };
  // Losing focus also asks for the bar to be hidden. That is why the buttons and phrases carry
  // keepsFocus: a press that took the focus from the field would close the bar before doing its
  // own work.
  return (
    <View>
      <KeyboardLift style={styles.bar}>
        <View style={styles.line}>
          <TextInput
            aria-label={placeholder}
            placeholder={placeholder}
            testID="CommentText"
            autoFocus
            autoCorrect={false}
            blurOnSubmit={false} // browsers know no `submitBehavior`
            returnKeyType="done"
            value={text}
            onChangeText={type}
            onBlur={onBlur}
            onSubmitEditing={({nativeEvent}) => submit(nativeEvent.text)}
            style={styles.input}
          />
          <Touchable
            keepsFocus
            aria-label="Save"
            testID="CommentSave"
            disabled={text === ''}
            onPress={() => submit(text)}
            style={styles.button}
          >
            <Text style={[styles.save, text === '' && styles.inactive]}>Save</Text>
          </Touchable>
          <Touchable
            keepsFocus
            aria-label="Close"
            testID="CommentClose"
            onPress={onBlur}
            style={styles.button}
          >
            <Text style={styles.close}>Close</Text>
          </Touchable>
        </View>
        {!hideQuickComments && <QuickComments onChoose={(phrase) => type(text + phrase)} />}
      </KeyboardLift>
    </View>
  );
}

/** Stock phrases of the hospital, tapped in place of typing. */
function QuickComments({onChoose}: {onChoose: (phrase: string) => void}) {
  const isChild = useSelector((state) => isPALSCB(state.scenario.answers));
  const hospital = useSelector((state) => state.user.Entity?.domain);
  // A phrase is appended to the text exactly as it stands, with no blank put between, and can
  // still be edited before saving. Taps must persist here, or the first one would only dismiss the
  // keyboard. Phrases serve as keys, so a list may not hold the same one twice.
  return (
    <ScrollView horizontal keyboardShouldPersistTaps="always" contentContainerStyle={styles.phrases}>
      {getQuickComments(hospital, isChild ? 'pals' : 'adult').map((phrase) => (
        <Touchable
          key={phrase}
          keepsFocus
          reach="none"
          aria-label={phrase}
          onPress={() => onChoose(phrase)}
          style={styles.phrase}
        >
          <Text style={styles.phraseText}>{phrase}</Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

/**
 * The bar is positioned absolutely and takes no room in the layout, so a host reserves it with the
 * sum below: 56 for the line, a touch target for the phrases, their bottom padding and 1 for the
 * border. A change to any of those styles has to be carried over.
 */
const LINE = 56;
/** With its phrases and its border. */
export const COMMENT_BAR_HEIGHT = LINE + Metrics.touchTarget + Space.s + 1;

const styles = createStyles({
  // laid over the page: nothing in it moves under a finger when the bar goes
  bar: {
    ...StyleSheet.flatten(ApplicationStyles.shadow),
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    backgroundColor: Colors.white,
    borderTopWidth: 1,
    borderTopColor: Colors.dividersLight,
  },
  line: {
    minHeight: LINE,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: Space.l,
    paddingRight: Space.s,
  },
  input: {
    ...Type.body,
    flex: 1,
    minWidth: 0,
    height: Metrics.touchTarget,
    color: Colors.navigationBackground,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  button: {minWidth: 56, height: Metrics.touchTarget, alignItems: 'center', justifyContent: 'center'},
  save: {...Type.body, fontWeight: '700', color: Colors.commentsBlue},
  inactive: {color: Colors.commentInactive},
  close: {...Type.body, color: Colors.navigationBackground},
  phrases: {gap: Space.s, paddingHorizontal: Space.l, paddingBottom: Space.s},
  phrase: {
    minHeight: Metrics.touchTarget,
    justifyContent: 'center',
    paddingHorizontal: Space.l,
    borderRadius: 24,
    backgroundColor: Colors.commentYellow,
  },
  phraseText: {...Type.body, color: Colors.navigationBackground},
});
