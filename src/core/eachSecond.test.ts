/*
 * Drives the shared beat with fake timers from 10:00:00.700, so the first whole second is 300 ms
 * away. The clocks note the times they are called with, and the tests compare those notes as time
 * is advanced or reset. The beat is module state, so each test has to stop its clocks or they
 * would run on in the next.
 */
import {eachSecond, keepBeating} from './eachSecond';

beforeEach(() => jest.useFakeTimers({now: new Date('2024-03-05T10:00:00.700Z')}));
afterEach(() => jest.useRealTimers());

test('all clocks run right after each whole second, also beside one that fails or ends', () => {
  const seen: string[] = [];
  const tick = (now: Date) => seen.push(now.toISOString().slice(17, 23));
  const stops = [
    eachSecond(() => {
      throw new Error('broken');
    }),
    eachSecond(() => stops[1]!()),
    eachSecond(tick),
    eachSecond(tick),
  ];
  // 1400 ms reach 02.100, so the beats at 01.000 and 02.000 have run for both remaining clocks,
  // which count separately although they share one function.
  jest.advanceTimersByTime(1400);
  expect(seen).toEqual(['01.000', '01.000', '02.000', '02.000']);

  stops[2]!();
  jest.advanceTimersByTime(1000);
  expect(seen).toHaveLength(5);
  stops.forEach((stop) => stop());
  expect(jest.getTimerCount()).toBe(0);
});

test('a clock that appears on a busy phone holds back no beat that is late already', () => {
  const heard: number[] = [];
  const stops = [eachSecond((now) => heard.push(now.getTime()))];
  jest.advanceTimersByTime(200);
  // Planning anew for the second clock would put the beat off until 02.000; it has to come 100 ms
  // from here.
  jest.setSystemTime(new Date('2024-03-05T10:00:01.100Z')); // the timer of the whole second has yet to run
  stops.push(eachSecond(() => undefined));
  jest.advanceTimersByTime(100);
  stops.forEach((stop) => stop());
  expect(heard).toEqual([Date.now()]);
});

test('clocks that stand still because the time was set back go on with the next press or ping', () => {
  const heard: string[] = [];
  const stop = eachSecond((now) => heard.push(now.toISOString().slice(14, 19)));
  jest.advanceTimersByTime(300);
  keepBeating(); // nothing stands still
  jest.setSystemTime(new Date('2024-03-05T09:55:00.200Z'));
  keepBeating();
  keepBeating();
  expect(heard).toEqual(['00:01', '55:00']);
  jest.advanceTimersByTime(800);
  expect(heard.slice(2)).toEqual(['55:01']);
  stop();
});
