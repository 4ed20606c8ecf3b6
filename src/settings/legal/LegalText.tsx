import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {asGroupTitle} from '@/ui/headings';
import {Space} from '@/ui/theme';
import {ModalTitle, StepMicroText, SubTitleText} from '@/ui/titles';

import type {LegalBlock} from './terms';

/** A legal text as every screen shows it. */
export function LegalText({title, blocks}: {title: string; blocks: readonly LegalBlock[]}) {
  return (
    <>
      <ModalTitle titleText={title} />
      {blocks.map(({text, isHeading}) => (
        <View key={text} {...(isHeading && asGroupTitle)} style={isHeading && styles.heading}>
          {isHeading ? <SubTitleText text={text} /> : <StepMicroText text={text} />}
        </View>
      ))}
    </>
  );
}

// a heading stands close to what it heads
const styles = createStyles({heading: {marginBottom: -Space.l}});
