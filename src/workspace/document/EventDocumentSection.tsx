import {startTransition, useEffect, useMemo, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {SectionBar} from '@/frame/SectionBar';
import {useStamp} from '@/frame/useStamp';
import {stacked} from '@/platform/stacked';
import {isPALSAnswered} from '@/protocols';
import {FeatureNames} from '@/scenariomodel/constants';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import {CodeBlueModes, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {EventDocumentEntry} from './EventDocumentEntry';
import type {OnAction} from './writing';

interface EventDocumentSectionProps {
  title: string;
  onAction: OnAction;
  startExpanded: boolean;
  /** The section of the screen that the user came from. */
  isActive: boolean;
}

const EARLIER = 'Pre-Doc Interventions';

/** A part of a code's document that folds. Its entries are worked out only while it is open. */
export function EventDocumentSection({title, onAction, startExpanded, isActive}: EventDocumentSectionProps) {
  const [isOpen, setOpen] = useState(startExpanded);
  // Closing the comment bar of the footer leaves the active section open, where the comment stands.
  const isCommenting = useSelector((state) => state.scenario.custom[ScenarioKeys.CB_COMMENTS_OPEN] === true);
  const [wasCommenting, setCommenting] = useState(isCommenting);
  if (wasCommenting !== isCommenting) {
    setCommenting(isCommenting);
    if (!isCommenting) setOpen(isActive);
  }

  const canAdd = useSelector(
    (state) =>
      title === EARLIER && isPALSAnswered(state.scenario.answers) && !ScenarioSelectors.getReadOnly(state),
  );
  return (
    <>
      <SectionBar
        title={title}
        isOpen={isOpen}
        onToggle={() => setOpen(!isOpen)}
        onAdd={canAdd ? () => navigate('PreCodeDocumentation', {lastPage: 'DocumentView'}) : undefined}
      />
      {isOpen && <Entries title={title} onAction={onAction} />}
    </>
  );
}

/** What all rows of a section need to know of the event and its viewer. */
function sectionView(state: StoreState) {
  const {answers, status} = state.scenario;
  const mode = ScenarioSelectors.getCbMode(state);
  const isBeyondCompressions =
    mode === CodeBlueModes.MODE_ROSC ||
    mode === CodeBlueModes.MODE_FINALIZED ||
    answers[Questions.OUTCOME]?.answer === DECEASED;
  return {
    isReadOnly: ScenarioSelectors.getReadOnly(state),
    isOver: Boolean(ScenarioSelectors.getFinishedCB(state)) || status !== 'active',
    hasPhotos: isBeyondCompressions && state.user.FeatureAccess.includes(FeatureNames.FEATURE_CB_PHOTOS),
  };
}

const DECEASED = 1;

function Entries({title, onAction}: Pick<EventDocumentSectionProps, 'title' | 'onAction'>) {
  const [read] = useState(EventDocumentSelectors.getSectionData);
  const text = useSelector((state) => read(state.scenario, title)) ?? '[]';
  const entries = useMemo<DocumentEntry[]>(() => JSON.parse(text), [text]);
  const stamp = useStamp();
  const view = useSelector(sectionView, shallowEqual);
  const {comments, deleted, photos} = useSelector(
    ({scenario: {answers}}) => ({
      comments: answers[ScenarioKeys.EVENT_DOC_COMMENTS],
      deleted: answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES],
      photos: answers[ScenarioKeys.CB_PHOTOS],
    }),
    shallowEqual,
  );
  const drawn = useGrowing(entries.length);
  if (!entries.length) return <Text style={styles.empty}>No Entries Present</Text>;
  return (
    <View style={styles.entries}>
      {entries.slice(0, drawn).map((item) => (
        <EventDocumentEntry
          key={`${item.id} ${item.time}`}
          item={item}
          onAction={onAction}
          comments={comments?.[item.id!] ?? null}
          isDeleted={Boolean(deleted?.[item.id!])}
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

const styles = StyleSheet.create({
  entries: {...card, ...stacked},
  empty: {...card, ...Type.body, padding: Space.m, color: Colors.mediumGrey},
});
