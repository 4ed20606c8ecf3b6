import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {asGroupTitle} from '@/ui/headings';
import {getSectionIcon, MinusIcon, PlusIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface SectionBarProps {
  /** It also chooses the symbol. */
  title: string;
  isOpen: boolean;
  /** A press anywhere on the bar but "+ Add". */
  onToggle: () => void;
  /** Without it there is no "+ Add". */
  onAdd?: () => void;
}

/** The bar above a part of a document that can be folded away. */
export function SectionBar({title, isOpen, onToggle, onAdd}: SectionBarProps) {
  return (
    <View style={styles.bar}>
      <View {...asGroupTitle}>
        <Touchable
          aria-label={title}
          aria-expanded={isOpen}
          testID={`section-${title}`}
          reach="none"
          onPress={onToggle}
          style={styles.toggle}
        >
          {getSectionIcon(title)({})}
          <Text style={styles.title}>{title}</Text>
          {onAdd && <View style={styles.addRoom} />}
          {isOpen ? <MinusIcon /> : <PlusIcon />}
        </Touchable>
      </View>
      {onAdd && (
        <Touchable aria-label={`Add to ${title}`} testID={`add-${title}`} onPress={onAdd} style={styles.add}>
          <Text style={styles.addText}>+ Add</Text>
        </Touchable>
      )}
    </View>
  );
}

const ADD_WIDTH = 64;
const SYMBOL_WIDTH = 22;

const styles = createStyles({
  bar: {
    justifyContent: 'center',
    backgroundColor: '#E3F3FA',
    borderWidth: 1,
    borderColor: '#B5DDED',
    borderRadius: 4,
  },
  toggle: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
  },
  title: {...Type.body, flex: 1, fontWeight: '600', color: Colors.navigationBackground},
  // beside the bar's own press, not in it: a button in a button is none to a screen reader
  addRoom: {width: ADD_WIDTH},
  add: {
    position: 'absolute',
    right: Space.m + SYMBOL_WIDTH + Space.m,
    width: ADD_WIDTH,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.blueBase,
    borderRadius: 4,
    backgroundColor: Colors.white,
  },
  addText: {...Type.note, fontWeight: '700', color: Colors.blueBase},
});
