import {codeHere} from '@/core/codeHere';
import {startTransition, useEffect, useMemo, useState} from 'react';
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {useStamp} from '@/frame/useStamp';
import {createStyles} from '@/platform/sizes';
import {stacked} from '@/platform/stacked';
import {clockTime} from '@/scenariomodel/code/leading';
import {DocumentTexts, FeatureNames} from '@/scenariomodel/constants';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import {CodeBlueModes, CodeEnds, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useRunning} from '@/ui/useRunning';
import {useSelector} from '@/ui/useSelector';

import {PreDocInterventionEntry} from '../beforeCode/PreDocInterventionEntry';
import {EventDocumentEntry} from './EventDocumentEntry';
import type {OnAction} from './writing';

/** What all rows of a section need to know of the event and its viewer. */
function sectionView(state: StoreState) {
  const {answers} = state.scenario;
  const mode = ScenarioSelectors.getCbMode(state);
  const isBeyondCompressions =
    mode === CodeBlueModes.MODE_ROSC ||
    mode === CodeBlueModes.MODE_FINALIZED ||
    answers[Questions.OUTCOME]?.answer === CodeEnds.DECEASED;
  return {
    isReadOnly: ScenarioSelectors.getReadOnly(state),
    isOver: codeHere(state) === 'over',
    hasPhotos: isBeyondCompressions && state.user.FeatureAccess.includes(FeatureNames.FEATURE_CB_PHOTOS),
  };
}

interface SectionEntriesProps {
  title: string;
  onAction: OnAction;
  /** Said where there is nothing yet. */
  empty?: string;
}

/** The entries of one section of a code's document. */
export function SectionEntries({title, onAction, empty = 'No Entries Present'}: SectionEntriesProps) {
  const [read] = useState(EventDocumentSelectors.getSectionData);
  const text =
    useRunning((state, now) => read(state.scenario, title, clockTime(state.scenario, state, now))) ?? '[]';
  const entries = useMemo<DocumentEntry[]>(() => JSON.parse(text), [text]);
  const stamp = useStamp();
  const view = useSelector(sectionView, shallowEqual);
  const {comments, photos} = useSelector(
    ({scenario: {answers}}) => ({
      comments: answers[ScenarioKeys.EVENT_DOC_COMMENTS],
      photos: answers[ScenarioKeys.CB_PHOTOS],
    }),
    shallowEqual,
  );
  const drawn = useGrowing(entries.length);
  if (!entries.length) {
    return (
      <View style={styles.empty}>
        <Text style={styles.emptyText}>{empty}</Text>
      </View>
    );
  }

  const Entry = title === DocumentTexts.EARLIER_TEXT ? PreDocInterventionEntry : EventDocumentEntry;
  return (
    <View style={styles.entries}>
      {entries.slice(0, drawn).map((item) => (
        <Entry
          key={`${item.id} ${item.time}`}
          item={item}
          onAction={onAction}
          comments={comments?.[item.id!] ?? null}
          photo={photos?.[item.image_number!]}
          stamp={stamp}
          {...view}
        />
      ))}
    </View>
  );
}

const PORTION = 30;

/** How many of many rows are drawn: a screenful at once, so that the section opens at once, then the others. */
function useGrowing(length: number): number {
  const [drawn, setDrawn] = useState(PORTION);
  useEffect(() => {
    if (drawn >= length) return;
    const timer = setTimeout(() => startTransition(() => setDrawn(drawn + PORTION)));
    return () => clearTimeout(timer);
  }, [drawn, length]);
  return drawn;
}

const card = {backgroundColor: Colors.white, borderRadius: 4} as const;

const styles = createStyles({
  entries: {...card, ...stacked},
  empty: {...card, padding: Space.m},
  emptyText: {...Type.body, color: Colors.mediumGrey},
});
