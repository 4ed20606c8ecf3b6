/*
 * Opens an event, with its patient already stored if the record system answers in time. On a
 * network known to be bad, the event opens first and the request goes on behind it. Otherwise the
 * answer, a failure and two timers compete, and the first one opens it.
 */
import {ScenarioApi} from '@/core/requests/scenarios';
import type {Operation} from '@/core/store';
import {setFullPatient} from '@/scenariomodel/emr/operations';
import {warnOfConnection} from '@/scenariomodel/emr/warning';

import type {Scenario} from '../types';

const LOOK_AGAIN = 5000;
const GIVE_UP = 30_000;

/**
 * Fetches the patient from the record system before the event's first screen appears. On a bad network, the event opens
 * after half a minute at most.
 */
export function showWithEmrPatient(event: Scenario, isCurrent: () => boolean, show: () => void): Operation {
  return (dispatch, getState) => {
    const patientId = event.patient?.emr_patient_id;
    // The answer may come late. It is dropped if another event is current by then, or if this one
    // has been given another patient.
    const keep = ({data}: {data?: any}) => {
      const isOther = getState().scenario.patient?.emr_patient_id !== patientId;
      if (isCurrent() && !isOther) dispatch(setFullPatient(data));
    };
    if (!patientId) return show();

    const {connected, badConnection} = getState().app;
    if (!connected || badConnection) {
      ScenarioApi.getEmrPatient(patientId, () => isCurrent() && warnOfConnection()).promise.then(
        keep,
        () => undefined,
      );
      show();
      warnOfConnection(connected ? 'Bad Connection' : 'No Internet Connection');
      return;
    }

    let waiting = true;
    const goOn = (withoutPatient = false) => {
      clearInterval(looking);
      clearTimeout(givingUp);
      // The timers are stopped even when nothing is shown, so none outlives its event. `waiting`
      // prevents a second opening.
      if (!waiting || !isCurrent()) return;
      waiting = false;
      if (withoutPatient) warnOfConnection();
      show();
    };
    const looking = setInterval(() => getState().app.badConnection && goOn(true), LOOK_AGAIN);
    const givingUp = setTimeout(() => goOn(true), GIVE_UP);
    ScenarioApi.getEmrPatient(patientId, () => goOn(true)).promise.then(
      (result) => {
        // Stored before the screen appears. After a timeout at 30 seconds, an answer at 40 is
        // still kept, but opens nothing.
        keep(result);
        goOn();
      },
      () => goOn(),
    );
  };
}
