/**
 * Runs the phone's message code against a replaced notification module, with the visibility of the
 * page standing for the app being open or left. The mocks share two variables: one holds the tap
 * that launched the app, the other the callback for later taps. The identifier of the launch stays
 * behind in the module, so the second test taps a notification with another one.
 */
interface Tap {
  notification: {request: {identifier: string; content: object; trigger: object}};
}
let mockTap: Tap | null = null;
let mockTapped: ((tap: Tap) => void) | undefined;
jest.mock('expo-notifications', () => ({
  setNotificationHandler: () => undefined,
  getLastNotificationResponse: () => mockTap,
  clearLastNotificationResponse: () => (mockTap = null),
  addNotificationResponseReceivedListener: (listener: typeof mockTapped) => (mockTapped = listener),
}));

const {launchMessage, onPushOpened} = jest.requireActual<typeof import('./push')>('./push.ts');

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
  // Set while the page is hidden: the waiting call looks for a tap again only once the page is
  // visible.
  turnTo('visible');
  expect((await launch)?.data).toMatchObject({
    title: content.title,
    patient_scenario_id: 42,
    opened_from_tray: 1,
  });
  expect(await launchMessage()).toBeNull();
});

test('what was tapped is told once the app is back: by then it may have locked itself', async () => {
  const heard: unknown[] = [];
  onPushOpened(({title}) => heard.push(title));
  turnTo('hidden');
  mockTapped!({notification: {request: {identifier: 'b', content: {title: 'Sepsis'}, trigger: {}}}});
  await Promise.resolve();
  expect(heard).toEqual([]);
  turnTo('visible');
  await Promise.resolve();
  expect(heard).toEqual(['Sepsis']);
});
