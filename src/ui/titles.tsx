import {StyleSheet, View} from 'react-native';

import {Text} from './Text';
import {Colors, Metrics} from './theme';

const {isWide, windowWidth} = Metrics;

/** The title of a screen. */
export function ScreenTitle({titleText}: {titleText: string}) {
  return (
    <View style={styles.screenBlock}>
      <Text accessibilityRole="header" style={styles.screenTitle}>
        {titleText}
      </Text>
    </View>
  );
}

/** The title of a modal or of a part of a screen. With `isFlex` it leaves room for a control beside it. */
export function ModalTitle({titleText, isFlex = false}: {titleText: string; isFlex?: boolean}) {
  return (
    <View style={isFlex ? styles.modalFlexBlock : styles.modalBlock}>
      <Text accessibilityRole="header" style={styles.modalTitle}>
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

const styles = StyleSheet.create({
  screenBlock: {
    marginTop: 10,
    width: windowWidth - 30,
    maxWidth: 500,
    paddingHorizontal: isWide ? 0 : 15,
  },
  screenTitle: {marginBottom: 10, color: Colors.redBackground, fontSize: 24, fontWeight: '100'},
  modalBlock: {
    paddingTop: 10,
    width: windowWidth - 30,
    maxWidth: 500,
    paddingHorizontal: isWide ? 0 : 5,
  },
  modalFlexBlock: {
    paddingTop: 10,
    width: windowWidth - 90,
    paddingHorizontal: isWide ? 0 : 5,
    backgroundColor: 'transparent',
  },
  modalTitle: {marginBottom: 10, color: Colors.mediumGrey, fontSize: 20, fontWeight: '300'},
  paragraphBlock: {
    marginVertical: 15,
    width: windowWidth - 30,
    maxWidth: 470,
    paddingHorizontal: isWide ? 0 : 15,
  },
  paragraph: {color: Colors.navigationBackground, fontSize: 16},
  paragraphNormal: {fontWeight: '400'},
  micro: {color: Colors.navigationBackground, fontSize: isWide ? 14 : 12},
  warning: {color: Colors.redBackground},
});
