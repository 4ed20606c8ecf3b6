/** A browser takes the on-screen keyboard from the height of the window, but not from that of the page. */
export const isSideways: typeof import('./sideways').isSideways = ({width, height}) =>
  width > height && width > document.documentElement.clientHeight;
