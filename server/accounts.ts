/** The hospitals and people on a new server. All have the same password. */

export const PASSWORD = 'Secret99';

interface Facility {
  entity_id: number;
  name: string;
}

/**
 * Children and transfer facilities carry just an id and a name, and aren't in the list that
 * entityOf searches: it finds 12, but not 121.
 */
export interface Entity extends Facility {
  domain: string;
  children: Facility[];
  transfer_facilities: Facility[];
  communications: {contact_name: string; val: string}[];
  default_send_email: string;
}

/**
 * Routes change these objects in place. The user_id must be unique, because accountById takes the
 * first match.
 */
export interface Account {
  user_id: number;
  /**
   * Must be stored trimmed and in lower case. accountByEmail converts only the address it is
   * given, so a stored capital letter would make the account impossible to find.
   */
  email: string;
  password: string;
  first_name: string;
  last_name: string;
  title: string;
  org: string;
  roles: number[];
  /**
   * The entity_id of an Entity. worksAt treats 0 as no hospital, and refuses it even if an event
   * has 0 too.
   */
  entity_id: number;
  /** A number, so without leading zeros. 0 means that there is no PIN. */
  pin: number;
  eula: boolean;
  /**
   * Goes to the app under the key "name". POST "/user/pals" puts a new array here instead of
   * changing the old one.
   */
  features: string[];
  emr: boolean;
  /** False until a new person has confirmed the e-mail address. */
  verified: boolean;
  /**
   * Infinity locks the account: the control route "/account" sets it for locked, and 0 to unlock.
   * Counting further can't change Infinity.
   */
  wrongPasswords: number;
  fcm_token: string;
  /** Fields that tests set in the answer to GET "/user". */
  info: Record<string, unknown>;
}

/** Addresses that can't sign in, with the reason. They belong to no account. */
export const refusedAddresses: ReadonlyMap<string, string> = new Map([
  ['locked@north.example', 'Account is locked'],
  ['expired@north.example', 'Account has expired'],
  ['elsewhere@north.example', 'Unknown network'],
]);

/** Domains of private addresses. No employer gives these out. */
export const privateMailDomains: ReadonlySet<string> = new Set(['freemail.example']);

/** People of this hospital sign in on its own page. */
export const SIGN_ON_ENTITY = 15;

/**
 * Accounts take a copy of this list, so a change to the list of one reaches neither this constant
 * nor the other accounts. It names just one of the three kinds of code, as "/user/pals" also
 * leaves it.
 */
const allButNoPhi = [
  'RealTimeDocument',
  'Handoff',
  'CodeBluePALSAndAdult',
  'CodeBlueDocEdit',
  'ProviderNotified',
  'CodeBluePhotos',
  'Pictures',
  'EMRShowAllPatients',
  'CodeBlueAudio',
  'Email',
];

/**
 * The arrays are made anew on each call, so hospitals don't share them. Whatever is in more
 * replaces the default, because it is spread last.
 */
function entity(entity_id: number, name: string, domain: string, more: Partial<Entity> = {}): Entity {
  return {
    entity_id,
    name,
    domain,
    children: [],
    transfer_facilities: [],
    communications: [],
    default_send_email: '',
    ...more,
  };
}

/**
 * A function and not a constant, because freshData calls it again for a reset. It then gets new
 * objects, without the changes made to the old ones.
 */
export function startEntities(): Entity[] {
  return [
    entity(12, 'North Hospital', 'north.example', {
      children: [
        {entity_id: 121, name: 'North Main Campus'},
        {entity_id: 122, name: 'North Lakeside'},
      ],
      transfer_facilities: [{entity_id: 123, name: 'North Regional Heart Center'}],
      communications: [{contact_name: 'Dr Hale', val: '555-0101'}],
      default_send_email: 'records@north.example',
    }),
    entity(13, 'South Hospital', 'south.example'),
    entity(14, 'Quillon', 'quillon.example'),
    entity(SIGN_ON_ENTITY, 'Harbor Clinic', 'sso.example'),
    entity(16, 'Fenmarch', 'fenmarch.example'),
    entity(17, 'Orrin', 'orrin.example'),
    entity(18, 'Talbeck', 'talbeck.example'),
    entity(19, 'Mirefield', 'mirefield.example'),
    entity(20, 'Wickmere', 'wickmere.example'),
  ];
}

/**
 * The picked fields have no default, so the compiler reports a call that forgets one. The rest may
 * be left out. Since given is spread last it wins: user 9 passes eula false, which replaces true,
 * and keeps the default pin of 0, so that person starts with neither accepted terms nor a PIN.
 */
export function newAccount(
  given: Pick<Account, 'user_id' | 'email' | 'first_name' | 'last_name' | 'title' | 'entity_id'> &
    Partial<Account>,
): Account {
  return {
    password: PASSWORD,
    org: '',
    roles: [1],
    pin: 0,
    eula: true,
    features: [],
    emr: false,
    verified: true,
    wrongPasswords: 0,
    fcm_token: '',
    info: {},
    ...given,
  };
}

/** Each works in a hospital with its own kind of code. The app finds the hospital by the e-mail domain. */
const nurses = [
  [11, 'eve@quillon.example', 'Eve', 'Orr', 14],
  [16, 'fay@fenmarch.example', 'Fay', 'Dunn', 16],
  [17, 'gil@orrin.example', 'Gil', 'Marr', 17],
  [18, 'hal@talbeck.example', 'Hal', 'Penn', 18],
  [19, 'ida@mirefield.example', 'Ida', 'Voss', 19],
  [20, 'jon@wickmere.example', 'Jon', 'Tate', 20],
] as const;

/**
 * All ids here are below 100, where lastIds.user starts, so ids counted up from there don't meet
 * them. User ids and hospital ids are separate series: user 11 works in hospital 14, and user 14
 * in hospital 12. User 14 also has an address outside the hospital's domain, which entityOf
 * doesn't mind, since it compares entity_id alone.
 */
export function startAccounts(): Account[] {
  return [
    newAccount({
      user_id: 7,
      email: 'ann@north.example',
      first_name: 'Ann',
      last_name: 'Lee',
      title: 'RN',
      entity_id: 12,
      pin: 1234,
      features: [...allButNoPhi],
      emr: true,
    }),
    newAccount({
      user_id: 8,
      email: 'bob@north.example',
      first_name: 'Bob',
      last_name: 'Ray',
      title: 'MD',
      entity_id: 12,
      pin: 1234,
      features: [...allButNoPhi],
      emr: true,
    }),
    newAccount({
      user_id: 9,
      email: 'cat@north.example',
      first_name: 'Cat',
      last_name: 'Moe',
      title: 'PA',
      entity_id: 12,
      eula: false,
      emr: true,
    }),
    newAccount({
      user_id: 10,
      email: 'dan@south.example',
      first_name: 'Dan',
      last_name: 'Fox',
      title: 'MD',
      entity_id: 13,
      pin: 1234,
      features: ['NOPHI', 'CodeBluePALSAndAdult'],
    }),
    ...nurses.map(([user_id, email, first_name, last_name, entity_id]) =>
      newAccount({
        user_id,
        email,
        first_name,
        last_name,
        title: 'RN',
        entity_id,
        pin: 1234,
        features: ['CodeBluePALSAndAdult', 'CodeBlueAudio'],
      }),
    ),
    newAccount({
      user_id: 14,
      email: 'lou@larkspur.example',
      first_name: 'Lou',
      last_name: 'Kerr',
      title: 'RN',
      entity_id: 12,
      pin: 1234,
      features: [...allButNoPhi],
      emr: true,
    }),
    newAccount({
      user_id: 13,
      email: 'sam@sso.example',
      first_name: 'Sam',
      last_name: 'Roe',
      title: 'MD',
      entity_id: SIGN_ON_ENTITY,
      features: ['CodeBluePALSAndAdult'],
    }),
  ];
}
