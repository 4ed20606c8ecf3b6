import {useRef, useState, type ReactNode, type Ref} from 'react';
import {View, type LayoutChangeEvent, type ScrollView, type StyleProp, type ViewStyle} from 'react-native';

import {KeyboardRoom} from '@/platform/KeyboardRoom';
import {Main} from '@/platform/Main';
import {createStyles} from '@/platform/sizes';

import {ConnectionBanner} from './ConnectionBanner';
import {FadeIn} from './FadeIn';
import {asTitle} from './headings';
import {ScreenStyles} from './ScreenStyles';
import {ScrollPage} from './ScrollPage';
import {SecondTap} from './SecondTap';
import {Colors, Space} from './theme';
import {useLowWindow, useSideways} from './useLowWindow';

interface PageProps {
  /** The name for screen readers, if the page shows no title. */
  name?: string;
  /** The bar at the top. */
  header?: ReactNode;
  /** Stays visible under the header: the connection and, for example, the patient. Null shows nothing. */
  strip?: ReactNode;
  /** Stays at the bottom: tabs, or the button that closes the screen. */
  footer?: ReactNode;
  /** Keys for the content. They are below it, or beside it when the device is held sideways. */
  pad?: ReactNode;
  /** False for a list that scrolls by itself. It fills the space between strip and footer. */
  scrolls?: boolean;
  /** The content takes the whole width, and is above its keys if there is room. */
  isWide?: boolean;
  /** White, for forms and for texts to read. Pages with rows and cards are grey. */
  plain?: boolean;
  /** A background other than grey or white. */
  ground?: string;
  /** Fades the content in once. */
  fadesIn?: boolean;
  scrollRef?: Ref<ScrollView>;
  /** The style of the content's column. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** The frame of every screen. The content is a column with one left edge, and stays above the on-screen keyboard. */
export function Page({
  name,
  header,
  strip = <ConnectionBanner />,
  footer,
  pad,
  scrolls = true,
  isWide,
  plain,
  ground,
  fadesIn,
  scrollRef,
  style,
  testID,
  children,
}: PageProps) {
  const isLow = useLowWindow();
  const isBeside = useSideways() && (isLow || !isWide);
  const {moves, onLayout} = useMoves();
  const Column = fadesIn ? FadeIn : View;
  return (
    <View
      style={[ScreenStyles.mainContainer, plain && styles.plain, ground && {backgroundColor: ground}]}
      testID={testID}
    >
      <View role="banner" style={styles.top} onLayout={onLayout}>
        {header}
        {strip}
      </View>
      <Main style={[styles.middle, isBeside && styles.sideBySide]}>
        {name && <View accessible {...asTitle} aria-label={name} style={styles.unseen} />}
        {scrolls ? (
          <ScrollPage ref={scrollRef}>
            <Column
              style={[
                ScreenStyles.wrapper,
                styles.column,
                isWide && styles.wide,
                isLow && styles.lowColumn,
                style,
              ]}
            >
              {children}
            </Column>
          </ScrollPage>
        ) : (
          <KeyboardRoom>
            <View style={[styles.middle, style]}>{children}</View>
          </KeyboardRoom>
        )}
        {moves > 0 && <SecondTap key={moves} isUnread />}
        {pad && <View style={isBeside && styles.beside}>{pad}</View>}
      </Main>
      {footer && <View role="contentinfo">{footer}</View>}
      <SecondTap />
    </View>
  );
}

/**
 * Counts how often the bars have grown or shrunk and so moved the content. Without this, a finger on its way would hit
 * another row when the connection is lost.
 */
function useMoves() {
  const height = useRef<number>(undefined);
  const [moves, setMoves] = useState(0);
  const onLayout = ({nativeEvent: {layout}}: LayoutChangeEvent) => {
    if (height.current !== undefined && height.current !== layout.height) setMoves((count) => count + 1);
    height.current = layout.height;
  };
  return {moves, onLayout};
}

const styles = createStyles({
  plain: {backgroundColor: Colors.background},
  top: {zIndex: 1}, // its buttons also take presses a little below the bar
  middle: {flex: 1},
  unseen: {position: 'absolute', width: 1, height: 1},
  sideBySide: {flexDirection: 'row'},
  beside: {width: '45%', justifyContent: 'flex-end'},
  column: {flexGrow: 1, gap: Space.m, paddingVertical: Space.l},
  wide: {maxWidth: '100%'},
  lowColumn: {paddingVertical: Space.s},
});
