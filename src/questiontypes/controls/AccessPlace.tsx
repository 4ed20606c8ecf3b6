/** A vascular access or an airway in its list. Only one is open at a time, and in it only one group of choices. */
import {useState, type ReactNode, type Ref} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {MinusIcon, PlusIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {useComesIntoSight} from '@/ui/sight';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {RadioRow} from './RadioRow';
import {Settling} from '@/ui/Settling';

export function useOpenPlace() {
  const [place, setPlace] = useState<number | null>(null);
  const [group, setGroup] = useState<number | null>(null);
  return {
    place,
    setPlace,
    group,
    setGroup,
    /** Opens a new place, or none. */
    startAt(start: number | null) {
      setPlace(start);
      setGroup(null);
    },
  };
}

interface AccessPlaceProps {
  title: string;
  isOpen: boolean;
  onToggle: () => void;
  openGroup: number | null;
  testID: string;
  /** The groups of the place. */
  children: ReactNode;
}

export const AccessPlace = ({title, isOpen, onToggle, openGroup, testID, children}: AccessPlaceProps) => (
  <View style={styles.place}>
    <Touchable
      aria-label={title}
      aria-expanded={isOpen}
      testID={testID}
      onPress={onToggle}
      reach="none"
      style={styles.head}
    >
      <Text style={[styles.title, styles.besideSign]}>{title}</Text>
      {isOpen ? <MinusIcon /> : <PlusIcon />}
    </Touchable>
    {isOpen && <Settling after={openGroup}>{children}</Settling>}
  </View>
);

interface AccessGroupProps {
  text: string;
  /** Another title, for while the group is open. */
  title?: string;
  options: readonly {option: number; text: string}[];
  /** The position and the text of the choice. */
  chosen: unknown;
  chosenText?: string;
  isOpen: boolean;
  onOpen: () => void;
  onChoose: (option: number) => void;
  /** Shown to the right of an option. */
  beside?: (option: number, text: string) => ReactNode;
  /** Each option adds its position. */
  testID: string;
}

/** A group in which one option can be chosen. It is one line until it is opened. */
export const AccessGroup = ({
  text,
  title = text,
  options,
  chosen,
  chosenText,
  isOpen,
  onOpen,
  onChoose,
  beside,
  testID,
}: AccessGroupProps) =>
  isOpen ? (
    <OpenedBlock title={title}>
      {options.map(({option, text: optionText}) => (
        <View key={option} style={styles.option}>
          <View style={styles.choice}>
            <RadioRow
              large
              text={optionText}
              selected={chosen === option}
              testID={`${testID}-${option}`}
              onPress={() => onChoose(option)}
            />
          </View>
          {beside?.(option, optionText)}
        </View>
      ))}
    </OpenedBlock>
  ) : (
    <AccessLine text={text} detail={chosenText} onPress={onOpen} testID={testID}>
      {chosenText === undefined && <Icon name="chevron-down" size={20} color={Colors.lightBlue} />}
    </AccessLine>
  );

interface AccessLineProps {
  text: string;
  detail?: string;
  onPress: () => void;
  testID: string;
  /** The arrow. */
  children: ReactNode;
}

/** The current choice, and the button to change it. */
export const AccessLine = ({text, detail, onPress, testID, children}: AccessLineProps) => (
  <Touchable
    aria-label={detail ? `${text}: ${detail}` : text}
    testID={testID}
    onPress={onPress}
    reach="none"
    style={styles.line}
  >
    <Text style={styles.text}>{text}</Text>
    <Text style={styles.detail}>{detail}</Text>
    {children}
  </Touchable>
);

interface AccessBlockProps {
  title: string;
  children: ReactNode;
  ref?: Ref<View>;
}

/** Options below their title. */
export const AccessBlock = ({title, children, ref}: AccessBlockProps) => (
  <View ref={ref} role="group" aria-label={title} style={styles.block}>
    <Text style={styles.title}>{title}</Text>
    {children}
  </View>
);

/**
 * Scrolls an opened group into view with its title. One long list of numbers follows another, and only the title tells
 * a depth from a size.
 */
const OpenedBlock = (props: AccessBlockProps) => <AccessBlock {...props} ref={useComesIntoSight()} />;

const row = {
  minHeight: Metrics.touchTarget,
  flexDirection: 'row',
  alignItems: 'center',
  gap: Space.s,
  paddingHorizontal: Space.m,
  paddingVertical: Space.s,
} as const;

const styles = createStyles({
  place: {
    overflow: 'hidden',
    borderRadius: 4,
    borderWidth: 1,
    borderColor: '#B5DDED',
    backgroundColor: Colors.white,
  },
  head: {...row, minHeight: 54, backgroundColor: '#E3F3FA'},
  title: {...Type.body, fontWeight: '700', color: Colors.navigationBackground},
  besideSign: {flex: 1},
  line: {...row, borderTopWidth: 1, borderColor: Colors.lightGrey},
  text: {...Type.body, color: Colors.navigationBackground},
  detail: {
    ...Type.body,
    flex: 1,
    fontWeight: '600',
    textAlign: 'right',
    color: Colors.navigationBackground,
  },
  block: {gap: Space.xs, padding: Space.m, borderTopWidth: 1, borderColor: Colors.lightGrey},
  option: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  choice: {flex: 1},
});
