/*
 * Draws a centred heading. The `asTitle` props are spread first, so the `style` given here would
 * replace one among them.
 */
import {createStyles} from '@/platform/sizes';
import {asTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** What a screen of a code asks. */
export const CodeTitle = ({text}: {text?: string}) => (
  <Text {...asTitle} style={styles.title}>
    {text}
  </Text>
);

const styles = createStyles({
  title: {...Type.title, marginBottom: Space.m, textAlign: 'center', color: Colors.navyBlue},
});
