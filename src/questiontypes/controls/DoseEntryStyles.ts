/*
 * Builds one style sheet for two looks of a counter, a card row and a single AED bar, from the
 * shared bases `row` and `digits`. The bases are spread before the keys that adjust them, as with
 * `maxWidth: 500` in `aedBar`, and moving a spread to the end would undo those changes.
 */
import type {TextStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Card, Colors, Metrics, Space, Type} from '@/ui/theme';

import {QUESTION_WIDTH} from './questionWidth';

const {windowWidth, windowHeight, touchTarget} = Metrics;

/**
 * Sets both the font size and the minimum width of the AED digits, and is the lower bound for the
 * width of the signs.
 */
const AED_DIGITS = windowWidth < 350 ? 40 : 50;
const AED_LABEL = windowHeight < 641 ? Type.onBlue.fontSize : 21;

/**
 * `as const` keeps `'row'` and `'center'` as literal types. Widened to `string`, they wouldn't fit
 * the style types.
 */
const row = {
  width: '100%',
  maxWidth: QUESTION_WIDTH,
  minHeight: 54,
  flexDirection: 'row',
  alignItems: 'center',
} as const;
/**
 * Tabular figures are equally wide, so a count doesn't shift as its digits change.
 */
const digits: TextStyle = {fontWeight: '600', fontVariant: ['tabular-nums'], textAlign: 'center'};

/** The rows in which something is counted in a code. */
export const DoseEntryStyles = createStyles({
  row: {
    ...Card,
    ...row,
    padding: 0,
    paddingLeft: Space.m,
    paddingVertical: Space.xs,
  },
  label: {...Type.body, flex: 1, fontWeight: '600', color: Colors.navyBlue},

  // "-", the count and "+"
  sign: {width: 54, height: 54, alignItems: 'center', justifyContent: 'center'},
  signText: {...digits, fontSize: 32, color: Colors.navyBlue},
  atZero: {opacity: 0.5},
  count: {
    minWidth: 54,
    height: 54,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: Colors.mediumGrey,
  },
  countText: {...digits, fontSize: 28, color: Colors.white},

  // the same beside an AED: one bar
  aedBar: {
    ...row,
    maxWidth: 500,
    minHeight: 60,
    paddingHorizontal: Space.m,
    borderRadius: 4,
    backgroundColor: Colors.lightBlue,
  },
  aedLabel: {flex: 1, fontSize: AED_LABEL, fontWeight: '700', color: Colors.white},
  aedSign: {
    width: Math.max(AED_DIGITS, touchTarget),
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
  },
  aedDigits: {...digits, minWidth: AED_DIGITS, fontSize: AED_DIGITS, lineHeight: 60, color: Colors.white},
});
