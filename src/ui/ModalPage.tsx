/*
 * Builds a full-screen page as a `Layer` that fades in quickly: a header with close button and
 * title, scrolling content, and a row of footer buttons. The close button and the layer's way back
 * both call `onClose`. The caller owns `visible` and has to set it to false there, since nothing
 * here closes the page by itself.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {CloseButton} from './CloseButton';
import {FadeIn} from './FadeIn';
import {Layer} from './Layer';
import {ModalStyles} from './ModalStyles';
import {ScrollPage} from './ScrollPage';
import {Text} from './Text';
import {ModalTitle} from './titles';
import {Touchable} from './Touchable';

interface ModalPageProps {
  visible: boolean;
  title: string;
  onClose: () => void;
  /** Shown beside the close button. A button that should close the page does so itself. */
  buttons: readonly {
    /**
     * Also the React key, so no two buttons of a page may have the same text.
     */
    text: string;
    onPress: () => void;
    /**
     * Gives a grey background, unless `color` is set too: the white style comes later in the list
     * and wins.
     */
    isCancel?: boolean;
    /** The text colour of a white button. Others have white text. */
    color?: string;
  }[];
  children: ReactNode;
}

/** A page that covers the whole screen until it is closed. */
export function ModalPage({visible, title, onClose, buttons, children}: ModalPageProps) {
  // Removes the layer with its children, so their state starts afresh at the next opening.
  if (!visible) return null;
  return (
    <Layer title={title} onBack={onClose}>
      <FadeIn delay={0} duration={150} style={ModalStyles.modalBackground}>
        <View style={ModalStyles.modalHeader}>
          <CloseButton onPress={onClose} />
          <View style={ModalStyles.titleWrapper}>
            <ModalTitle titleText={title} isFlex />
          </View>
        </View>
        <ScrollPage style={ModalStyles.modalInnerContainer}>
          <View style={ModalStyles.modalInnerWrapper}>{children}</View>
        </ScrollPage>
        <View style={ModalStyles.modalFooterContainer}>
          {buttons.map(({text, onPress, isCancel, color}) => (
            <Touchable
              key={text}
              aria-label={text}
              onPress={onPress}
              style={[
                ModalStyles.modalFooterButton,
                isCancel ? ModalStyles.modalFooterCancel : ModalStyles.modalFooter,
                color && ModalStyles.modalFooterPlain,
              ]}
            >
              <Text style={[ModalStyles.footerText, color && {color}]}>{text}</Text>
            </Touchable>
          ))}
        </View>
      </FadeIn>
    </Layer>
  );
}
