import {Children, type ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles, enlarged, isTablet} from '@/platform/sizes';
import {Space} from '@/ui/theme';
import {useSideways} from '@/ui/useLowWindow';

interface ColumnsProps {
  /** The least width of a row. */
  width: number;
  children: ReactNode;
}

/** A list that puts its rows side by side if there is room, so that more of them are visible. */
export function Columns({width, children}: ColumnsProps) {
  const hasRoom = useSideways() || isTablet;
  if (!hasRoom) return <View style={styles.list}>{children}</View>;
  const cell = {flexGrow: 1, flexBasis: enlarged(width)};
  return (
    <View style={[styles.list, styles.columns]}>
      {Children.map(children, (row) => (
        <View style={cell}>{row}</View>
      ))}
      {/* fills up the last row */}
      <View style={cell} />
      <View style={cell} />
    </View>
  );
}

const styles = createStyles({
  list: {gap: Space.s},
  columns: {flexDirection: 'row', flexWrap: 'wrap'},
});
