import {Image, View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Images} from './images';
import {Text} from './Text';
import {Colors, Type} from './theme';

interface LoadingIndicatorProps {
  /**
   * The flags are checked in the order button, modal button, email button, and the first one set
   * wins. With none set, the page version is drawn.
   */
  isButton?: boolean;
  isModalButton?: boolean;
  isEmailButton?: boolean;
  /** Says what is going on. */
  text?: string;
  /** The style of the button that this replaces. */
  style?: StyleProp<ViewStyle>;
}

/** Shows that work goes on: in place of the button that started it, or alone in the middle of a page. */
export function LoadingIndicator({
  isButton,
  isModalButton,
  isEmailButton,
  text,
  style,
}: LoadingIndicatorProps) {
  // `style` is used only in this case. `text` counts here and on the page, and the other two
  // buttons have fixed words.
  if (isButton) return <BusyButton look={button} text={text ?? 'LOADING...'} style={style} />;
  if (isModalButton) return <BusyButton look={modalButton} text="LOADING..." />;
  if (isEmailButton) return <BusyButton look={emailButton} text="Sending..." />;
  return (
    <View style={page.column} role="progressbar" aria-label={text ?? 'Loading...'}>
      <Image source={Images.loadingColorFill} style={page.picture} />
      <Text style={page.text}>{text ?? 'Loading...'}</Text>
    </View>
  );
}

/**
 * `BusyButton` reads the keys `button`, `row`, `column`, `frame`, `picture` and `text`, so a
 * further look needs all six.
 */
type Look = typeof button | typeof modalButton | typeof emailButton;

/**
 * `style` comes after the look's own button style and overrides it where both set the same
 * property.
 */
function BusyButton({look, text, style}: {look: Look; text: string; style?: StyleProp<ViewStyle>}) {
  return (
    <View style={[look.button, style]} role="progressbar" aria-label={text}>
      <View style={look.row}>
        <View style={look.column}>
          <View style={look.frame}>
            <Image source={Images.spinLoaderBlue} style={look.picture} />
          </View>
        </View>
        <Text style={look.text}>{text}</Text>
      </View>
    </View>
  );
}

/**
 * `as const` keeps 'row' and 'center' as literal types. As plain strings they wouldn't fit the
 * style types when spread into the sheets below.
 */
const row = {flexDirection: 'row', alignItems: 'center'} as const;
const column = {alignItems: 'center'} as const;
/**
 * A white circle that clips its picture: the radius is half the side, so 27 gives 13.5. It must
 * stand above the sheets, because they call it while the module loads.
 */
const frame = (size: number) =>
  ({
    width: size,
    height: size,
    borderRadius: size / 2,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.white,
  }) as const;

/**
 * The border takes 1 from each side of the 27 wide frame, which leaves exactly the 25 of the
 * picture.
 */
const button = createStyles({
  button: {
    minHeight: 54,
    borderRadius: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.lightBlueDisabled,
  },
  row,
  column,
  frame: {...frame(27), borderWidth: 1, borderColor: Colors.lightBlueDisabled},
  picture: {width: 25, height: 25},
  // dark, because white can't be read on this blue
  text: {marginLeft: 12, color: Colors.navigationBackground, fontSize: 18, fontWeight: '600'},
});

/**
 * The row has a fixed width of 200, the same as the button's maximum.
 */
const modalButton = createStyles({
  button: {
    maxWidth: 200,
    alignSelf: 'flex-end',
    marginHorizontal: 5,
    marginTop: 30,
    paddingVertical: 5,
    backgroundColor: Colors.lightBlueDisabled,
  },
  row: {...row, width: 200},
  column: {...column, width: 40},
  frame: frame(27),
  picture: {width: 20, height: 20},
  text: {
    width: 100,
    textAlign: 'center',
    color: Colors.navigationBackground,
    fontSize: 16,
    fontWeight: '500',
  },
});

const emailButton = createStyles({
  button: {
    minHeight: 54,
    borderRadius: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#0094C1',
  },
  row: {...row, width: 250},
  column: {...column, width: 100},
  frame: frame(25),
  picture: {width: 25, height: 25},
  text: {...Type.onBlue, textAlign: 'center', color: Colors.white},
});

const page = createStyles({
  column: {width: '100%', maxWidth: 500, alignSelf: 'center', alignItems: 'center'},
  picture: {width: 50, height: 50, marginTop: 10},
  text: {paddingLeft: 15, color: Colors.redBackground, fontSize: 24, fontWeight: '100'},
});
