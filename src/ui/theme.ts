/** The look of the app, read by name everywhere. Built once at start from the window of that moment. */
import type {TextStyle, ViewStyle} from 'react-native';
import {initialWindowMetrics} from 'react-native-safe-area-context';

import {createStyles, enlarged, isTablet, windowAtStart} from '@/platform/sizes';

/**
 * The colour names also stand for care types and states: sepsis and compressions are orange, stroke and amiodarone
 * green, a heart attack red, a code blue `blueBase`, and epinephrine purple.
 */
export const Colors = {
  // grounds and bars
  navigationBackground: '#1F4357',
  background: '#FCFEFF',
  white: '#ffffff',
  black: '#000000',
  transparent: 'rgba(255, 255, 255, 0)',
  lightGrey: '#EDEDED',
  lighterGrey: '#f8f8f8',
  cycleDark: '#f1f1f1',

  // dividers and borders
  dividersLight: '#C3C4C5',
  dividersDark: '#3B4751',
  dividersShadow: '#fafafa',
  borderColor: '#193444',

  // texts
  mediumGrey: '#576e75',
  darkGrey: '#2E434D',
  deepGrey: '#4C6571',
  blueGrey: '#405762',
  greyTitle: '#9DABB2',
  navyBlue: '#214356',
  slateBlue: '#1d4258',
  spashBlue: '#215875',
  keyboardGrey: '#d1d5da',

  // what can be pressed
  lightBlue: '#0094C1',
  lightBlueBackground: '#308AD2',
  lightBlueHighlight: '#308AD2',
  lightBlueDisabled: '#a1caeb',
  lightBlueSuper: '#2EA4E3',
  selectedInterventionButton: '#E9FAFF',

  // care types, timers and states
  blueBackground: '#1F4357',
  blueBase: '#005A99',
  greenBackground: '#2DB672',
  greenHighlight: '#00FFB8',
  /** For buttons with white text that let somebody in or hand something over. */
  greenAction: '#1E7B4B',
  orangeBackground: '#F48C3C',
  purpleBackground: '#7C00D5',
  redBackground: '#C80B2D',
  redBase: '#FF3F3A',
  redHighlight: '#FF0700',
  redLight: '#FF908D',
  yellowBackground: '#EFBC12',
  yellowHighlight: '#FFE800',
  pinkBackground: '#da5ce6',

  // criteria read from the medical record, translucent over their row
  emrRed: '#FF3F3AC0',
  emrGreen: '#33990090',
  emrGrey: '#2E434D70',

  // tracks behind the timers
  timerGrey: '#D8D8D8',
  timerDarkGrey: '#e1e1e1',
  timeline: '#979797',

  // welcome cards
  welcomeFirstBg: '#2D9DD9',
  welcomeTimerBg: '#EABD2F',
  welcomeTeamBg: '#EB8738',
  welcomeAlertsBg: '#55D195',
  welcomeDocBg: '#AD95F1',

  // comment bar
  commentsBlue: '#3F51B5',
  commentInactive: '#CCC',
  commentYellow: '#EEE',

  // tiles of the care types
  pathwayDark: '#596C72',
  pathwayDisabled: '#A1A8AB',
  pathwayText: '#D5D6D7',

  /** Undefined means the platform's own colour. */
  loginButtonColor: undefined as string | undefined,
} as const;

export const Fonts = {
  size: {medium: 14},
  /** Undefined means the platform's own font. */
  base: undefined as string | undefined,
  bold: undefined as string | undefined,
  input: undefined as string | undefined,
} as const;

const {width, height} = windowAtStart;
const {top, bottom} = initialWindowMetrics?.insets ?? {top: 0, bottom: 0};

export const Metrics = {
  /** The shorter side, so a phone that starts in landscape gets the same sizes. */
  screenWidth: Math.min(width, height),
  /** The window at the start. None of these change when the phone is turned. */
  windowWidth: width,
  windowHeight: height,
  /** The height between the phone's own bars. */
  pageHeight: height - (top + bottom) / enlarged(1),
  /** There is room for texts side by side that a phone shows one below the other. */
  isWide: isTablet || width > 700,
  /** The least height of controls that are pressed in a hurry, with gloves or one hand. */
  touchTarget: 48,
  /** The greatest width of columns of text and fields, even on a large tablet. */
  columnWidth: 500,
  fontsizes: {narrowButton: 11, mediumButton: 14, wideButton: 16, mediumText: 16, wideText: 20},
  alignment: {center: 'center'},
  direction: {row: 'row'},
  fontStyles: {normal: 'normal', italic: 'italic'},
  titlePadding: undefined as number | undefined,
} as const;

/** The text styles, from timers down to footnotes. Use a whole one in a style: `{...Type.body, color: …}`. */
export const Type = {
  /** For timers and PIN digits that are read from across the bed. All digits have the same width. */
  display: {fontSize: 32, lineHeight: 40, fontWeight: '700', fontVariant: ['tabular-nums']},
  title: {fontSize: 24, lineHeight: 32, fontWeight: '600'},
  heading: {fontSize: 20, lineHeight: 28, fontWeight: '600'},
  /** For everything that must be read to go on, and for fields and buttons. */
  body: {fontSize: 16, lineHeight: 24},
  /** For white text on one of the two blues. Thinner or smaller text can't be read there. */
  onBlue: {fontSize: 19, lineHeight: 24, fontWeight: '700'},
  /** For a text that explains or dates something above it. */
  note: {fontSize: 14, lineHeight: 20},
  /** For labels of tabs, badges and strips, but never for a dose or a time. */
  label: {fontSize: 12, lineHeight: 16},
} as const satisfies Record<string, TextStyle>;

/** For a line with only a person's name. An Arabic or Hebrew name then starts at the left edge like all others. */
export const AtLeftEdge = {textAlign: 'left'} as const satisfies TextStyle;

/** The space between things. Things that belong together are closer. */
export const Space = {
  /** Between a symbol and its text, or a heading and its line. */
  xs: 4,
  s: 8,
  /** Between controls that are one below the other. */
  m: 12,
  /** From the left edge of every screen, and inside a card. */
  l: 16,
  /** Between groups. */
  xl: 24,
  xxl: 32,
} as const;

/** Use the whole card in a style: `{...Card, gap: Space.s}`. */
export const Card = {
  backgroundColor: Colors.white,
  borderRadius: 8,
  borderWidth: 1,
  borderColor: Colors.dividersLight,
  padding: Space.l,
} as const satisfies ViewStyle;

/** Styles that many screens put on their own views. */
export const ApplicationStyles = createStyles({
  card: Card,
  /** Makes a card or a sheet stand out from its background. */
  shadow: {boxShadow: '0 1px 4px rgba(31, 67, 87, 0.25)'},
});
