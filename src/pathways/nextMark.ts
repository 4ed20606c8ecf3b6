import {Colors, Space} from '@/ui/theme';

const MARK = 4;

/** A row that reaches to the edges of its column, so that the mark of the next one begins there. */
export const MarkedRow = {
  marginHorizontal: -Space.l,
  paddingLeft: Space.l - MARK,
  paddingRight: Space.l,
  borderLeftWidth: MARK,
  borderLeftColor: Colors.transparent,
  borderBottomWidth: 1,
  borderBottomColor: Colors.dividersLight,
} as const;

/** What has to be done next. */
export const NextMark = {borderLeftColor: Colors.lightBlueBackground, backgroundColor: Colors.white} as const;
