/** The code-blue protocols: the default of each side, and those of hospitals that changed it. */
import type {ProtocolDefinition, ProtocolStep} from '@/scenariomodel/types';

import {applyChange, type DraftStep, type ProtocolChange} from './changes';
import adultSteps from './data/adult.json';
import flags from './data/flags.json';
import pediatricSteps from './data/pediatric.json';
import variants from './data/variants.json';
import {freeze} from './freeze';

type Side = 'adult' | 'pediatric';
type Variant = keyof typeof variants;
interface Changes extends Record<Side | 'both', ProtocolChange[]> {
  /** For hospitals that treat children by the adult protocol: only its words are changed for them. */
  startsFrom?: Side;
}

const defaults: Record<Side, ProtocolDefinition> = freeze({
  adult: {custom: flags, steps: adultSteps as readonly ProtocolStep[]},
  pediatric: {custom: flags, steps: pediatricSteps as readonly ProtocolStep[]},
});

export const {adult: CodeBlueProtocolAdult, pediatric: CodeBlueProtocolPediatric} = defaults;

const built = new Map<string, ProtocolDefinition>();

/** The names of the protocols, by their steps and by each of their questions. */
const names = new WeakMap<object, string>();

function named(name: string, definition: ProtocolDefinition): ProtocolDefinition {
  for (const part of [definition.steps, ...definition.steps.flatMap(({questions}) => questions)])
    names.set(part, name);
  return definition;
}

/** Built once: who reads a protocol twice gets the same definition, and selectors keep their results. */
function variant(name: Variant, side: Side): ProtocolDefinition {
  const key = `${name} ${side}`;
  const known = built.get(key);
  if (known) return known;
  const changes = variants[name] as Changes;
  const steps = JSON.parse(JSON.stringify(defaults[changes.startsFrom ?? side].steps)) as DraftStep[];
  // copies, as several sides and protocols are made from the same list
  const all = JSON.parse(JSON.stringify([...changes.both, ...changes[side]])) as ProtocolChange[];
  for (const change of all) applyChange(steps, change);
  const definition = named(key, freeze({custom: flags, steps}));
  built.set(key, definition);
  return definition;
}

/** Gives the protocol of a pediatric code for true, of an adult code otherwise. */
export type ProtocolSelector = (isPALS?: boolean) => ProtocolDefinition;

const sideOf = (isPALS?: boolean): Side => (isPALS === true ? 'pediatric' : 'adult');

export const initialCB: ProtocolSelector = (isPALS) => {
  const side = sideOf(isPALS);
  const {steps} = defaults[side];
  return names.has(steps) ? defaults[side] : named(side, defaults[side]);
};
export const initialWickmere = initialCB;
export const initialCBQuillon: ProtocolSelector = (isPALS) => variant('quillon', sideOf(isPALS));
export const initialCBFenmarch: ProtocolSelector = (isPALS) => variant('fenmarch', sideOf(isPALS));
export const initialCBTalbeck: ProtocolSelector = (isPALS) => variant('talbeck', sideOf(isPALS));
export const initialCBDunmere: ProtocolSelector = (isPALS) => variant('dunmere', sideOf(isPALS));
export const initialCBOrrin: ProtocolSelector = (isPALS) => variant('orrin', sideOf(isPALS));

/** "adult", "quillon pediatric": the name of the protocol that these steps, or this question, are part of. */
export const protocolNameOf = (part: object): string | undefined => names.get(part);

/** All of them, the defaults first, those of the wanted side before the others. */
export function protocolNames(isPALS: boolean): string[] {
  const sides: Side[] = isPALS ? ['pediatric', 'adult'] : ['adult', 'pediatric'];
  return [...sides, ...sides.flatMap((side) => Object.keys(variants).map((name) => `${name} ${side}`))];
}

/** Names also come with the entries of other phones: an unknown one has no protocol. */
export function protocolCalled(name: string): ProtocolDefinition | undefined {
  const [side, hospital] = name.split(' ').reverse();
  if (side !== 'adult' && side !== 'pediatric') return undefined;
  if (hospital === undefined) return initialCB(side === 'pediatric');
  return Object.hasOwn(variants, hospital) ? variant(hospital as Variant, side) : undefined;
}
