/*
 * Draws two foldable sections of texts written by the team, the notes and the summaries of the
 * lead provider. One component does the work for both, and a constant for each section tells it
 * where the list is stored and which words and action names to use. Entries come from the answers
 * in the store; adding and editing are handed to onAction, while deleting stores a shortened list
 * from here. An entry is known by its position in the stored list, so edit and delete both pass
 * that position on.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {getReadOnly} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import {EntryRow} from '@/frame/EntryRow';
import {SectionBar} from '@/frame/SectionBar';
import {useStamp} from '@/frame/useStamp';
import {createStyles} from '@/platform/sizes';
import {FeatureNames} from '@/scenariomodel/constants';
import {keptEntries} from '@/scenariomodel/document/sections';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import type {OnAction} from '../document/writing';

/** A list of texts that the team writes: where it is stored, and what its section says. */
const NOTES = {
  key: ScenarioKeys.EVENT_NOTES,
  list: 'notes',
  // Gives undefined as long as the event has no such answer. The same reader serves the display
  // and the deletion, so both look at the same list.
  read: ({EVENT_NOTES}: ScenarioAnswers) => EVENT_NOTES?.notes,
  title: 'Notes',
  empty: 'No Notes Present',
  add: 'ADD_NOTE',
  edit: 'EDIT_NOTE',
  editText: 'Edit Note',
  isSigned: true,
} as const;

/**
 * Has the same shape as NOTES, with its own action names and without the writer's name in the
 * stamp.
 */
const SUMMARIES = {
  key: ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY,
  list: 'summaries',
  read: ({EVENT_LEAD_PROVIDER_SUMMARY}: ScenarioAnswers) => EVENT_LEAD_PROVIDER_SUMMARY?.summaries,
  title: 'Lead Provider Summary',
  empty: 'No Summaries Present',
  add: 'ADD',
  edit: 'EDIT',
  editText: 'Edit Summary',
  isSigned: false,
} as const;

interface SectionProps {
  /** Writing itself happens in the comment bar of the document. */
  onAction: OnAction;
}

export const ManageNotes = ({onAction}: SectionProps) => <WrittenSection of={NOTES} onAction={onAction} />;

/** For the hospitals whose document can't name the patient. */
export function LeadProviderSummary({onAction}: SectionProps) {
  // Without this feature the component returns false, and React draws nothing.
  const isShown = useSelector(({user}) =>
    user.FeatureAccess.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER),
  );
  return isShown && <WrittenSection of={SUMMARIES} onAction={onAction} />;
}

function WrittenSection({of, onAction}: SectionProps & {of: typeof NOTES | typeof SUMMARIES}) {
  const {key, list, read, title, empty, add, edit, editText, isSigned} = of;
  const [isOpen, setOpen] = useState(false);
  const isReadOnly = useSelector(getReadOnly);
  const records = useSelector(({scenario}) => read(scenario.answers));
  const stamp = useStamp();
  // A folded section prepares no entries. An empty array therefore doesn't prove that nothing was
  // written, which is why the text for an empty section also asks for isOpen.
  const entries = isOpen ? keptEntries(records) : [];

  // The position counts in the stored list, not among the rows on display. With three stored
  // entries, remove(1) keeps places 0 and 2, and the last one moves up to place 1.
  const remove = (position: number) => {
    // Read from the store at the moment of the press: the whole list is replaced, so working from
    // an older copy would drop entries that have arrived since.
    const present = read(getState().scenario.answers) ?? [];
    // The computed key gives {notes: …} or {summaries: …}, depending on the section. If maySave()
    // says no, the list stays as it is.
    if (maySave()) dispatch(updateNotes(key, {[list]: present.filter((_, place) => place !== position)}));
  };
  return (
    <View>
      <SectionBar
        title={title}
        isOpen={isOpen}
        onToggle={() => setOpen(!isOpen)}
        onAdd={isReadOnly ? undefined : () => onAction(add)}
      />
      {isOpen && entries.length === 0 && <Text style={styles.empty}>{empty}</Text>}
      {entries.length > 0 && (
        <View style={styles.rows}>
          {entries.map(({entry: {text = '', time, user}, position}) => (
            <EntryRow
              // what takes the place of a deleted one is folded again: a second press on "Delete" must not reach it
              key={`${position} ${time} ${text}`}
              text={text}
              stamps={[stamp(time, isSigned ? user : null)]}
              actions={
                isReadOnly
                  ? []
                  : [
                      {text: editText, icon: 'pencil', onPress: () => onAction(edit, position, text)},
                      {text: 'Delete', icon: 'trash-outline', onPress: () => remove(position)},
                    ]
              }
            />
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * Shared by the rows and the text for an empty section, so both have the same ground and corners.
 */
const card = {backgroundColor: Colors.white, borderRadius: 4} as const;

const styles = createStyles({
  rows: card,
  empty: {...card, ...Type.body, padding: Space.m, color: Colors.mediumGrey},
});
