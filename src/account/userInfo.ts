/** What the answer to GET "/user" changes in the user's record. */
import {Logger} from '@/core/logger';

import type * as setters from './user/setters';
import type {UserEntity} from './user/state';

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

export function changesOf(info: UserInfoResponse): Change[] {
  const {entity, first_name, last_name, title} = info;
  const doseTable = doseTableOf(info);
  const changes: (Change | false | undefined)[] = [
    ['setEmrConnection', info.emr_connection === true],
    hasRows(entity?.children) && ['setEntityFacilities', entity!.children!],
    hasRows(entity?.transfer_facilities) && ['setEntityTransFacilities', entity!.transfer_facilities!],
    protocolChange('setSepsisMetadata', info.SepsisMetadata),
    protocolChange('setStrokeMetadata', info.StrokeMetadata),
    protocolChange('setHeartAttackMetadata', info.HeartAttackMetadata),
    // a table that can't be read must not change the doses of a running code
    doseTable ? ['setPALSMetadata', doseTable] : ['keepPALSMetadata', {}],
    Boolean(entity?.default_send_email) && ['setDefaultSenderEmail', entity!.default_send_email!],
    ['setUserInfo', info.user_id, first_name, last_name, info.entity_name || info.org || '', title, entity],
    ['setUnverifiedEntityUser', Boolean(info.unverified_entity_user)],
    ['setAgreedToEula', info.eula === true],
    ['setFirstPinSetup', hasPin(info)],
  ];
  return changes.filter((change): change is Change => Boolean(change));
}

/** The hospital's doses for children; an empty record where it has none of its own. Nothing when unreadable. */
const doseTableOf = ({PalsMetadata}: UserInfoResponse): Record<string, any> | undefined =>
  parseRecord(String(PalsMetadata ?? '').replace(/[↵\n\t]/g, ''));

export const hasPin = ({pin}: {pin?: number}): boolean => Number(pin) > 0;

const hasRows = (list: unknown): boolean => Array.isArray(list) && list.length > 0;

/** One protocol that is missing or broken costs only itself: the phone keeps the one that it has. */
function protocolChange(
  setter: 'setSepsisMetadata' | 'setStrokeMetadata' | 'setHeartAttackMetadata',
  text: string | undefined,
): Change | undefined {
  const protocol = parseRecord(text);
  if (protocol) return [setter, protocol];
  Logger.logError(`${setter}: the server sent no protocol that can be read`);
  return undefined;
}

function parseRecord(text: unknown): Record<string, any> | undefined {
  try {
    const value: unknown = JSON.parse(String(text));
    return typeof value === 'object' && value && !Array.isArray(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
