import {StyleSheet} from 'react-native';

import {Colors, Metrics} from './theme';

const {isWide, windowWidth} = Metrics;
const space = isWide ? 30 : windowWidth < 350 ? 10 : 15;
const content = {width: '100%', maxWidth: Metrics.columnWidth} as const;
const NEW_GROUND = '#EFF4F7';

/** The layout of a screen, from the whole page down to a form. */
export const ScreenStyles = StyleSheet.create({
  /** The whole screen, children spread from top to bottom. */
  mainContainer: {flex: 1, justifyContent: 'space-between', backgroundColor: Colors.lightGrey},
  newMainContainer: {flex: 1, justifyContent: 'space-between', backgroundColor: NEW_GROUND},
  /** A column of a screen, children centred across. */
  container: {flex: 1, alignItems: 'center', backgroundColor: Colors.lightGrey},
  newCotainer: {flex: 1, alignItems: 'center', backgroundColor: NEW_GROUND},
  /** The content of a scroll view. */
  innerContainer: {flexGrow: 1, alignItems: 'center', paddingBottom: space * 2},
  wrapper: {...content, paddingHorizontal: space},
  /** A block of content, closed by a line. */
  borderBottom: {
    ...content,
    paddingVertical: space,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  form: {...content, paddingHorizontal: space, paddingVertical: space, gap: space},
  titleWrapper: {...content, marginTop: space, alignItems: 'center'},
  /** A closing button laid over the end of the screen. */
  finalizeWrapper: {position: 'absolute', left: 0, right: 0, bottom: space, alignItems: 'center'},
});
