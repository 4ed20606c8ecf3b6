import type {ProtocolDefinition} from '@/scenariomodel/types';

/** The protocol of the sepsis pathway that is fed from the medical record. Its steps come with the pathway. */
export const SepsisEmrProtocol: ProtocolDefinition = {custom: {}, steps: []};
