import {StyleSheet, View} from 'react-native';

import {ModalTitle, StepMicroText, SubTitleText} from '@/ui/titles';

import type {LegalBlock} from './terms';

/** A legal text as every screen shows it. */
export function LegalText({title, blocks}: {title: string; blocks: readonly LegalBlock[]}) {
  return (
    <View style={styles.text}>
      <ModalTitle titleText={title} />
      {blocks.map(({text, isHeading}) =>
        isHeading ? <SubTitleText key={text} text={text} /> : <StepMicroText key={text} text={text} />,
      )}
    </View>
  );
}

const styles = StyleSheet.create({text: {gap: 10}});
