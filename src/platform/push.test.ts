interface Tap {
  notification: {request: {identifier: string; content: object; trigger: object}};
}
let mockTap: Tap | null = null;
jest.mock('expo-notifications', () => ({
  setNotificationHandler: () => undefined,
  getLastNotificationResponse: () => mockTap,
  clearLastNotificationResponse: () => (mockTap = null),
}));

const {launchMessage} = jest.requireActual<typeof import('./push')>('./push.ts');

const turnTo = (visibility: 'hidden' | 'visible') => {
  Object.defineProperty(document, 'visibilityState', {value: visibility, configurable: true});
  document.dispatchEvent(new Event('visibilitychange'));
};

test('a phone that a silent message has started unseen still knows what it was opened for, once', async () => {
  turnTo('hidden');
  const launch = launchMessage();
  const content = {
    title: 'Sepsis 3 Hour Bundle Approaching',
    body: 'Room 12',
    data: {patient_scenario_id: 42},
  };
  mockTap = {notification: {request: {identifier: 'a', content, trigger: {type: 'date'}}}};
  turnTo('visible');
  expect((await launch)?.data).toMatchObject({
    title: content.title,
    patient_scenario_id: 42,
    opened_from_tray: 1,
  });
  expect(await launchMessage()).toBeNull();
});
