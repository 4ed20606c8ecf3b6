/** What some actions trigger outside the store, right after every slice has handled them. */
import {tellPushAddress} from '@/account/user/pushAddress';
import {collectFor} from '@/codeblue/interventions/collector';
import {tellUnreadNews} from '@/core/eventNews';
import {socketResubscribe} from '@/core/live/sharing';
import {Logger} from '@/core/logger';
import {beginClock, followStart} from '@/core/present';
import {RequestQueue} from '@/core/queue';
import {remindsAlike} from '@/core/reminders';
import {dispatch} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {CareTypeIds, StorageKeys} from '@/core/storageKeys';
import type {ActionType, StoreState} from '@/core/store';
import {mayRecord} from '@/pathways/clocks';
import {concludeAnew} from '@/pathways/concluding';
import {lastStart} from '@/scenariomodel/code/clocks';
import {setAdditionalEvents, setSelectedPatientId} from '@/scenariomodel/emr/operations';
import {sendOutbox} from '@/scenariomodel/outbox';
import {setScenarioNotifications} from '@/scenariomodel/scenario/answering';
import {isOtherPatient} from '@/scenariomodel/scenario/otherPatient';

type Effect = (after: StoreState, before: StoreState) => void;

const storeQuickLogins: Effect = ({app}) => {
  storeSet(StorageKeys.USER_QUICK_LOGINS, JSON.stringify(app.quickLogins)).catch(() =>
    Logger.logDebug('Could not store the saved logins'),
  );
};

const planReminders: Effect = ({scenario}) => dispatch(setScenarioNotifications(scenario));

const tellAddress: Effect = () => void dispatch(tellPushAddress());

/**
 * Runs when the patient turns out to be another one, and the old readings are removed. The phone that leads the event
 * works out anew what follows.
 */
const patientIsCorrected: Effect = (after, before) => {
  const {patient_scenario_id: localId, typeId, patient} = after.scenario;
  if (localId !== before.scenario.patient_scenario_id) return;
  if (!isOtherPatient(before.scenario, after.scenario)) return;
  dispatch(setAdditionalEvents([]));
  dispatch(setSelectedPatientId(patient?.emr_patient_id ?? ''));
  if (typeId === CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID && mayRecord(after)) dispatch(concludeAnew());
};

/** Runs when another phone has changed what the open event reminds of, or its patient has changed. */
const remindersAreOutdated: Effect = (after, before) => {
  const isSameEvent = after.scenario.patient_scenario_id === before.scenario.patient_scenario_id;
  if (isSameEvent && !remindsAlike(after.scenario, before.scenario)) planReminders(after, before);
};

/** Runs when the event gets its server id. From now on others can follow it, and its reminders need the new id. */
const eventIsKnownToServer: Effect = (after, before) => {
  const {scenario} = after;
  if (!scenario.serverId || scenario.serverId === before.scenario.serverId) return;
  if (scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID) dispatch(socketResubscribe());
  planReminders(after, before);
};

/** Sends what has waited for news of an event. */
const sendWhatWaits: Effect = ({app}) => {
  if (app.outbox.length) dispatch(sendOutbox());
};

export const effects: Partial<Record<ActionType, Effect>> = {
  SET_USER_LOGGED_IN(after, before) {
    if (after.user.UserLoggedIn && !before.user.UserLoggedIn) tellUnreadNews();
    tellAddress(after, before);
  },
  SET_USER_ID: tellAddress,
  SET_USER_INFO: tellAddress,
  SET_FCM_TOKEN: tellAddress,
  SET_USER_CONNECTED: ({app}) => RequestQueue.setConnected(app.connected),
  SET_QUICK_LOGINS: storeQuickLogins,
  ADD_QUICK_LOGIN: storeQuickLogins,
  SET_SCENARIO(after, before) {
    const isAnother = after.scenario.patient_scenario_id !== before.scenario.patient_scenario_id;
    const isCode = after.scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID;
    if (isAnother) beginClock(isCode);
    if (isCode) followStart(lastStart(after.scenario));
    collectFor(after.scenario.patient_scenario_id);
    remindersAreOutdated(after, before);
    patientIsCorrected(after, before);
  },
  RESET_SCENARIO: () => beginClock(false),
  SET_SERVER_ID: eventIsKnownToServer,
  SET_EVENT_ACTIVE: sendWhatWaits,
  SET_EVENT_ARCHIVED: sendWhatWaits,
  SET_STATUS: planReminders,
};
