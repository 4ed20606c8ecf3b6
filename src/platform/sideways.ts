/**
 * Tells a wide area from an upright one; a square counts as upright.
 */
interface Size {
  width: number;
  height: number;
}

export const isSideways = ({width, height}: Size): boolean => width > height;
