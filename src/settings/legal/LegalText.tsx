import {StyleSheet, View} from 'react-native';

import {Metrics} from '@/ui/theme';
import {ModalTitle, StepMicroText, SubTitleText} from '@/ui/titles';

import type {LegalBlock} from './terms';

/** A legal text as every screen shows it. */
export function LegalText({title, blocks}: {title: string; blocks: readonly LegalBlock[]}) {
  return (
    <View style={styles.text}>
      <ModalTitle titleText={title} />
      {blocks.map(({text, isHeading}) => (
        <View key={text} style={isHeading ? styles.heading : styles.paragraph}>
          {isHeading ? <SubTitleText text={text} /> : <StepMicroText text={text} />}
        </View>
      ))}
    </View>
  );
}

// Title, headings and paragraphs begin at the same edge, and a heading stands close to what it heads.
// On wide windows the titles bring no space of their own.
const {isWide} = Metrics;
const styles = StyleSheet.create({
  text: {gap: 10},
  heading: {marginLeft: isWide ? 0 : -10, marginBottom: -15},
  paragraph: {marginHorizontal: isWide ? 0 : 5},
});
