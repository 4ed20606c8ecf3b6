/** Code blues whose rows the hospital's figures lack: the server asks any phone to build them anew. */
import {checkedAnswers} from '@/core/fromOutside';
import {logFailure, Logger} from '@/core/logger';
import {FacilityApi} from '@/core/requests/facility';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {Operation, StoreState} from '@/core/store';
import {getInitialCB, isPALSCB} from '@/protocols';
import {transform} from '@/scenariomodel/records';

export function rebuildDocuments(): Operation<Promise<void>> {
  return async (_, getState) => {
    const {data} = await FacilityApi.getDashSyncEvents().promise.catch(() => ({data: undefined}));
    const texts: unknown[] = Array.isArray(data) ? data : [];
    await Promise.all(texts.map((text) => rebuild(text, getState())));
  };
}

/** One that can't be read or sent never holds up the others. */
async function rebuild(text: unknown, state: StoreState): Promise<void> {
  try {
    const event = JSON.parse(String(text));
    const {patient_scenario_id, typeId} = event;
    const answers = checkedAnswers(event.answers);
    const {steps} = getInitialCB(state, isPALSCB(answers));
    const document = transform(typeId, steps, answers, {...event, answers});
    const {status} = await ScenarioApi.scenarioUpdateAnalytics({patient_scenario_id, document}).promise;
    Logger.logDebug(`success sync ${status}`);
  } catch (failure) {
    logFailure('Could not sync scenario', failure);
  }
}
