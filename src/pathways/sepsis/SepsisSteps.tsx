/*
 * Shows the steps of a sepsis event as rows that open their first page. The rows are made from the
 * steps of the event, while notes and locks are worked out from the event as it stands. On entry,
 * a user who may record also has evaluated and treatment answers filled from the medical record.
 */
import {useMemo} from 'react';

import {dispatch, getState} from '@/core/runtime';
import type {ProtocolStep} from '@/scenariomodel/types';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {mayRecord} from '../clocks';
import {StepNote, StepsHome, type StepRow} from '../StepsHome';
import {fillEvaluated, fillTreatment} from './fromRecord';
import {openSepsis, type SepsisRoute} from './pages';
import {isLocked, stepNotes} from './stepNotes';

const firstPages: readonly SepsisRoute[] = ['SirsTest', 'HasSirs', 'EvaluateSevereSepsis', 'ThreeHourBundle'];

function Notes({step}: {step: number}) {
  const event = useSelector(({scenario}) => scenario);
  return stepNotes(event, step).map((note) => <StepNote key={note.text} {...note} />);
}

const rowOf = ({text}: ProtocolStep, step: number): StepRow => ({
  number: `Step ${step + 1}`,
  name: text,
  buttonId: `stepButton${step + 1}`,
  note: () => <Notes step={step} />,
  isLocked: ({scenario}) => isLocked(scenario, step),
  // A step beyond these four pages opens nothing, since firstPages has no route for it.
  opens: () => firstPages[step] && openSepsis(firstPages[step]),
});

/** The steps of both kinds of sepsis events; their protocol names them. */
export function SepsisSteps() {
  const steps = useSelector(({scenario}) => scenario.steps);
  useOnEntry(() => {
    if (!mayRecord(getState())) return;
    dispatch(fillEvaluated());
    dispatch(fillTreatment());
  });
  const rows = useMemo(() => steps.map(rowOf), [steps]);
  return <StepsHome rows={rows} />;
}
