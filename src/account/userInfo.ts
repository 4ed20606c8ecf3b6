/** What the answer to GET "/user" changes in the user's record. */
import {isRecord, recordsOf} from '@/core/fromOutside';
import {Logger} from '@/core/logger';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {usableProtocol, type HospitalPathway} from '@/scenariomodel/pathwayProtocols';

import type * as setters from './user/setters';
import type {UserEntity} from './user/state';

type Fields = Record<string, any>;

export interface UserInfoResponse {
  user_id: number;
  email: string;
  first_name: string;
  last_name: string;
  title: string;
  entity_name?: string;
  org?: string;
  entity?: UserEntity | null;
  emr_connection?: boolean;
  /** Four records as JSON texts. Each may be absent. */
  SepsisMetadata?: string;
  StrokeMetadata?: string;
  HeartAttackMetadata?: string;
  PalsMetadata?: string;
  /** The features of the account. */
  name?: string[];
  unverified_entity_user?: unknown;
  eula?: boolean;
  /** 0 or less: none is set. */
  pin?: number;
}

type Setters = typeof setters;

/** The name of a setter and its arguments. */
type Change = {
  [Name in keyof Setters]: readonly [Name, ...Parameters<Setters[Name]>];
}[keyof Setters];

/** The hospital's doses for children stand in `doseTableOf`. */
export function changesOf(info: UserInfoResponse): Change[] {
  const {entity, first_name, last_name, title} = info;
  const changes: (Change | undefined)[] = [
    ['setEmrConnection', info.emr_connection === true],
    ...(entity ? ofHospital(entity) : []),
    protocolChange('setSepsisMetadata', info.SepsisMetadata, CareScenarioIds.SEPSISID),
    protocolChange('setStrokeMetadata', info.StrokeMetadata, CareScenarioIds.STROKEID),
    protocolChange('setHeartAttackMetadata', info.HeartAttackMetadata),
    ['setUserInfo', info.user_id, first_name, last_name, info.entity_name || info.org || '', title, entity],
    ['setUnverifiedEntityUser', Boolean(info.unverified_entity_user)],
    ['setAgreedToEula', info.eula === true],
    ['setFirstPinSetup', hasPin(info)],
  ];
  return changes.filter((change) => change !== undefined);
}

/** A hospital that has none any more has none. */
const ofHospital = ({children, transfer_facilities, default_send_email}: UserEntity): Change[] => [
  ['setEntityFacilities', recordsOf(children)],
  ['setEntityTransFacilities', recordsOf(transfer_facilities)],
  ['setDefaultSenderEmail', default_send_email ?? ''],
];

/** An empty record where the hospital has no table of its own. Nothing when unreadable. */
export const doseTableOf = ({PalsMetadata}: UserInfoResponse): Fields | undefined =>
  parseRecord(String(PalsMetadata ?? '').replace(/[↵\n\t]/g, '') || '{}');

export const hasPin = ({pin}: {pin?: number}): boolean => Number(pin) > 0;

/** One protocol that is missing or broken costs only itself: the phone keeps the one that it has. */
function protocolChange(
  setter: 'setSepsisMetadata' | 'setStrokeMetadata' | 'setHeartAttackMetadata',
  text: string | undefined,
  pathway?: HospitalPathway,
): Change | undefined {
  const given = parseRecord(text);
  if (!given) Logger.logError(`${setter}: the server sent no protocol that can be read`);
  const protocol = given && pathway ? usableProtocol(pathway, given) : given;
  return protocol && [setter, protocol];
}

function parseRecord(text: unknown): Fields | undefined {
  try {
    const value: unknown = JSON.parse(String(text));
    return isRecord(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
