/*
 * Sets links in a centred row with a thin line between neighbours, and lets the caller add
 * something of its own at the end.
 */
import {Fragment, type ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Colors, Space} from '@/ui/theme';

interface LinkRowProps {
  /**
   * The text is also the key, so no two links in a row may share one.
   */
  links: readonly {text: string; onPress: () => unknown}[];
  /** Follows the links. */
  children?: ReactNode;
}

/** Small ways out of a screen, side by side. */
export function LinkRow({links, children}: LinkRowProps) {
  // The first link gets no line before it: two links make one line, and children add a second. All
  // the children together count as one item.
  return (
    <View style={styles.row}>
      {links.map(({text, onPress}, place) => (
        <Fragment key={text}>
          {place > 0 && <View style={styles.divider} />}
          <Button kind="link" text={text} onPress={onPress} />
        </Fragment>
      ))}
      {children && <View style={styles.divider} />}
      {children}
    </View>
  );
}

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: Space.m},
  divider: {width: 1, height: 20, backgroundColor: Colors.dividersLight},
});
