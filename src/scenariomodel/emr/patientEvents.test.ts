/*
 * Checks that active events are grouped by patient and that colleagues' events, once loaded, join
 * the group of the selected patient.
 */
import {ScenarioApi} from '@/core/requests/scenarios';
import {createAppStore} from '@/shell/testing';

import {startScenario} from '../scenario/state';

/**
 * created_on follows the id, which gives the sorter distinct times.
 */
const row = (id: number, emr_patient_id: string) => ({
  ...{patient_scenario_id: id, status: 'active', owner_id: 7, created_on: `2024-03-05T10:0${id}:00Z`},
  scenario: {
    ...startScenario,
    ...{patient_scenario_id: `local ${id}`, serverId: id, typeId: 6, status: 'active'},
    patient: {...startScenario.patient!, emr_patient_id},
  },
});

test('the events of a patient stand together, those of colleagues among them', async () => {
  const {operations, getState} = createAppStore();
  operations.setEmrConnection(true);
  const answer = {ok: true, data: {new_scenarios: [row(1, 'A'), row(4, 'A')]}};
  jest
    .spyOn(ScenarioApi, 'getActiveEmrPatientEntityScenarios')
    .mockReturnValue({promise: Promise.resolve(answer)} as never);
  operations.setEventActive([row(1, 'A'), row(2, ''), row(3, 'A')]);
  operations.setSelectedPatientId('A');
  operations.generatePatientEventList();
  // One turn lets the stubbed answer arrive. Grouping again with false then merges it without
  // another request.
  await Promise.resolve();
  operations.generatePatientEventList(false);

  const {myPatients, patientEvents} = getState().emr;
  const ids = Object.entries(patientEvents).map(([patient, events]) => [
    patient,
    events.map((event) => event.patient_scenario_id),
  ]);
  // Event 1 is in both lists but appears once; event 2 has an empty patient id and goes under
  // 'none'.
  expect(myPatients).toEqual(['A', 'none']);
  expect(ids).toEqual([
    ['A', [1, 3, 4]],
    ['none', [2]],
  ]);
});
