/*
 * Checks that the clocks follow the time by themselves while React draws the tree only once, and
 * that a new start shows immediately. A small countdown gives a text, a bar and an arc the same
 * remaining time, and the test reads all three from the page: at the start, after three faked
 * seconds (10 - 3 = 7) and after a restart.
 */
import {act, Profiler, useState} from 'react';
import {View} from 'react-native';

import {ClockArc, ClockText, ClockView} from './clocks';
import {pageText, press, show} from './testPage';
import {Touchable} from './Touchable';

const LENGTH = 10;

function Countdown() {
  const [start, setStart] = useState(() => Date.now());
  const left = () => LENGTH - (Date.now() - start) / 1000;
  return (
    <View>
      <ClockText read={() => `${left()} s`} />
      <ClockView testID="bar" changes="left" read={() => `${left()}%`} />
      <svg>
        <ClockArc testID="arc" read={left} />
      </svg>
      <Touchable aria-label="Again" onPress={() => setStart(Date.now())} />
    </View>
  );
}

test('a second writes the clocks without a redraw, and one that starts again shows its whole time at once', async () => {
  jest.useFakeTimers({now: new Date('2024-03-05T10:00:00Z')});
  const drawn = jest.fn();
  show(
    <Profiler id="clocks" onRender={drawn}>
      <Countdown />
    </Profiler>,
  );
  const shown = () => [
    pageText(),
    document.querySelector<HTMLElement>('[data-testid="bar"]')!.style.left,
    document.querySelector('circle')!.getAttribute('stroke-dashoffset'),
  ];
  expect(shown()).toEqual(['10 s', '10%', '10']);
  act(() => jest.advanceTimersByTime(3000));
  expect(shown()).toEqual(['7 s', '7%', '7']);
  // Counted before the press, because a new start is state and does draw the countdown again.
  expect(drawn).toHaveBeenCalledTimes(1);
  await press('Again');
  expect(shown()).toEqual(['10 s', '10%', '10']);
  // The clocks leave the page while the faked timers still run, so they stop on the same timers
  // they started on.
  show(null);
  jest.useRealTimers();
});
