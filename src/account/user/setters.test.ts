import AsyncStorage from '@react-native-async-storage/async-storage';

import {AppConfig} from '@/core/config';
import {storeGet} from '@/core/storage';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {createAppStore} from '@/shell/testing';

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

let app: ReturnType<typeof createAppStore>;
beforeEach(async () => {
  await AsyncStorage.clear();
  app = createAppStore();
});

const DOSES = {bands: [], calculations: [{calc_name: '41703', calc: '%KG%', display: '%C1%mg'}]};

test.each([[DOSES], [JSON.stringify(DOSES, null, 2)]])(
  'a dose table may come as record or text: %j',
  async (given) => {
    app.operations.setPALSMetadata(given);
    expect(app.getState().user.PALSMetadata).toEqual(DOSES);
    expect(await storeGet('PALS_METADATA')).toBe(JSON.stringify(DOSES));
  },
);

test('text that is no record changes nothing', async () => {
  expect(() => app.operations.setSepsisMetadata('broken')).toThrow();
  expect(app.getState().user.SepsisMetadata).toEqual({});
  expect(await storeGet('SEPSIS_METADATA')).toBeNull();
});

test('a step or question that is missing in a protocol costs no event', () => {
  const weight = {id: 4121, name: 'PatientWeight', type: 'freeTextNumber', options: [null]};
  app.operations.setSepsisMetadata({
    custom: {},
    steps: [null, {text: 'Bundle', questions: [null, weight]}, {}],
  });
  app.operations.create({typeId: CareScenarioIds.SEPSISID, ownerId: 7});
  const {steps} = app.getState().scenario;
  // both are found by their places
  expect(steps).toHaveLength(3);
  expect(steps[1]!.questions[1]).toMatchObject({id: 4121, options: [{}]});
});

test('a changed name leaves the hospital, in the state and on the phone', async () => {
  app.operations.setUserInfo(7, 'Ann', 'Lee', 'North', 'RN', {entity_id: 12, domain: 'north.example'});
  app.operations.setUserInfo(7, 'Anna', 'Lee', 'North', 'RN');
  const entity = {entity_id: 12, domain: 'north.example'};
  expect(app.getState().user).toMatchObject({FirstName: 'Anna', Entity: entity});
  app.operations.setUserInfo(7, 'Anna', 'Lee', 'North', null as never);
  expect(app.getState().user.Title).toBe('');
  expect(JSON.parse((await storeGet('USER_INFO'))!)).toMatchObject({first: 'Anna', entity});
});

test('the choice of a finger or face is forgotten, not stored as refused', async () => {
  app.operations.setTouchIdEnabled(true);
  app.operations.clearTouchIdEnabled();
  expect(app.getState().user.TouchIdEnabled).toBe(false);
  expect(await storeGet('TOUCH_ID_ENABLED')).toBeNull();
});

test.each([
  ['joe@larkspur.example', true],
  ['ann@north.example', false],
  [undefined as unknown as string, false],
])('%s belongs to the hospital with answers of its own: %s', (email, belongs) => {
  app.operations.setCurrentUser(email);
  expect(AppConfig.larkspurUser).toBe(belongs);
});
