import {createStyles} from '@/platform/sizes';

import {Colors, Metrics, Space} from './theme';

const content = {width: '100%', maxWidth: Metrics.columnWidth, alignSelf: 'center'} as const;
const NEW_GROUND = '#EFF4F7';

/** The layout inside a `Page`, from the whole screen down to a form. */
export const ScreenStyles = createStyles({
  /** The whole screen. The children spread from top to bottom. */
  mainContainer: {flex: 1, justifyContent: 'space-between', backgroundColor: Colors.lightGrey},
  newMainContainer: {flex: 1, justifyContent: 'space-between', backgroundColor: NEW_GROUND},
  /** A column of a screen. The children are centred. */
  container: {flex: 1, alignItems: 'center', backgroundColor: Colors.lightGrey},
  newCotainer: {flex: 1, alignItems: 'center', backgroundColor: NEW_GROUND},
  /** The content of a scroll view. */
  innerContainer: {flexGrow: 1, alignItems: 'center', paddingBottom: Space.xxl},
  /** The column for all content of a screen, and for that of a footer. */
  wrapper: {...content, paddingHorizontal: Space.l},
  /** The few buttons that stay at the end of a screen. */
  footer: {...content, gap: Space.m, paddingHorizontal: Space.l, paddingVertical: Space.m},
  /** A block of content with a line under it. */
  borderBottom: {
    ...content,
    paddingVertical: Space.l,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  form: {...content, gap: Space.m},
  titleWrapper: {...content, marginTop: Space.l},
  /** A closing button that lies over the end of the screen. */
  finalizeWrapper: {position: 'absolute', left: 0, right: 0, bottom: Space.l, alignItems: 'center'},
});
