import type {ProtocolDefinition} from '@/scenariomodel/types';
export const sepsisProtocol: ProtocolDefinition = {custom: {}, steps: []};
