import type {StoreState} from '@/core/store';
import {getInitialCB, isPALSCB} from '@/protocols';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';

import {CareScenarioIds} from '../constants';
import type {ProtocolDefinition, Scenario} from '../types';

/**
 * The steps that an event follows, and the flags that it starts with. Those of sepsis and stroke come from the
 * server with the user's record: until then there are none.
 */
export function protocolOf(
  {typeId, answers}: Pick<Scenario, 'typeId' | 'answers'>,
  state: StoreState,
): ProtocolDefinition {
  const protocols: Record<number, () => Partial<ProtocolDefinition> | null> = {
    [CareScenarioIds.SEPSISID]: () => state.user.SepsisMetadata,
    [CareScenarioIds.STROKEID]: () => state.user.StrokeMetadata,
    [CareScenarioIds.CODEBLUEID]: () => getInitialCB(state, isPALSCB(answers)),
    [CareScenarioIds.HEARTATTACKID]: () => HeartAttackProtocol,
    [CareScenarioIds.SEPSISEMRID]: () => SepsisEmrProtocol,
  };
  const given = protocols[typeId]?.();
  return {steps: given?.steps ?? [], custom: given?.custom ?? {}};
}
