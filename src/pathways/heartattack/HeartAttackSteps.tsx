/*
 * Gives the home page of the heart attack pathway its rows. The table is fixed, and what depends
 * on the event is passed as functions of the state, so notes, progress and the optional score
 * follow the answers. Only the way into the treatment is worked out at the press.
 */
import {getState, navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {useSelector} from '@/ui/useSelector';

import {StepNote, StepsHome, type StepRow} from '../StepsHome';
import {labsNote, treatmentNote, treatmentRoute} from './routing';
import {getECGAnswer, isWorkUpNegative} from './rules';

/**
 * Called while the table is built, not while drawing: a component made anew at each drawing would
 * be mounted again every time.
 */
const noteOf = (note: (state: StoreState) => string) =>
  function Note() {
    return <StepNote isWarning text={useSelector(note)} />;
  };

/**
 * Button states count from 0, so 3 is "Step 4".
 */
const TREATMENT = 3;

/** Without findings there is no outcome yet that would unlock the treatment: it leads on by the HEART score. */
const treatmentProgress = ({scenario: {answers, custom}}: StoreState): number | undefined => {
  // Only a locked step is opened this way. Any other state, or none stored, gives undefined.
  const stored = custom[ScenarioKeys.BUTTON_STATE]?.[TREATMENT];
  return stored === StepButtonState.LOCKED && isWorkUpNegative(answers) ? StepButtonState.OPEN : undefined;
};

/**
 * An ECG without an answer isn't a STEMI either, so the score stays required.
 */
const isStemi = ({scenario}: StoreState): boolean => getECGAnswer(scenario.answers) === true;

function openTreatment(): void {
  const route = treatmentRoute(getState().scenario.answers);
  // Without a route the press leads nowhere.
  if (route) navigate(route);
}

const rows: readonly StepRow[] = [
  {number: 'Step 1', name: 'Heart Attack Symptoms', opens: 'HeartAttackStepOne'},
  {number: 'Step 2', name: 'Orders', note: noteOf(labsNote), opens: 'HeartAttackStepTwo'},
  {number: 'Step 3', name: 'STEMI vs Non-STEMI', opens: 'HeartAttackStepThree'},
  {
    number: 'Step 4',
    name: 'Treatment Options',
    note: noteOf(treatmentNote),
    progress: treatmentProgress,
    opens: openTreatment,
  },
  // the score is for patients whose ECG doesn't show a STEMI
  {name: 'Heart Score', isOptional: isStemi, opens: 'HeartAttackStepFive'},
];

export const HeartAttackSteps = () => <StepsHome rows={rows} />;
