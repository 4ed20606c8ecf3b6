import type {StoreState} from '@/core/store';
import {getInitialCB, isPALSCB} from '@/protocols';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';

import {CareScenarioIds} from '../constants';
import type {ProtocolDefinition, Scenario} from '../types';

/**
 * Gives the event the steps of its protocol, and its first flags. The protocols of sepsis and stroke come from the
 * server with the user's record. Until then there are no steps.
 */
export function withProtocol(event: Omit<Scenario, 'steps'>, state: StoreState): Scenario {
  const {typeId, answers, custom} = event;
  const protocols: Record<number, () => Partial<ProtocolDefinition> | null> = {
    [CareScenarioIds.SEPSISID]: () => state.user.SepsisMetadata,
    [CareScenarioIds.STROKEID]: () => state.user.StrokeMetadata,
    [CareScenarioIds.CODEBLUEID]: () => getInitialCB(state, isPALSCB(answers)),
    [CareScenarioIds.HEARTATTACKID]: () => HeartAttackProtocol,
    [CareScenarioIds.SEPSISEMRID]: () => SepsisEmrProtocol,
  };
  const given = protocols[typeId]?.();
  return {...event, steps: given?.steps ?? [], custom: {...given?.custom, ...custom}};
}

/** Whether the hospital's sepsis or stroke protocol has arrived and can't be used. Other kinds of care need none. */
export function lacksProtocol({user}: StoreState, typeId: number): boolean {
  const {SEPSISID, STROKEID} = CareScenarioIds;
  const protocols = new Map<number, typeof user.SepsisMetadata>([
    [SEPSISID, user.SepsisMetadata],
    [STROKEID, user.StrokeMetadata],
  ]);
  return user.userInfoLoaded && protocols.has(typeId) && !protocols.get(typeId)?.steps?.length;
}
