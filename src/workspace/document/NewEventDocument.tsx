import {useMemo, useRef, useState} from 'react';
import {View, type LayoutChangeEvent, type ScrollView} from 'react-native';

import {getState, navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {createStyles} from '@/platform/sizes';
import {stacked} from '@/platform/stacked';
import {isPALSAnswered} from '@/protocols';
import {lacksOutcome, mayResume} from '@/scenariomodel/code/leading';
import {DocumentTexts, FeatureNames} from '@/scenariomodel/constants';
import {EventDocumentSelectors, type DocSections} from '@/scenariomodel/document';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {ScrollPage} from '@/ui/ScrollPage';
import {Space} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {activeSection} from './activeSection';
import {EventDocActionBar} from './EventDocActionBar';
import {EventDocumentSection} from './EventDocumentSection';
import {PostCodeChecklist} from './PostCodeChecklist';
import {useCommentBar} from './useCommentBar';
import type {DocumentActionKind} from './writing';

interface NewEventDocumentProps {
  /** When the event was last brought up to date, in UTC. */
  lastUpdated: string;
}

const {EARLIER_TEXT: EARLIER, LEADPROVIDERSUMMARY_TEXT: SUMMARY} = DocumentTexts;

/** The sections with what the team writes for the whole code. */
const WRITTEN: Partial<Record<string, {add: DocumentActionKind; empty: string}>> = {
  Notes: {add: 'ADD_NOTE', empty: 'No Notes Present'},
  [SUMMARY]: {add: 'ADD', empty: 'No Summaries Present'},
};

/** The document of a code as it grows, phase by phase. It scrolls by itself and fills the place that it is given. */
export function NewEventDocument({lastUpdated}: NewEventDocumentProps) {
  const text = useSelector((state) => EventDocumentSelectors.getDocSections(state.scenario));
  // it is for the hospitals whose document can't name the patient
  const hasSummary = useSelector(({user}) =>
    user.FeatureAccess.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER),
  );
  const titles = useMemo(() => (JSON.parse(text) as DocSections).sections.map(({key}) => key), [text]);
  const [active] = useState(() => activeSection(getState().app.lastRoute, titles));
  const isFinished = useSelector(ScenarioSelectors.getFinishedCB);
  const {scrollRef, noteOffset} = useOpeningAt(active, titles);
  const canWrite = !useSelector(ScenarioSelectors.getReadOnly);
  // The event also tells watchers that its owner comments: what they read stays open.
  const isCommenting =
    useSelector(({scenario}) => scenario.custom[ScenarioKeys.CB_COMMENTS_OPEN] === true) && canWrite;
  const canAdd = useSelector(({scenario}) => isPALSAnswered(scenario.answers)) && canWrite;

  const {onAction, commentBar} = useCommentBar();
  const shown = hasSummary ? titles : titles.filter((title) => title !== SUMMARY);
  const addTo = (title: string) => {
    const list = WRITTEN[title];
    if (list) return canWrite ? () => onAction(list.add) : undefined;
    return canAdd && title === EARLIER ? addEarlier : undefined;
  };

  return (
    <View style={styles.place}>
      <ScrollPage ref={scrollRef} testID="EventDocument" style={[ScreenStyles.wrapper, styles.content]}>
        <EventDocActionBar lastUpdated={lastUpdated} />
        {isFinished && <PostCodeChecklist startExpanded />}
        {shown.map((title) => (
          <View key={title} style={stacked} onLayout={title === active ? noteOffset : undefined}>
            <EventDocumentSection
              title={title}
              onAction={onAction}
              startExpanded={title === 'Totals' || title === 'Outcome' || title === active}
              isActive={title === active}
              isCommenting={isCommenting}
              onAdd={addTo(title)}
              empty={WRITTEN[title]?.empty}
            />
          </View>
        ))}
      </ScrollPage>
      {commentBar}
    </View>
  );
}

const addEarlier = () => navigate('PreCodeDocumentation', {lastPage: 'DocumentView'});

/**
 * Scrolls once to the section that the document opens at, as soon as its place is known. The way back into the code
 * stays in sight.
 */
function useOpeningAt(active: string, titles: readonly string[]) {
  const scrollRef = useRef<ScrollView>(null);
  const hasOpened = useRef(titles.indexOf(active) <= 0 || mayResume(getState()) || lacksOutcome(getState()));
  const noteOffset = ({nativeEvent}: LayoutChangeEvent) => {
    if (hasOpened.current) return;
    hasOpened.current = true;
    scrollRef.current?.scrollTo({y: nativeEvent.layout.y - Space.s, animated: false});
  };
  return {scrollRef, noteOffset};
}

const styles = createStyles({
  place: {flex: 1},
  // the comment bar lies over the last rows
  content: {gap: Space.s, paddingTop: Space.m, paddingBottom: 72},
});
