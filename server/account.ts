/*
 * Answers requests about the account that sends them: reading it, and changing its names,
 * password, PIN, push token and kind of code. The handlers expect the account on the request
 * already, and change that object in place. Input that breaks a rule throws a Refusal before
 * anything is stored.
 */
import type {FastifyInstance} from 'fastify';

import type {Account} from './accounts';
import {entityOf, type Data} from './data';
import {sepsisProtocol} from './protocols/sepsis';
import {strokeProtocol} from './protocols/stroke';
import {Refusal} from './refusal';
import {mailToken, passwordFault} from './signin';

/** The kinds of code that the account offers, by the number that the settings send. */
const patientTypeFeatures = ['CodeBluePALSAndAdult', 'CodeBlueAdultOnly', 'CodeBluePALSOnly'];

function userInformation(data: Data, account: Account): Record<string, unknown> {
  const {user_id, email, first_name, last_name, title, org, eula, pin, features, verified, info} = account;
  // An account whose entity_id matches no hospital still gets an answer, with an empty entity_name
  // and a null entity.
  const entity = entityOf(data, account);
  // The fields are named one by one, which keeps password and wrongPasswords out of the answer. As
  // info is spread last, it replaces fields of the same name.
  return {
    user_id,
    email,
    first_name,
    last_name,
    title,
    org,
    entity_name: entity?.name ?? '',
    entity: entity ?? null,
    eula,
    pin,
    name: features,
    emr_connection: account.emr,
    unverified_entity_user: !verified,
    SepsisMetadata: JSON.stringify(sepsisProtocol),
    StrokeMetadata: JSON.stringify(strokeProtocol),
    HeartAttackMetadata: JSON.stringify({custom: {}, steps: []}),
    PalsMetadata: '{}',
    ...info,
  };
}

export function accountRoutes(app: FastifyInstance, data: Data): void {
  app.get('/user', ({account}) => userInformation(data, account));

  app.put<{Body: Partial<Account> | undefined}>('/user', ({account, body}) => {
    // Other fields in the body, such as roles or entity_id, are ignored. A missing field keeps its
    // old value, but an empty text is stored.
    for (const field of ['first_name', 'last_name', 'title', 'org'] as const) {
      const value = body?.[field];
      if (typeof value === 'string') account[field] = value;
    }
    return {ok: true};
  });

  app.put<{Body: {old_password?: string; new_password?: string} | undefined}>(
    '/user/password',
    ({account, body}) => {
      // A missing body fails this comparison too, so body is defined below.
      if (body?.old_password !== account.password) {
        throw new Refusal(400, 'hashedPassword is not the hash of the given password');
      }
      return setPassword(account, body.new_password);
    },
  );

  app.post<{Body: {new_password?: string} | undefined}>('/user/set/password', ({account, body}) =>
    setPassword(account, body?.new_password),
  );

  app.post('/user/eula', ({account}) => {
    account.eula = true;
    return {ok: true};
  });

  app.post<{Body: {pin?: unknown} | undefined}>('/user/pin', ({account, body}) => {
    const pin = body?.pin;
    // The PIN travels as a number, so 42 stands for 0042. 0 passes as well, and has the same
    // effect as "/user/pin/disable".
    if (typeof pin !== 'number' || !Number.isInteger(pin) || pin < 0 || pin > 9999) {
      throw new Refusal(400, 'A PIN has four digits');
    }
    account.pin = pin;
    return {ok: true};
  });

  app.get('/user/pin/disable', ({account}) => {
    account.pin = 0;
    return {ok: true};
  });

  app.post<{Body: {fcm_token?: string} | undefined}>('/user/fcm', ({account, body}) => {
    account.fcm_token = body?.fcm_token ?? '';
    return {ok: true};
  });

  app.get('/user/confirm', ({account}) => {
    mailToken(data, account.email, 'Verify Account');
    return {ok: true};
  });

  app.post<{Body: {pref?: number} | undefined}>('/user/pals', ({account, body}) => {
    // Without pref the index is -1, which finds nothing and leads to the refusal, like a number
    // above 2.
    const chosen = patientTypeFeatures[body?.pref ?? -1];
    if (!chosen) throw new Refusal(400, 'Unknown patient type');
    // The other kinds are taken out first, so exactly one remains. With pref 2, Handoff and
    // CodeBluePALSAndAdult become Handoff and CodeBluePALSOnly.
    account.features = [...account.features.filter((name) => !patientTypeFeatures.includes(name)), chosen];
    return account.features;
  });
}

/**
 * Both password routes end here, so they share the rules of passwordFault. The "!" below relies on
 * it finding fault with undefined.
 */
function setPassword(account: Account, password: string | undefined): {ok: true} {
  const fault = passwordFault(password);
  if (fault) throw new Refusal(400, fault);
  account.password = password!;
  return {ok: true};
}
