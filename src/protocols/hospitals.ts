/**
 * What the hospitals with protocols of their own get: found by the signed-in user's entity, anew at each call, so
 * that the next user of a phone gets what is right for them.
 */
import {getState} from '@/core/runtime';
import {QUICK_LAUNCH_ENTITIES, quickComments, quickCommentsPALS} from '@/scenariomodel/constants';
import type {ProtocolDefinition} from '@/scenariomodel/types';

import {pals_json_bands_master} from './activeTable';
import {
  initialCB,
  initialCBDunmere,
  initialCBFenmarch,
  initialCBOrrin,
  initialCBQuillon,
  initialCBTalbeck,
  initialWickmere,
  type ProtocolSelector,
} from './definitions';
import {freeze} from './freeze';
import type {HospitalTable, PALSMetadata} from './types';

interface Hospital {
  key: string;
  protocol: ProtocolSelector;
  /** Loaded when first asked for: nobody needs the tables of six hospitals. */
  table: () => HospitalTable;
}

/** In the order in which they are tried. */
const HOSPITALS: readonly Hospital[] = [
  {key: 'QUILLON', protocol: initialCBQuillon, table: () => freeze(require('./data/hospitals/quillon.json'))},
  {
    key: 'FENMARCH',
    protocol: initialCBFenmarch,
    table: () => freeze(require('./data/hospitals/fenmarch.json')),
  },
  {key: 'ORRIN', protocol: initialCBOrrin, table: () => freeze(require('./data/hospitals/orrin.json'))},
  {key: 'TALBECK', protocol: initialCBTalbeck, table: () => freeze(require('./data/hospitals/talbeck.json'))},
  {
    key: 'MIREFIELD',
    protocol: initialCBDunmere,
    table: () => freeze(require('./data/hospitals/mirefield.json')),
  },
  {
    key: 'WICKMERE',
    protocol: initialWickmere,
    table: () => freeze(require('./data/hospitals/wickmere.json')),
  },
];

type Client = string | null | undefined;

/** A hospital without a code or domain in the settings matches nobody: every text contains the empty one. */
function hospitalOf(client: Client, names: readonly ('id' | 'domain')[]): Hospital | undefined {
  if (!client) return undefined;
  return HOSPITALS.find(({key}) => {
    const entity = QUICK_LAUNCH_ENTITIES[key];
    return names.some((name) => entity?.[name] && client.includes(entity[name]));
  });
}

/** Of the app's state, only the signed-in user's entity counts here. */
interface WithEntity {
  user?: {Entity?: {domain?: string} | null};
}

function signedInState(): WithEntity | undefined {
  try {
    return getState();
  } catch {
    return undefined; // the app hasn't started: a protocol is there all the same
  }
}

/** The code-blue protocol of the user's hospital, pediatric for true. There always is one. */
export function getInitialCB(state: WithEntity | null | undefined, isPALS: boolean): ProtocolDefinition {
  const domain = state?.user?.Entity?.domain || signedInState()?.user?.Entity?.domain;
  return (hospitalOf(domain, ['domain'])?.protocol ?? initialCB)(isPALS);
}

/** A hospital's own table, from its code or e-mail domain within the text. */
export const initialPALSCalcs = (client: Client): HospitalTable | undefined =>
  hospitalOf(client, ['id', 'domain'])?.table();

export const getPALSByClient = (client: Client): HospitalTable | PALSMetadata =>
  initialPALSCalcs(client) ?? pals_json_bands_master;

/** Comments to add with one tap. Hospitals without their own get the app's. */
export function getQuickComments(client: Client, kind: 'adult' | 'pals'): readonly string[] {
  const own = getPALSByClient(client).calculations.find(
    ({calc_name}) => calc_name === `quick_comments_${kind}`,
  );
  if (own?.display) return own.display.split('||');
  return kind === 'pals' ? quickCommentsPALS : quickComments;
}
