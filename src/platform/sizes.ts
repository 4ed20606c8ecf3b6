/**
 * The screens are drawn for a phone. A tablet lies further away and has more room, so it shows all that is read and
 * pressed larger: whatever fits on a phone fits on it, held upright and sideways.
 */
import {Dimensions, StyleSheet, useWindowDimensions} from 'react-native';

/** The height of the phone that the screens are drawn for. */
const PHONE_HEIGHT = 844;
const TABLET_FROM = 600;
const LARGEST = 1.6;

const {width, height} = Dimensions.get('window');
const [shorter, longer] = [width, height].sort((one, other) => one - other) as [number, number];

export const isTablet = shorter >= TABLET_FROM;
/** Turning it changes nothing. */
const scale = isTablet ? Math.min(LARGEST, Math.max(1, longer / PHONE_HEIGHT)) : 1;

/** For a size that stands in no style sheet. */
export const enlarged = (size: number): number => size * scale;

/** In the sizes that the screens are drawn in. A tablet counts as held upright, however it was held at the start. */
export const windowAtStart = isTablet ? {width: shorter / scale, height: longer / scale} : {width, height};

/** The present one, in the same sizes. */
export function useWindow(): {width: number; height: number} {
  const window = useWindowDimensions();
  return {width: window.width / scale, height: window.height / scale};
}

const SIZE =
  /^(fontSize|lineHeight|letterSpacing|flexBasis|(min|max)?(w|W)idth|(min|max)?(h|H)eight|(padding|margin)\w*|\w*[gG]ap|top|left|right|bottom|border\w*Radius)$/;

const enlargedStyle = (style: object) =>
  Object.fromEntries(
    Object.entries(style).map(([name, value]) => [
      name,
      typeof value === 'number' && SIZE.test(name) ? enlarged(value) : value,
    ]),
  );

/** `StyleSheet.create` for a sheet in the sizes of a phone. */
export const createStyles: typeof StyleSheet.create =
  scale === 1
    ? StyleSheet.create
    : (sheet) =>
        StyleSheet.create(
          Object.fromEntries(
            Object.entries(sheet).map(([name, style]) => [name, enlargedStyle(style)]),
          ) as typeof sheet,
        );
