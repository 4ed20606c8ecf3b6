/** The doses for children, as the hospital has sent them last. */
import type {Operation, StoreState} from '@/core/store';
import {nextDoseTable} from '@/protocols';
import {hospitalChanged, treatsChild} from '@/scenariomodel/scenario/hospital';
import {isOwnedBy} from '@/core/owner';

import {keepCodeDoses, keepPALSMetadata} from './setters';

type DoseTable = Record<string, unknown>;

/** Takes the record or its JSON text. One that can't be used changes nothing: the last good one goes on. */
export function setPALSMetadata(given: DoseTable | string): Operation {
  return (dispatch, getState) => {
    const {PALSMetadata: last} = getState().user;
    const sent: DoseTable = typeof given === 'string' ? JSON.parse(given) : given;
    const table = nextDoseTable(last, sent) as DoseTable | undefined;
    if (!table) return;
    dispatch(keepCodeDoses(dosesOfCodes(getState(), table)));
    if (!isSame(table, last)) dispatch(keepPALSMetadata(table));
    dispatch(hospitalChanged());
  };
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** A newer table is for the next child: whoever is being treated keeps the hospital's doses of before. */
function dosesOfCodes(
  {scenario: open, events, user}: StoreState,
  newest: DoseTable,
): Record<string, DoseTable> {
  const {CodeDoses, PALSMetadata: last} = user;
  const before = last && !isSame(last, newest) ? last : undefined;
  const own = events.active.map(({scenario}) => scenario).filter((event) => isOwnedBy(event, user.UserId));
  const kept = [open, ...own]
    .filter(treatsChild)
    .map(({patient_scenario_id: id}) => [id, CodeDoses[id] ?? before] as const)
    .filter((entry): entry is [string, DoseTable] => Boolean(entry[1]));
  return Object.fromEntries(kept);
}
