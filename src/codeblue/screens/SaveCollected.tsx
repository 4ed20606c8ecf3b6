/*
 * Gives certain groups of interventions one button that stores their entries together. A table
 * maps each group to its text, its test for readiness, its way of saving and the group to show
 * afterwards. The component looks up the current group and draws nothing if the table lacks it.
 */
import {dispatch} from '@/core/runtime';
import {CodeActionButton} from '@/frame/CodeActionButton';
import {NEUROLOGICAL, VITALS} from '@/scenariomodel/constants';

import {
  addPupil,
  canAddPupil,
  canSaveComaScale,
  canSaveGagReflex,
  canSavePupils,
  saveComaScale,
  saveGroup,
} from '../interventions/entries';
import {useCollected} from './InterventionQuestions';
import type {InterventionsMemory} from './interventionsMemory';

const {GLASGOW_COMA_SCALE, GAG_REFLEX, PUPILLARY_RESPONSE, LEFT_PUPIL, RIGHT_PUPIL} = NEUROLOGICAL;
const {NEUROLOGICAL_GROUP} = VITALS;

interface Save {
  text: string;
  isReady: (memory: InterventionsMemory) => boolean;
  save: () => void;
  /** The group to show next. */
  next?: string;
}

/**
 * Both pupils share this entry. After adding, the user returns to the pupillary response, where
 * the pupils are saved as a group.
 */
const addOf = (pupil: string): Save => ({
  text: 'Add to Pupillary Response',
  isReady: () => canAddPupil(pupil),
  save: () => addPupil(pupil),
  next: PUPILLARY_RESPONSE,
});

const saves: Record<string, Save> = {
  [GLASGOW_COMA_SCALE]: {
    text: 'Save Assessment',
    isReady: canSaveComaScale,
    // This one returns an operation that has to be dispatched, whereas saveGroup and addPupil are
    // called directly.
    save: () => dispatch(saveComaScale()),
    next: NEUROLOGICAL_GROUP,
  },
  [PUPILLARY_RESPONSE]: {
    text: 'Save Pupillary Response',
    isReady: canSavePupils,
    save: () => saveGroup(PUPILLARY_RESPONSE),
  },
  [GAG_REFLEX]: {
    text: 'Save Gag Reflex',
    // The test needs the time at which the screen was opened, which the memory keeps while the
    // user moves between groups.
    isReady: ({openedAt}) => canSaveGagReflex(openedAt),
    save: () => saveGroup(GAG_REFLEX),
    next: NEUROLOGICAL_GROUP,
  },
  [LEFT_PUPIL]: addOf(LEFT_PUPIL),
  [RIGHT_PUPIL]: addOf(RIGHT_PUPIL),
};

interface SaveCollectedProps {
  group: string;
  show: (group: string) => void;
  memory: InterventionsMemory;
}

/** The "Save" button of groups whose entries are stored together. */
export function SaveCollected({group, show, memory}: SaveCollectedProps) {
  // The hook stays above the early return, because React needs the same hooks in each render, also
  // for a group without a button.
  useCollected();
  const found = saves[group];
  if (!found) return null;
  const {text, isReady, save, next} = found;
  const onPress = () => {
    save();
    // Saving comes first, while the group is still shown. Without a next group, as after saving
    // the pupillary response, the user stays where he is.
    if (next) show(next);
  };
  return <CodeActionButton kind="blue" text={text} disabled={!isReady(memory)} onPress={onPress} />;
}
