/*
 * Drives `DateTimeField` together with its picker, from the press to the value given to
 * `onChange`. The phone's clock is faked before each test, because the latest time on offer
 * depends on the moment of the press. The last cases cover the hour that occurs twice when clocks
 * are set back.
 */
import {beginClock, followStart} from '@/core/present';

import {DateTimeField} from './DateTimeField';
import {LayerHost} from './LayerHost';
import {buttons, pageText, press, pressTestId, radios, show} from './testPage';

const onChange = jest.fn();

/**
 * The picker is drawn by `LayerHost`, not by the field, so both have to be on the page.
 */
function showField(value: Date | null) {
  show(
    <LayerHost>
      <DateTimeField
        value={value}
        format="MM/DD/YYYY HH:mm"
        placeholder="No Event Date/Time Set"
        onChange={onChange}
      />
    </LayerHost>,
  );
}

beforeAll(() => {
  // jsdom does no layout and would report a height of 0. The resize event makes listeners read the
  // new value.
  Object.defineProperty(document.documentElement, 'clientHeight', {value: 844});
  window.dispatchEvent(new Event('resize'));
});
beforeEach(() => {
  onChange.mockClear();
  jest.useFakeTimers({now: new Date(2024, 2, 5, 14, 35, 20)});
});
afterEach(() => jest.useRealTimers());

test('shows its time or its placeholder, and reports nothing when left by Cancel', async () => {
  showField(null);
  expect(pageText()).toBe('No Event Date/Time Set');
  showField(new Date(2024, 2, 4, 9, 5));
  expect(pageText()).toBe('03/04/2024 09:05');
  await pressTestId('dateTimeField');
  await press('Hour 11');
  await press('Cancel');
  expect(onChange).not.toHaveBeenCalled();
  expect(pageText()).toBe('03/04/2024 09:05');
});

test('gives the chosen time', async () => {
  showField(new Date(2024, 2, 4, 9, 5));
  await pressTestId('dateTimeField');
  await press('Day Sun, Mar 3');
  await press('Hour 10');
  await press('Minute 07');
  await press('Confirm');
  expect(onChange).toHaveBeenCalledWith(new Date(2024, 2, 3, 10, 7));
});

test('the latest time that can be chosen is that of opening the picker', async () => {
  showField(new Date(2024, 2, 4, 16, 5));
  // Still the same minute as the faked start, but with 50 seconds: rounding would give 14:36, and
  // the expected 14:35 shows that seconds are cut off.
  jest.setSystemTime(new Date(2024, 2, 5, 14, 35, 50));
  await pressTestId('dateTimeField');
  expect(radios()).toContain('Hour 17');
  await press('Day Tue, Mar 5');
  // 16:05 of today is still to come: the picker goes back to the present.
  expect(radios()).toContain('Hour 14');
  expect(radios()).not.toContain('Hour 15');
  expect(radios()).not.toContain('Minute 36');
  await press('Confirm');
  expect(onChange).toHaveBeenCalledWith(new Date(2024, 2, 5, 14, 35)); // to the minute
});

test('in a code, the latest time is by its clock, not by that of a phone which is behind', async () => {
  beginClock(true);
  // Ten minutes ahead of the faked phone, which says 14:35. Confirming at once must therefore give
  // 14:45.
  followStart(new Date(2024, 2, 5, 14, 45));
  showField(null);
  await pressTestId('dateTimeField');
  await press('Confirm');
  expect(onChange).toHaveBeenCalledWith(new Date(2024, 2, 5, 14, 45));
  // The clock is kept outside the rendered field and would otherwise still count in the tests
  // below.
  beginClock(false);
});

test('the picker closes with its field', async () => {
  showField(null);
  await pressTestId('dateTimeField');
  expect(buttons()).toContain('Confirm');
  // The host stays and only the field goes, so an empty list means that the picker itself was
  // closed.
  show(<LayerHost />);
  expect(buttons()).toEqual([]);
});

// Both passes of the hour read 01 on the clock. At 07:10 UTC it is 01:10 for the second time;
// 01:15 of that pass is still to come, so minute 15 has to mean the first pass, 06:15 UTC.
test.each([
  ['07:40', '38', '07:38'], // in the second hour of that name
  ['06:40', '38', '06:38'], // in the first one
  ['07:10', '15', '06:15'], // in the first one, during the second
])('while the clocks are set back, the past hour can be chosen: at %s UTC', async (now, minute, chosen) => {
  jest.setSystemTime(new Date(`2024-11-03T${now}:20Z`)); // at 07:00 it was 01:00 again
  showField(null);
  await pressTestId('dateTimeField');
  await press(`Minute ${minute}`);
  await press('Confirm');
  expect(onChange).toHaveBeenCalledWith(new Date(`2024-11-03T${chosen}:00Z`));
});
