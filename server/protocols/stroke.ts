import type {ProtocolDefinition} from '@/scenariomodel/types';
export const strokeProtocol: ProtocolDefinition = {custom: {}, steps: []};
