import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Space} from '@/ui/theme';
import {useLowWindow} from '@/ui/useLowWindow';

import {CodeTitle} from './CodeTitle';

interface CodeChoiceProps {
  text?: string;
  testID?: string;
  /** `OptionButton`s. On a phone held sideways they are side by side. */
  children: ReactNode;
}

/** One of the first questions of a code, with its answers. */
export const CodeChoice = ({text, testID, children}: CodeChoiceProps) => (
  <View testID={testID} style={styles.question}>
    <CodeTitle text={text} />
    <View style={[styles.answers, useLowWindow() && styles.sideBySide]}>{children}</View>
  </View>
);

const styles = createStyles({
  question: {width: '100%'},
  answers: {alignItems: 'center', gap: Space.m},
  sideBySide: {flexDirection: 'row', alignItems: 'stretch', justifyContent: 'center', gap: Space.s},
});
