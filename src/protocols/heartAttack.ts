import type {ProtocolDefinition} from '@/scenariomodel/types';

/** The protocol of the heart-attack pathway. Its steps come with the pathway. */
export const HeartAttackProtocol: ProtocolDefinition = {custom: {}, steps: []};
