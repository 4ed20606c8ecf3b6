/*
 * Checks that a user's entity leads to the right hospital's protocol, quick comments and dose
 * table. The settings of the hospitals are replaced by made-up ones, while the protocols and
 * tables are the real ones, so the expected numbers of comments follow the data files. Lookups go
 * by domain or code and fall back to the app's defaults. The runtime stays unset until the test of
 * the signed-in user sets it, and isn't reset afterwards, so tests that rely on its absence have
 * to come before.
 */
import {Logger} from '@/core/logger';
import {setRuntime} from '@/core/runtime';

import {getInitialCB, getQuickComments, initialCB, setPALSJSON} from '.';
import {
  initialCBDunmere,
  initialCBFenmarch,
  initialCBOrrin,
  initialCBQuillon,
  initialCBTalbeck,
} from './definitions';
import {initialPALSCalcs} from './hospitals';

// Jest moves this above the imports, so hospitals.ts already sees these entities. The other
// constants stay real, since the default quick comments come from there.
jest.mock('@/scenariomodel/constants', () => ({
  ...jest.requireActual('@/scenariomodel/constants'),
  QUICK_LAUNCH_ENTITIES: {
    QUILLON: {id: 'QLN', domain: 'quillon.example'},
    FENMARCH: {id: 'FNM', domain: 'fenmarch.example'},
    ORRIN: {id: 'ORN', domain: 'orrin.example'},
    TALBECK: {id: 'TLB', domain: 'talbeck.example'},
    MIREFIELD: {id: 'MRF', domain: 'mirefield.example'},
    WICKMERE: {id: '', domain: ''},
  },
}));

/**
 * Without a domain the Entity is null, which sends getInitialCB on to the runtime's state.
 */
const stateOf = (domain?: string) => ({user: {Entity: domain === undefined ? null : {domain}}});
const DEFAULT_COMMENTS = ['End Tidal CO2', 'Backboard Placed'];
const TALBECK_COMMENTS = [
  'End Tidal CO2',
  'Backboard Placed',
  'Lucas device in place',
  'Verbal Order by MD',
  'Family updated',
];

test.each([
  ['quillon.example', initialCBQuillon, 5, 3],
  ['icu.fenmarch.example', initialCBFenmarch, 2, 2],
  ['orrin.example', initialCBOrrin, 2, 2],
  ['talbeck.example', initialCBTalbeck, 5, 5],
  ['mirefield.example', initialCBDunmere, 2, 2],
  ['wickmere.example', initialCB, 2, 2],
  // two hospitals in one text: the earlier one
  ['talbeck.example.quillon.example', initialCBQuillon, 5, 3],
  ['Quillon.example', initialCB, 2, 2],
  // an empty setting is no part of anybody's domain
  ['elsewhere.example', initialCB, 2, 2],
])('a user of %s gets the protocol and quick comments of the hospital', (domain, selector, adult, pals) => {
  for (const isPALS of [true, false]) {
    // `toBe` asks for the same object: a selector that built its protocol anew at each call would
    // fail here.
    expect(getInitialCB(stateOf(domain), isPALS)).toBe(selector(isPALS));
  }
  expect(getQuickComments(domain, 'adult')).toHaveLength(adult);
  expect(getQuickComments(domain, 'pals')).toHaveLength(pals);
});

test('quick comments are texts to tap, found by the code of a hospital too', () => {
  expect(getQuickComments('TLB', 'pals')).toEqual(TALBECK_COMMENTS);
  expect(getQuickComments(undefined, 'pals')).toEqual(DEFAULT_COMMENTS);
});

test('without an entity at hand the signed-in user decides, and before the start the default', () => {
  expect(getInitialCB(undefined, true)).toBe(initialCB(true));
  const signedIn = (domain: string) =>
    setRuntime({store: {getState: () => stateOf(domain)}} as unknown as Parameters<typeof setRuntime>[0]);
  signedIn('orrin.example');
  expect(getInitialCB(stateOf(), true)).toBe(initialCBOrrin(true));
  signedIn('quillon.example');
  expect(getInitialCB(undefined, false)).toBe(initialCBQuillon(false));
});

const TABLES = ['QLN', 'FNM', 'ORN', 'TLB', 'MRF'];

test.each(TABLES)('the fixed doses of the table %s are plain numbers', (id) => {
  const rows = initialPALSCalcs(id)!.bands.flatMap(({calculations}) => calculations ?? []);
  const figures = rows.flatMap(({calc}) => calc!.split('||')).filter((text) => text && !/%KG%/.test(text));
  // Without any figures the next check would pass on an empty list.
  expect(figures.length).toBeGreaterThan(0);
  // A number must survive the way to Number and back: '0.5' does, while '0.50' comes back as '0.5'
  // and '5 mg' as 'NaN', and both would be listed.
  expect(figures.filter((text) => String(Number(text)) !== text)).toEqual([]);
});

test.each(TABLES)('no child is dosed by the table %s', (id) => {
  const table = initialPALSCalcs(id)!;
  jest.spyOn(console, 'debug').mockImplementation();
  const warning = jest.spyOn(Logger, 'logWarning').mockImplementation();
  // @ts-expect-error: the compiler refuses it, and so does the check when it runs
  expect(setPALSJSON(table)).toBe(false);
  expect(warning).toHaveBeenCalled();
});
