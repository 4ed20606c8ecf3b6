/** The app's own drawings: tabs, menu buttons, document sections and the large pictures of the code screens. */
import type {ReactNode} from 'react';
import Svg, {Circle, G, Path, Rect, type SvgProps} from 'react-native-svg';

import {enlarged} from '@/platform/sizes';

/**
 * The colours are fixed inside most drawings. A `fill` from the caller reaches only shapes that
 * set none themselves and have no group around them that does.
 */
const NAVY = '#214356';
const ACCENT = '#0094C1';
const RED = '#E01F1F';
const DARK = '#333';
/**
 * The last two digits are the opacity: hex 70 is 112 of 255, about 44%, so the background shows
 * through.
 */
const GREYED = '#2E434D70';

/**
 * Each icon takes the props of `Svg`, so callers can swap one icon for another without other
 * changes.
 */
export type SvgIcon = (props: SvgProps) => ReactNode;

/** Without this, a browser would shrink an icon beside a long name. */
const KEPT = {flexShrink: 0};

/** The caller's props replace the defaults. Width and height scale the whole drawing. */
function icon(width: number, height: number, drawing: ReactNode, area = `0 0 ${width} ${height}`): SvgIcon {
  // The drawing is built once and shared by all uses, but the size is worked out at each draw. A
  // width or height from the caller comes after `size` and is used as given, without `enlarged`.
  // The style is merged instead of replaced, so `KEPT` holds unless the caller sets `flexShrink`
  // too.
  return function DrawnIcon(props) {
    const size = {width: enlarged(width), height: enlarged(height)};
    return (
      <Svg {...size} viewBox={area} fill="#000" {...props} style={[KEPT, props.style]}>
        {drawing}
      </Svg>
    );
  };
}

/**
 * For line drawings. Without `fill: 'none'`, closed shapes such as circles would inherit the black
 * fill that `icon` sets on the whole picture.
 */
const round = {fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round'} as const;

// --- fold, edit, menu ---

const toggle = {...round, stroke: ACCENT, strokeWidth: 2};

/**
 * With half of the stroke, the circle reaches 10 units from the centre at 11, so one unit stays
 * free on each side and nothing is cut off.
 */
export const PlusIcon = icon(
  22,
  22,
  <G {...toggle}>
    <Circle cx={11} cy={11} r={9} />
    <Path d="M11 7v8M7 11h8" />
  </G>,
);

/**
 * The same circle and bar as in `PlusIcon`. If one takes the place of the other, only the upright
 * line comes or goes.
 */
export const MinusIcon = icon(
  22,
  22,
  <G {...toggle}>
    <Circle cx={11} cy={11} r={9} />
    <Path d="M7 11h8" />
  </G>,
);

/**
 * The dot of the "i" is a line only 0.1 long. Its round ends make it a dot about 1.8 wide; with
 * flat ends it would hardly be seen.
 */
export const InfoIcon = icon(
  14,
  14,
  <G {...round} stroke={ACCENT}>
    <Circle cx={7} cy={7} r={6.3} strokeWidth={1.2} />
    <Path d="M7 4v.1M7 6.5v3.7" strokeWidth={1.8} />
  </G>,
);

/**
 * The outline of the sheet stays open at the top right, where the pen lies across it.
 */
export const EditButtonIcon = icon(
  13,
  14,
  <G {...round} stroke={ACCENT} strokeWidth={1.1}>
    <Path d="M6.2 2.7H1.9A1.2 1.2 0 0 0 .7 3.9v8a1.2 1.2 0 0 0 1.2 1.2h8a1.2 1.2 0 0 0 1.2-1.2V7.8" />
    <Path d="M10.2 1.1l1.8 1.8-5.9 5.9-2.4.6.6-2.4z" />
  </G>,
);

/**
 * `lines` is path data on the 30 by 30 area. The frame starts at 1.5 and its stroke adds 0.75
 * outside, so it ends within the picture.
 */
const framed = (stroke: string, lines: string): SvgIcon =>
  icon(
    30,
    30,
    <G fill="none" stroke={stroke} strokeWidth={1.5}>
      <Rect x={1.5} y={1.5} width={27} height={27} rx={3} />
      <Path d={lines} />
    </G>,
  );

/**
 * Three lines from 8 to 22, centred on 15 like the frame. Both menu icons share them and differ
 * only in colour.
 */
const MENU = 'M8 10h14M8 15h14M8 20h14';
export const HamburgerIcon = framed(ACCENT, MENU);
export const DisabledHamburgerIcon = framed(GREYED, MENU);
export const HamburgerCloseIcon = framed(ACCENT, 'M9.5 9.5l11 11M20.5 9.5l-11 11');

// --- tabs of a code, each with its twin for the tab that is open ---

const team = (fill: string): SvgIcon =>
  icon(
    26,
    26,
    <G fill={fill}>
      <Circle cx={13} cy={8.2} r={3.8} />
      <Path d="M5.9 21.6c0-4.5 3-7.8 7.1-7.8s7.1 3.3 7.1 7.8c0 .5-.4.9-.9.9H6.8a.9.9 0 0 1-.9-.9z" />
      <Circle cx={4.9} cy={10.2} r={2.5} />
      <Path d="M1 19c0-3.2 1.7-5.3 4.1-5.3.9 0 1.7.3 2.4.8-1.7 1.3-2.8 3.2-3.2 5.3H1.8A.8.8 0 0 1 1 19z" />
      <Circle cx={21.1} cy={10.2} r={2.5} />
      <Path d="M25 19c0-3.2-1.7-5.3-4.1-5.3-.9 0-1.7.3-2.4.8 1.7 1.3 2.8 3.2 3.2 5.3h2.5a.8.8 0 0 0 .8-.8z" />
    </G>,
  );
/**
 * Both twins come from one function, so the shape can't shift when the tab opens. Change the
 * drawing there, never in one twin.
 */
export const FooterTeamIcon = team(NAVY);
export const FooterTeamActiveIcon = team(ACCENT);

/**
 * The dial is two circles around (13, 15.1) with radii 9.3 and 7.3. The even-odd rule leaves the
 * inner one empty, which gives a ring 2 units wide with room for the hand.
 */
const stopwatch = (fill: string): SvgIcon =>
  icon(
    26,
    26,
    <G fill={fill}>
      <Rect x={10} y={1.5} width={6} height={2.4} rx={1.2} />
      <Rect x={12} y={3.2} width={2} height={3.6} />
      <Path
        fillRule="evenodd"
        d="M13 5.8a9.3 9.3 0 1 1 0 18.6 9.3 9.3 0 0 1 0-18.6zm0 2a7.3 7.3 0 1 0 0 14.6 7.3 7.3 0 0 0 0-14.6z"
      />
      <Rect x={12} y={9.6} width={2} height={6.5} rx={1} />
      <Path d="M20.3 5.1l2.5 2.5a.8.8 0 0 1 0 1.2l-.6.6-3.7-3.7.6-.6a.8.8 0 0 1 1.2 0z" />
    </G>,
  );
export const FooterCBIcon = stopwatch(NAVY);
export const FooterCBActiveIcon = stopwatch(ACCENT);

/**
 * One path with three shapes. By the even-odd rule the two inside the outline are holes: the paper
 * and the small triangle of the folded corner. The background shows through them.
 */
const page = (fill: string): SvgIcon =>
  icon(
    26,
    26,
    <Path
      fill={fill}
      fillRule="evenodd"
      d="M7 2h8.9L21.5 7.6V22a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2zm0 2v18h12.5V9.4h-5.4V4zm9.1 1v2.4h2.4z"
    />,
  );
export const FooterDocIcon = page(NAVY);
export const FooterDocActiveIcon = page(ACCENT);

/**
 * The bubble is an outline with a hole, as in `page`, and the two bars stand in that hole as lines
 * of text.
 */
export const FooterCommentIcon = icon(
  26,
  26,
  <G fill={NAVY}>
    <Path
      fillRule="evenodd"
      d="M4 3h18a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H11l-5.3 4.4a.4.4 0 0 1-.7-.3V19H4a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zm0 2v12h3v2.6l3.2-2.6H22V5z"
    />
    <Rect x={6.5} y={7.8} width={13} height={2} rx={1} />
    <Rect x={6.5} y={12} width={8} height={2} rx={1} />
  </G>,
);

// --- patient ---

export const ProfileIcon = icon(
  28,
  28,
  <>
    <Rect width={28} height={28} rx={4} fill={NAVY} />
    <G fill="#FFF">
      <Circle cx={14} cy={6.4} r={2.7} />
      <Path d="M11 10.2h6a2.3 2.3 0 0 1 2.3 2.3v5.2a1 1 0 0 1-2 0v-4.4h-.5v10.3a1.2 1.2 0 0 1-2.4 0v-5.4h-.8v5.4a1.2 1.2 0 0 1-2.4 0V13.3h-.5v4.4a1 1 0 0 1-2 0v-5.2a2.3 2.3 0 0 1 2.3-2.3z" />
    </G>
  </>,
);

/** The square takes the patient's tape colour from the caller. */
export const PALSIcon = icon(
  28,
  28,
  <>
    <Rect width={28} height={28} rx={4} />
    <Circle cx={14} cy={7.4} r={3.2} fill="#FFF" />
    <Path
      fill="#FFF"
      stroke="#FFF"
      strokeWidth={1.2}
      strokeLinejoin="round"
      d="M6.7 11l4.8 1.6h5l4.8-1.6.7 1.9-4.7 2.3v2.5l2.6 5-1.9 1-4-5.6-4 5.6-1.9-1 2.6-5v-2.5L6 12.9z"
    />
  </>,
);

/**
 * Outlines only, so a `fill` from the caller has no effect here, unlike in `PALSIcon`. The frame
 * starts at 0.75 with a stroke of 1.5, so it fills the 30 units exactly from edge to edge.
 */
export const PALSWhiteIcon = icon(
  30,
  30,
  <G fill="none" stroke={DARK} strokeWidth={1.5} strokeLinejoin="round">
    <Rect x={0.75} y={0.75} width={28.5} height={28.5} rx={4} />
    <Circle cx={15} cy={7.9} r={3} />
    <Path d="M7.9 11.6l4.5 1.7h5.2l4.5-1.7.9 2.1-4.6 2.3v2.4l2.6 5-2.1 1.1-3.9-5.5-3.9 5.5L9 23.4l2.6-5V16L7 13.7z" />
  </G>,
);

// --- notices, photos ---

export const CameraIcon = icon(
  20,
  17,
  <G {...round} stroke={ACCENT}>
    <Path d="M5 2.5L6 .8h4l1 1.7h3a1.3 1.3 0 0 1 1.3 1.3v7a1.3 1.3 0 0 1-1.3 1.3H2A1.3 1.3 0 0 1 .7 10.8v-7A1.3 1.3 0 0 1 2 2.5z" />
    <Circle cx={8} cy={7.1} r={2.6} />
  </G>,
  '0 0 16 13',
);

/**
 * Drawn on a grid of 24 units and shown on 30 points, so one unit is 1.25 points. Coordinates here
 * belong to the grid, not to the size.
 */
export const AlertIcon = icon(
  30,
  30,
  <G fill={ACCENT}>
    <Path d="M12 2.6c.8 0 1.4.6 1.4 1.4v.5a5.8 5.8 0 0 1 4.3 5.6v4.2l1.8 2.3c.5.6 0 1.5-.7 1.5H5.2c-.8 0-1.2-.9-.7-1.5l1.8-2.3v-4.2a5.8 5.8 0 0 1 4.3-5.6V4c0-.8.6-1.4 1.4-1.4z" />
    <Path d="M9.6 19.3h4.8a2.4 2.4 0 0 1-4.8 0z" />
  </G>,
  '0 0 24 24',
);

// --- large pictures of the code screens ---

export const RoscIcon = icon(
  93,
  82,
  <G fill={RED} stroke={RED} strokeLinecap="round" strokeLinejoin="round">
    <Path
      fill="none"
      strokeWidth={4}
      d="M77.5 33.5C79 30.6 79.5 28 79.5 25 79.5 13 71 4.5 60.5 4.5c-8 0-14.5 4.5-18.5 11.5-4-7-10.5-11.5-18.5-11.5C13 4.5 4.5 13 4.5 25c0 19.5 17 34 37.5 52 13.5-11.8 25.5-22.2 32-33"
    />
    <Path fill="none" strokeWidth={4} d="M15 39h14l6.5-14 9.5 30 7-20 3.5 4H84" />
    <Circle cx={87} cy={39} r={4.5} stroke="none" />
  </G>,
);

/**
 * The left half of `RespIcon`, in the coordinates of that picture. It has to stay left of the
 * middle at 47, or it would overlap its mirror image.
 */
const lung = (
  <G fill="none" stroke={RED} strokeWidth={3} strokeLinecap="round" strokeLinejoin="round">
    <Path d="M38.5 39V27c0-7-3-11-7.5-11-6 0-11 6-16 16.5C8.5 46 4 59 4 70.5c0 8 4.5 11.5 10.5 9.5l16-5.5c5.5-2 8-5 8-10.5V51" />
    <Path d="M45 32.5L28 45.5 17.5 49.5M28 45.5L26 58.5 16 67M26 58.5l5 7M22.5 47.7L15 58" />
  </G>
);

/**
 * The second lung is the first one mirrored: x becomes 94 - x, so the edge at 38.5 lands on 55.5.
 * The bars between them run from 41 to 53, around the same middle. A new width needs a new shift.
 * The bars are 4 high and start 6 apart, which leaves gaps of 2.
 */
export const RespIcon = icon(
  94,
  85,
  <>
    <G fill={RED}>
      {[2, 8, 14, 20, 26].map((top) => (
        <Rect key={top} x={41} y={top} width={12} height={4} rx={2} />
      ))}
    </G>
    {lung}
    <G transform="translate(94 0) scale(-1 1)">{lung}</G>
  </>,
);

/**
 * The arc starts at the top and runs clockwise around (21.5, 21.5) with radius 17. It stops at the
 * upper left, so the dial stays open between there and the top. The last part of the path is the
 * hand, from the centre to (13.5, 13.5).
 */
export const StartCompressionsIcon = icon(
  43,
  42,
  <Path
    {...round}
    stroke={NAVY}
    strokeWidth={4}
    d="M21.5 4.5a17 17 0 1 1-13.9 7.2M21.5 4.5v7M21.5 21.5l-8-8"
  />,
);

// --- sections of the event document ---

const section = (glyph: ReactNode): SvgIcon =>
  icon(
    20,
    20,
    <>
      <Rect width={20} height={20} rx={3} fill={NAVY} />
      {glyph}
    </>,
  );
/**
 * Has no stroke width, so each glyph must choose one that suits its detail.
 */
const white = {...round, stroke: '#FFF'};

export const NotesIcon = section(<Path {...white} strokeWidth={2} d="M5 7.5h10M5 12.5h6" />);
export const TotalsIcon = section(<Path {...white} strokeWidth={2} d="M10 5v10M5 10h10" />);
/**
 * After `z` the pen is back at the start of the outline, (11.7, 3.2). From there `V6h2.8` draws
 * the folded corner, and the three lines of text follow.
 */
export const PreDocIcon = section(
  <Path
    {...white}
    strokeWidth={1.2}
    d="M11.7 3.2H6.5a1 1 0 0 0-1 1v11.6a1 1 0 0 0 1 1h7a1 1 0 0 0 1-1V6zV6h2.8M7.7 8.7h4.6M7.7 11.2h4.6M7.7 13.7h4.6"
  />,
);
/**
 * Three ticks, 5 units apart, each with a line beside it.
 */
export const PostCodeIcon = section(
  <Path
    {...white}
    strokeWidth={1.4}
    d="M4 5.2l1.1 1.1 1.9-2.1M4 10.2l1.1 1.1L7 9.2M4 15.2l1.1 1.1L7 14.2M9.8 5.5h6M9.8 10.5h6M9.8 15.5h6"
  />,
);
/**
 * Top and height of each bar add up to 16, so all three stand on one line. If one changes, both
 * numbers must.
 */
export const InitialAssessmentIcon = section(
  <G fill="#FFF">
    <Rect x={4.3} y={7.5} width={3} height={8.5} rx={0.8} />
    <Rect x={8.5} y={4} width={3} height={12} rx={0.8} />
    <Rect x={12.7} y={10.5} width={3} height={5.5} rx={0.8} />
  </G>,
);
/**
 * The arc goes the long way round, counterclockwise through the bottom, and ends at (12.6, 5.3),
 * where the two strokes of the arrowhead meet.
 */
export const CycleIcon = section(
  <Path {...white} strokeWidth={1.5} d="M7.4 5.3a5.6 5.6 0 1 0 5.2 0M13.6 8.2l-1-2.9 2.9-.9" />,
);
export const OutcomeIcon = section(<Path {...white} strokeWidth={2.2} d="M5 10.5l3.3 3.3L15 6.8" />);

/**
 * Titles must match exactly, capitals included. A section that gets a new title falls back to
 * `NotesIcon` until it is entered here.
 */
const sectionIcons: Record<string, SvgIcon> = {
  'Post-Resuscitation Checklist': PostCodeIcon,
  'Initial Assessment': InitialAssessmentIcon,
  'Pre-Doc Interventions': PreDocIcon,
  'Pre-Documentation Interventions': PreDocIcon,
  Totals: TotalsIcon,
  Outcome: OutcomeIcon,
};

/** The icon component of a document section, by its title; sections of the cycles are numbered. */
export function getSectionIcon(title: string): SvgIcon {
  // Asked first, and by a part of the title, so "Cycle 3" needs no entry in the table.
  // "Post-Resuscitation Checklist" doesn't contain "Post-Resuscitation Care" and goes on to the
  // table.
  if (title.includes('Cycle') || title.includes('Post-Resuscitation Care')) return CycleIcon;
  // Only own keys count. A plain lookup of a title such as "constructor" would find what every
  // object inherits, and not an icon.
  return Object.hasOwn(sectionIcons, title) ? sectionIcons[title]! : NotesIcon;
}
