import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {asTitle} from './headings';
import {Text} from './Text';
import {Colors, Metrics, Type} from './theme';

/** The title of a screen. */
export function ScreenTitle({titleText}: {titleText: string}) {
  return (
    <View style={styles.screenBlock}>
      <Text {...asTitle} style={styles.screenTitle}>
        {titleText}
      </Text>
    </View>
  );
}

/** The title of a page that is filled in after a code. */
export const PageTitle = ({titleText}: {titleText: string}) => (
  <Text {...asTitle} style={styles.pageTitle}>
    {titleText}
  </Text>
);

/** The title of a modal or of a part of a screen. With `isFlex` it leaves room for a control beside it. */
export function ModalTitle({titleText, isFlex = false}: {titleText: string; isFlex?: boolean}) {
  return (
    <View style={isFlex ? styles.modalFlexBlock : styles.modalBlock}>
      <Text {...asTitle} style={styles.modalTitle}>
        {titleText}
      </Text>
    </View>
  );
}

/** A paragraph, or a heading between paragraphs. */
export function SubTitleText({text, isBold = false}: {text: string; isBold?: boolean}) {
  return (
    <View style={styles.paragraphBlock}>
      <Text style={[styles.paragraph, isBold && styles.paragraphNormal]}>{text}</Text>
    </View>
  );
}

/** A small message line under a step. */
export function StepMicroText({text, isWarn = false}: {text?: string; isWarn?: boolean}) {
  return (
    <View>
      <Text style={[styles.micro, isWarn && styles.warning]}>{text}</Text>
    </View>
  );
}

// All titles start at the left edge of their column.
const block = {width: '100%', maxWidth: Metrics.columnWidth} as const;

const styles = createStyles({
  screenBlock: {...block, marginTop: 10},
  screenTitle: {...Type.title, marginBottom: 10, color: Colors.redBackground, fontWeight: '100'},
  pageTitle: {fontSize: 28, lineHeight: 36, fontWeight: '200', color: Colors.blueBackground},
  modalBlock: {...block, paddingTop: 10},
  modalFlexBlock: {
    paddingTop: 10,
    width: Metrics.windowWidth - 90,
    maxWidth: '100%',
    backgroundColor: 'transparent',
  },
  modalTitle: {...Type.heading, marginBottom: 10, color: Colors.mediumGrey, fontWeight: '300'},
  paragraphBlock: {...block, maxWidth: 470, marginVertical: 15},
  paragraph: {...Type.body, color: Colors.navigationBackground},
  paragraphNormal: {fontWeight: '400'},
  micro: {...Type.label, color: Colors.navigationBackground},
  warning: {color: Colors.redBackground},
});
