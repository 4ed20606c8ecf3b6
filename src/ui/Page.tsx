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
  /** What a screen reader calls it, where no title is in sight. */
  name?: string;
  /** The bar at the top. */
  header?: ReactNode;
  /** What stays in sight under it: the connection, and for instance the patient. Null for nothing. */
  strip?: ReactNode;
  /** Stays at the lower edge: tabs, or the button that closes the screen. */
  footer?: ReactNode;
  /** Keys for the content: below it, or beside it when the phone or tablet is held sideways. */
  pad?: ReactNode;
  /** False for a list that scrolls itself. It gets the whole place between strip and footer. */
  scrolls?: boolean;
  /** The content takes the whole width, and stands above its keys, where there is room. */
  isWide?: boolean;
  /** On white: forms and texts that are read. Rows and cards stand on grey. */
  plain?: boolean;
  /** In place of the grey or white one. */
  ground?: string;
  /** The content appears gently, once. */
  fadesIn?: boolean;
  scrollRef?: Ref<ScrollView>;
  /** Of the column of content. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** Every screen stands in one. Its content is a column with one left edge, above the on-screen keyboard. */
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
 * How often what stands under the bars has moved, since they grew or shrank: a finger on its way would hit another row
 * when the connection is lost.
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
  top: {zIndex: 1}, // its buttons take presses a little below the bar
  middle: {flex: 1},
  unseen: {position: 'absolute', width: 1, height: 1},
  sideBySide: {flexDirection: 'row'},
  beside: {width: '45%', justifyContent: 'flex-end'},
  column: {flexGrow: 1, gap: Space.m, paddingVertical: Space.l},
  wide: {maxWidth: '100%'},
  lowColumn: {paddingVertical: Space.s},
});
