/*
 * Draws an information button that opens the Glasgow Coma Scale as a table over the page. Whether
 * the table is open is known only to the button's component, and nothing is written to the store.
 * The table gets one function for closing and draws its rows from constants, block by block, with
 * one component for the heading and the scores alike.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {GcsTables, TEXT} from '@/scenariomodel/constants';
import {CloseButton} from '@/ui/CloseButton';
import {FadeIn} from '@/ui/FadeIn';
import {asTitle} from '@/ui/headings';
import {Icon} from '@/ui/icons/Icon';
import {Layer} from '@/ui/Layer';
import {ScrollPage} from '@/ui/ScrollPage';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

/** Opens the whole scale, where a response can be looked up. */
export function ComaScaleInfo() {
  // The table is mounted only while this is true, so each opening starts afresh, with its fade and
  // at the top of the list.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Touchable
        aria-label={`About the ${TEXT.GLASGOW_COMA_SCALE}`}
        onPress={() => setOpen(true)}
        style={styles.icon}
      >
        <Icon name="information-circle-outline" size={28} color={Colors.lightBlue} />
      </Touchable>
      {isOpen && <ComaScaleTable onClose={() => setOpen(false)} />}
    </>
  );
}

const {tableHead, tableData1, tableData2, tableData3, tableData4} = GcsTables;

/**
 * The way back of the layer and the close button share onClose, so both leave the same state
 * behind.
 */
function ComaScaleTable({onClose}: {onClose: () => void}) {
  return (
    <Layer title={TEXT.GLASGOW_COMA_SCALE} onBack={onClose}>
      <FadeIn delay={0} duration={150} style={styles.window}>
        <View style={styles.panel}>
          <View style={styles.top}>
            <Text {...asTitle} style={styles.title}>
              {TEXT.GLASGOW_COMA_SCALE}
            </Text>
            <CloseButton onPress={onClose} />
          </View>
          <ScrollPage>
            <Rows rows={[tableHead]} isPale />
            <Rows rows={tableData1} />
            <Rows rows={tableData2} />
            <Rows rows={tableData3} />
            <Rows rows={tableData4} isPale />
          </ScrollPage>
        </View>
      </FadeIn>
    </Layer>
  );
}

/**
 * Takes a list of rows, which is why the single heading row is wrapped in a list by the caller.
 * The response serves as the key, so no two rows of one block may have the same response. The
 * columns line up across the separate blocks because the metric has 30% of the width and the score
 * 20% in each of them, while the response takes what is left.
 */
const Rows = ({rows, isPale}: {rows: readonly (readonly string[])[]; isPale?: boolean}) => (
  <View style={[styles.block, isPale && styles.pale]}>
    {rows.map(([metric, response, score]) => (
      <View key={response} style={styles.row}>
        <Text style={[styles.strong, styles.metric]}>{metric}</Text>
        <Text style={styles.response}>{response}</Text>
        <Text style={[styles.strong, styles.score]}>{score}</Text>
      </View>
    ))}
  </View>
);

/**
 * The panel may shrink, so on a low window the table scrolls inside it and the title with its
 * close button stays in view. Hiding the overflow cuts the pale last block to the rounded corners.
 * The window's colour is half transparent, which leaves the page visible behind the panel.
 */
const styles = createStyles({
  icon: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  window: {flex: 1, justifyContent: 'center', padding: Space.m, backgroundColor: 'rgba(31, 67, 87, 0.5)'},
  panel: {
    width: '100%',
    maxWidth: Metrics.columnWidth,
    flexShrink: 1,
    alignSelf: 'center',
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: Colors.white,
  },
  top: {flexDirection: 'row', alignItems: 'center', paddingLeft: Space.m, paddingVertical: Space.xs},
  title: {...Type.heading, flex: 1, color: Colors.navyBlue},
  block: {
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    borderTopWidth: 1,
    borderTopColor: '#00C2FF',
  },
  pale: {backgroundColor: '#E7F3FA'},
  row: {flexDirection: 'row', gap: Space.s, paddingVertical: 2},
  strong: {...Type.note, fontWeight: '700', color: Colors.navyBlue},
  metric: {width: '30%'},
  response: {...Type.note, flex: 1, color: '#5C7887'},
  score: {width: '20%', textAlign: 'center'},
});
