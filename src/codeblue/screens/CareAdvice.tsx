import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {asTitle} from '@/ui/headings';
import type {SvgIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useLowWindow} from '@/ui/useLowWindow';

interface CareAdviceProps {
  icon: SvgIcon;
  title: string;
  /** What the team should watch or do, in order. */
  lines: readonly string[];
  /** For screens that also ask a question. */
  isShort?: boolean;
}

/** Care advice for a patient with a pulse. */
export function CareAdvice({icon: Picture, title, lines, isShort: isShared = false}: CareAdviceProps) {
  const isLow = useLowWindow();
  const isShort = isShared || isLow;
  return (
    <View style={styles.advice}>
      {!isShort && <Picture />}
      <Text {...asTitle} style={[styles.title, isShort && styles.shortTitle]}>
        {title}
      </Text>
      <View style={styles.bar} />
      <View style={isShared ? styles.row : styles.lines}>
        {lines.map((line) => (
          <Text key={line} style={[styles.line, isShared && styles.shortLine]}>
            {line}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = createStyles({
  advice: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: Space.s},
  title: {fontSize: 22, lineHeight: 28, fontWeight: '700', textAlign: 'center', color: Colors.navyBlue},
  // on one line, so that a small phone shows the whole question
  shortTitle: {fontSize: 18, lineHeight: 24},
  bar: {width: 38.25, height: 2.78, backgroundColor: '#E01F1F'},
  lines: {gap: Space.m, paddingTop: Space.xs},
  row: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: Space.m},
  line: {...Type.body, fontWeight: '600', textAlign: 'center', color: Colors.navyBlue},
  shortLine: Type.note,
});
