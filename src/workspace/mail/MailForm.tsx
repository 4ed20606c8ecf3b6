/*
 * Draws the parts of a form that mails a document: the heading, the address and subject fields,
 * the list of suggested addresses and the button for the format. The state of the mail lives in
 * the DocumentMail that is passed in; the only state here is how many suggestions are drawn.
 * Typing an address goes to mail.typeAddress, which fills mail.suggestions and so brings up the
 * list between the two fields. Choosing one goes to mail.chooseAddress, which empties the
 * suggestions and takes the list away.
 */
import {useState} from 'react';
import {ScrollView, View, type NativeScrollEvent} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Labelled} from '@/ui/Labelled';
import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {ModalTitle, ScreenTitle} from '@/ui/titles';
import {Touchable} from '@/ui/Touchable';

import {MAIL_NEWS} from './documentMail';
import type {DocumentMail} from './useDocumentMail';

/** The title, or in its place what went wrong: the fields under it stay where they are. */
export function MailHead({outcome, title}: {outcome: DocumentMail['outcome']; title: string}) {
  // An expired sign-in isn't looked for here, since useDocumentMail reports it as a hindrance and
  // doesn't store it as an outcome. The constant also narrows the type of outcome, so that it can
  // be used as a key of MAIL_NEWS.
  const hasFailed = outcome === 'refused' || outcome === 'noData';
  return (
    <View style={styles.head} aria-live="polite">
      {hasFailed && <ScreenTitle titleText={MAIL_NEWS[outcome]} />}
      {!hasFailed && title !== '' && <ModalTitle titleText={title} />}
    </View>
  );
}

interface MailFieldsProps {
  mail: DocumentMail;
  addressLabel: string;
  subjectLabel: string;
}

/** To whom, and about what. */
export const MailFields = ({mail, addressLabel, subjectLabel}: MailFieldsProps) => (
  <>
    <Line
      label={addressLabel}
      testID="MailAddress"
      placeholder="name@example.com"
      keyboardType="email-address"
      autoComplete="off"
      value={mail.address}
      onChangeText={mail.typeAddress}
    />
    {mail.suggestions.length > 0 && <Suggestions mail={mail} />}
    <Line label={subjectLabel} testID="MailSubject" value={mail.subject} onChangeText={mail.setSubject} />
  </>
);

/**
 * Rows drawn at first, and rows added each time the end of the list comes near.
 */
const PAGE = 20;

/** One letter finds thousands of people in a large hospital: more of them come as the list is scrolled. */
function Suggestions({mail}: {mail: DocumentMail}) {
  // The count lasts as long as there are suggestions: further typing keeps the larger number, and
  // an empty list resets it to 20 by unmounting this component.
  const [count, setCount] = useState(PAGE);
  const showMore = ({contentSize, layoutMeasurement, contentOffset}: NativeScrollEvent) => {
    // Height still hidden under the visible part. With content 880 high, a window of 198 and an
    // offset of 500, 182 are left; that is less than one window, so the count goes from 20 to 40.
    const below = contentSize.height - layoutMeasurement.height - contentOffset.y;
    // Several scroll events before the next render set the same number, so they add one page and
    // not several. A count beyond the end does no harm, because slice stops at the last address.
    if (below < layoutMeasurement.height) setCount(count + PAGE);
  };
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      nestedScrollEnabled
      onScroll={({nativeEvent}) => showMore(nativeEvent)}
      scrollEventThrottle={100}
      style={styles.suggestions}
    >
      {mail.suggestions.slice(0, count).map((address) => (
        <Touchable
          key={address}
          aria-label={address}
          reach="none"
          keepsFocus
          onPress={() => mail.chooseAddress(address)}
          style={styles.suggestion}
        >
          <Text style={styles.address}>{address}</Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

/**
 * The caller's props are spread last and so win over the defaults set before them.
 */
const Line = ({label, ...input}: TextFieldProps & {label: string}) => (
  <Labelled label={label}>
    <TextField label={label} autoCorrect={false} autoCapitalize="none" returnKeyType="go" {...input} />
  </Labelled>
);

interface FormatButtonProps {
  text: string;
  onPress: () => void;
  /** Of the format chosen. */
  ground: string;
  color?: string;
}

export const FormatButton = ({
  text,
  onPress,
  ground,
  color = Colors.navigationBackground,
}: FormatButtonProps) => (
  <Touchable aria-label={text} onPress={onPress} style={[styles.format, {backgroundColor: ground}]}>
    <Text style={[styles.formatText, {color}]}>{text}</Text>
  </Touchable>
);

/**
 * The minimum height of the head holds its room even if the title is empty and nothing is drawn in
 * it.
 */
const styles = createStyles({
  head: {minHeight: 52, justifyContent: 'flex-end'},
  suggestions: {
    flexGrow: 0,
    maxHeight: 4.5 * Metrics.touchTarget, // half a row shows that there are more
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    borderRadius: 4,
    backgroundColor: Colors.white,
  },
  suggestion: {
    minHeight: Metrics.touchTarget,
    justifyContent: 'center',
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
  },
  address: {...Type.body, color: Colors.blueBase},
  format: {
    minHeight: Metrics.touchTarget,
    minWidth: 168, // the text changes, the button doesn't
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space.l,
    borderRadius: 4,
  },
  formatText: {...Type.body, fontWeight: '600'},
});
