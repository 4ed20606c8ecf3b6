/*
 * Lists the five steps of a stroke as rows for `StepsHome`, each with the page it opens. Scores,
 * the note and whether step 5 is optional are worked out from the store's state.
 */
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {useSelector} from '@/ui/useSelector';

import {StepNote, StepsHome, type StepRow} from '../StepsHome';
import {TREATMENT, treatmentNote} from './rules';

const {getPreNih, getPostNih} = ScenarioSelectors;

const TreatmentNote = () => <StepNote {...treatmentNote(useSelector(({scenario}) => scenario))} />;

/**
 * An event without button states also counts as untreated, since undefined is not COMPLETE.
 */
const isUntreated = ({scenario}: StoreState): boolean =>
  scenario.custom[ScenarioKeys.BUTTON_STATE]?.[TREATMENT] !== StepButtonState.COMPLETE;

const rows: readonly StepRow[] = [
  {number: 'Step 1', name: 'Is this a stroke?', opens: 'StrokeStepOne'},
  {
    number: 'Step 2',
    name: 'Pre-Treatment NIH',
    // A score that is null or undefined shows as 0.
    score: (state) => getPreNih(state) ?? 0,
    opens: 'StrokeStepTwo',
  },
  {number: 'Step 3', name: 'Lab/Radiology Ordered', opens: 'StrokeStepThree'},
  {number: 'Step 4', name: 'Treatment Options', note: TreatmentNote, opens: 'StrokeStepFour'},
  {
    number: 'Step 5',
    name: 'Post-Treatment NIH',
    score: (state) => getPostNih(state) ?? 0,
    isOptional: isUntreated,
    opens: 'StrokeStepFive',
  },
];

export const StrokeSteps = () => <StepsHome rows={rows} />;
