/** Every picture that ships with the app. Rhythm pictures are named by the `image` of a protocol's option. */
import type {ImageSourcePropType} from 'react-native';

/**
 * The bundler resolves each `require` when the app is built, so a path must be written out as a
 * plain string and its file must exist. It can't be put together from a key at run time. The keys
 * are what other code and the protocols use: a file can be renamed here alone, but a new key for a
 * rhythm must also be changed in the protocols that name it. `satisfies` keeps the exact keys for
 * `ImageKey`; a type annotation would widen them to any string.
 */
export const Images = {
  lightbluewhitelogo: require('@/assets/images/LightBlueAndWhiteLogo.png'),
  morvanehorizontalalphalogo: require('@/assets/images/horizontalLogo.png'),
  headerBarLogo: require('@/assets/images/headerBarLogo.png'),
  notification: require('@/assets/images/notification.png'),
  noNotification: require('@/assets/images/no-notification.png'),
  chevronLeft: require('@/assets/images/chevronLeft.png'),
  chevronright: require('@/assets/images/chevron-right.png'),
  homeBtn2x: require('@/assets/images/home_btn-2x.png'),

  codeblueIcon: require('@/assets/images/icon-code-blue.png'),
  sepsisIcon: require('@/assets/images/icon-sepsis.png'),
  strokeIcon: require('@/assets/images/icon-stroke.png'),
  heartattackIcon: require('@/assets/images/icon-heartattack.png'),
  roscIcon: require('@/assets/images/roscHeartbeat.png'),

  haspulse: require('@/assets/images/haspulse.png'),
  vfib: require('@/assets/images/vfib-new.png'),
  vtach: require('@/assets/images/vtach-new.png'),
  pea: require('@/assets/images/pea-new.png'),
  asystole: require('@/assets/images/asystole-new.png'),

  cbcirclecheck: require('@/assets/images/cb-circle-check-clear-high.png'),
  cbcirclecheckdarkblue: require('@/assets/images/cb-circle-check-dark-blue-high.png'),
  cbcirclechecksolid: require('@/assets/images/cb-circle-solid-clear-high.png'),
  folderCheck: require('@/assets/images/folder-check.png'),
  folderUncheck: require('@/assets/images/folder-uncheck.png'),
  faceId: require('@/assets/images/faceid.png'),

  welcomeOne: require('@/assets/images/Welcome1.png'),
  welcomeTwo: require('@/assets/images/Welcome2.png'),
  welcomeThree: require('@/assets/images/Welcome3.png'),
  welcomeFour: require('@/assets/images/Welcome4.png'),
  welcomeFive: require('@/assets/images/Welcome5.png'),

  spinLoaderBlue: require('@/assets/images/spinLoaderBlue.gif'),
  spinLoaderWhite: require('@/assets/images/spinLoaderWhite.gif'),
  loadingColorFill: require('@/assets/images/loadingColorFill.gif'),
} satisfies Record<string, ImageSourcePropType>;

/**
 * Follows the table by itself. It guards only names written in code: one that arrives as data can
 * still be missing, and the lookup then gives undefined.
 */
export type ImageKey = keyof typeof Images;
