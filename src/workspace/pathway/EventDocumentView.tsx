/*
 * Draws the document of an event as a list of sections, with the head and the actions above it and
 * a legend of owners below. The stored event is first worked out for the present time, then turned
 * into readable sections; the list, the legend and the actions all use that one result, so what is
 * shared matches what is on display. Which entries show their comments is kept here by id and
 * handed down to the rows. Headings fetch their total and their completion from the store
 * themselves.
 */
import {useCallback, useMemo, useState} from 'react';
import {SectionList, View} from 'react-native';

import {socketSubscribe} from '@/core/live/sharing';
import {dispatch} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {createStyles} from '@/platform/sizes';
import {eventAt} from '@/scenariomodel/outcomes';
import {readableDocument} from '@/scenariomodel/document/sharing';
import type {NavigationTarget} from '@/shell/routes';
import {asGroupTitle, asTitle} from '@/ui/headings';
import {Icon} from '@/ui/icons/Icon';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useClock} from '@/ui/useClock';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {DocumentHead} from '../document/DocumentHead';
import {EventActions} from './EventActions';
import {PathwayEntry} from './PathwayEntry';
import {bundleState, ownerLegend} from './readable';

interface EventDocumentViewProps {
  /** When the event was last brought up to date, in UTC. */
  lastUpdated: string;
  lastPage?: NavigationTarget;
  /**
   * Called from here only with true, to open the form; closing it is up to the parent.
   */
  setEmailDocumentModalVisible: (visible: boolean) => void;
}

/** The document of sepsis, a stroke or a heart attack. It scrolls by itself. */
export function EventDocumentView({
  lastUpdated,
  lastPage,
  setEmailDocumentModalVisible,
}: EventDocumentViewProps) {
  const stored = useSelector((state) => state.scenario);
  // The event depends on the time as well as on the store, so the document can change although
  // nobody has entered anything.
  const event = useClock(() => eventAt(stored, new Date()));
  // Built anew only when event is another object, so folding a comment doesn't build the document
  // again.
  const document = useMemo(() => readableDocument(event), [event]);
  useOnEntry(() => dispatch(socketSubscribe()));

  // Ids of the entries whose comments are shown. They are kept above the list because it unmounts
  // rows far outside the window, and state inside a row would be lost with them.
  const [unfolded, setUnfolded] = useState<readonly string[]>([]);
  // Working from the previous value needs no dependencies, so the rows get the same function at
  // every render. From ['3'], the id '5' gives ['3', '5'], and '3' gives an empty list.
  const fold = useCallback(
    (id: string) =>
      setUnfolded((before) => (before.includes(id) ? before.filter((one) => one !== id) : [...before, id])),
    [],
  );
  // Comes after the hooks, which React needs in the same order at every render. Without sections
  // the head, the actions and the legend are left out too.
  if (!document.length) {
    return (
      <Text {...asTitle} style={styles.empty}>
        No Event Data Present
      </Text>
    );
  }
  // The list redraws its rows only when its props change, and unfolding leaves the sections as
  // they are; extraData is what passes that change on. The place is part of each key, so two rows
  // of a section with the same id or text don't clash.
  return (
    <SectionList
      testID="EventDocument"
      sections={document}
      keyExtractor={(row, place) => `${row.id ?? row.text} ${place}`}
      extraData={unfolded}
      stickySectionHeadersEnabled={false}
      initialNumToRender={20}
      windowSize={9}
      maxToRenderPerBatch={40}
      updateCellsBatchingPeriod={16}
      contentContainerStyle={[ScreenStyles.wrapper, styles.content]}
      ListHeaderComponent={
        <View style={styles.head}>
          <DocumentHead lastUpdated={lastUpdated} />
          <EventActions
            document={document}
            lastPage={lastPage}
            openMail={() => setEmailDocumentModalVisible(true)}
          />
        </View>
      }
      renderSectionHeader={({section}) => <Heading title={section.text} />}
      renderItem={({item}) => (
        <PathwayEntry row={item} showsComments={unfolded.includes(String(item.id))} onComments={fold} />
      )}
      ListFooterComponent={
        <View style={styles.legend}>
          {ownerLegend(document).map((line) => (
            <Text key={line} style={styles.note}>
              {line}
            </Text>
          ))}
        </View>
      }
    />
  );
}

/**
 * Looked up by the exact heading of the section. A heading worded differently finds no selector
 * and simply shows no total.
 */
const totals: Record<string, typeof ScenarioSelectors.getPreNih | undefined> = {
  'Pre-Treatment NIH': ScenarioSelectors.getPreNih,
  'Post-Treatment NIH': ScenarioSelectors.getPostNih,
};

function Heading({title}: {title: string}) {
  // Undefined for headings that aren't in the table. The check below is against null and undefined
  // only, so a total of 0 is still shown.
  const total = useSelector((state) => totals[title]?.(state));
  // Without a value there is no bar. 'in time' gives the green bar with a check mark, any other
  // value the dark one with a clock.
  const bundle = useSelector((state) => bundleState(title, state.scenario.answers));
  return (
    <View style={styles.section}>
      <View style={styles.heading}>
        <Text {...asGroupTitle} style={styles.title}>
          {title}
        </Text>
        {total != null && <Text style={styles.total}>Total: {total}</Text>}
      </View>
      {bundle && (
        <View
          aria-label={`Completed ${bundle}`}
          style={[styles.bundle, bundle === 'in time' && styles.inTime]}
        >
          <Icon name={bundle === 'in time' ? 'checkmark-circle' : 'time'} size={20} color={Colors.white} />
          <Text style={styles.completed}>COMPLETED</Text>
        </View>
      )}
    </View>
  );
}

/**
 * inTime only changes the ground of bundle, and works because it comes later in the style array.
 */
const styles = createStyles({
  empty: {...Type.body, marginTop: Space.xxl, textAlign: 'center', color: Colors.mediumGrey},
  content: {paddingTop: Space.m, paddingBottom: 75},
  head: {gap: Space.s},
  section: {marginTop: Space.l},
  heading: {
    flexDirection: 'row',
    alignItems: 'baseline',
    gap: Space.m,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    backgroundColor: '#E3F3FA',
    borderTopLeftRadius: 4,
    borderTopRightRadius: 4,
  },
  title: {...Type.body, flex: 1, fontWeight: '600', color: Colors.navigationBackground},
  total: {...Type.body, fontWeight: '700', color: Colors.navigationBackground},
  bundle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.m,
    paddingVertical: Space.xs,
    backgroundColor: Colors.navigationBackground,
  },
  inTime: {backgroundColor: Colors.greenBackground},
  completed: {...Type.body, fontWeight: '700', color: Colors.white},
  legend: {marginTop: Space.l},
  note: {...Type.note, color: Colors.mediumGrey},
});
