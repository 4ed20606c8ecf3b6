/*
 * Runs the same expectations against the phone's and the browser's way of playing sounds, then
 * tests the element that plays one on a screen. Both sets of replaced audio classes write into one
 * list of what is heard at the moment, so a test can look there whichever player it uses. A sound
 * enters the list when it starts and leaves it when it is paused, stopped or ended. The list is
 * emptied before each test.
 */
import {act} from 'react';

import {pageText, show} from '@/ui/testPage';

import type {PlayingSound, SoundOptions} from './sound';
import {Sound} from './soundElement';

/** What is heard at the moment, and how a sound comes to its end. */
interface Heard {
  file: unknown;
  loop: boolean;
  muted: () => boolean;
  end: () => void;
}
/**
 * The names begin with "mock" because Jest lets the factory of a mocked module use outer variables
 * only under such names.
 */
let mockHeard: Heard[] = [];
const mockSilence = (sound: Heard) => (mockHeard = mockHeard.filter((other) => other !== sound));

jest.mock('expo-asset', () => ({Asset: {fromModule: (file: unknown) => ({uri: file})}}));

/** The phone's player. A removed one goes on, as the real one does. */
jest.mock('expo-audio', () => ({
  setAudioModeAsync: () => Promise.resolve(),
  createAudioPlayer(file: unknown) {
    // Filled in when the player gets its listener, so a sound can be ended only after that.
    let told: (status: object) => void;
    const player = {
      loop: false,
      muted: false,
      // Read from the list each time: a test that empties the list makes the player look
      // interrupted, without any status being told.
      get playing() {
        return mockHeard.includes(heard);
      },
      addListener: (_event: string, listener: typeof told) => (told = listener),
      play: () => mockHeard.push(heard),
      pause: () => mockSilence(heard),
      remove: () => undefined,
      release: () => undefined,
    };
    const heard: Heard = {
      file,
      get loop() {
        return player.loop;
      },
      // A function, so that a later change of the player shows in an entry made earlier.
      muted: () => player.muted,
      end: () => told({didJustFinish: true}),
    };
    return player;
  },
}));

class Gain {
  gain: {value: number};
  constructor(_context: unknown, {gain}: {gain: number}) {
    this.gain = {value: gain};
  }
  connect = () => undefined;
}
class Source {
  onended = () => undefined;
  heard: Heard;
  volume!: Gain;
  constructor(_context: unknown, {buffer, loop}: {buffer: unknown; loop: boolean}) {
    // Stopping comes through here too, as a browser also reports the end of a source that was
    // stopped. The code under test has to tell the two apart.
    const end = () => (mockSilence(this.heard), this.onended());
    this.heard = {file: buffer, loop, muted: () => this.volume.gain.value === 0, end};
  }
  connect = (volume: Gain) => (this.volume = volume);
  start = () => void mockHeard.push(this.heard);
  stop = () => this.heard.end();
}

beforeAll(() => {
  // The name of the file passes through fetching and decoding unchanged, so it arrives as the
  // buffer and can be compared in the list.
  const fetchFile = async (file: unknown) => ({arrayBuffer: async () => file});
  class AudioContext {
    decodeAudioData = async (bytes: unknown) => bytes;
  }
  Object.assign(globalThis, {AudioContext, GainNode: Gain, AudioBufferSourceNode: Source, fetch: fetchFile});
});
beforeEach(() => (mockHeard = []));

/**
 * A timer fires after the promises that are already under way, so loading and decoding are done by
 * then; `act` lets React finish its updates as well.
 */
const settled = () => act(() => new Promise<void>((resolve) => setTimeout(resolve)));

type Play = (file: string, options?: SoundOptions) => PlayingSound;
/**
 * The endings are written out so that both versions load in one run, whichever of them a plain
 * import would find.
 */
const players: Record<string, Play> = {
  phone: jest.requireActual('./sound.ts').playSound,
  browser: jest.requireActual('./sound.web.ts').playSound,
};

describe.each(Object.entries(players))('on a %s', (_where, play) => {
  test('a prompt is heard beside the metronome, and tells its end once', async () => {
    const told: string[] = [];
    const metronome = play('metronome', {loop: true, onEnd: () => told.push('metronome')});
    play('prompt', {muted: true, onStart: () => told.push('start'), onEnd: () => told.push('end')});
    await settled();
    expect(mockHeard.map(({file, loop, muted}) => [file, loop, muted()])).toEqual([
      ['metronome', true, false],
      ['prompt', false, true],
    ]);
    // The prompt started second. Once it has ended, the metronome is the only entry left, at index
    // 0.
    mockHeard[1]!.end();
    expect(told).toEqual(['start', 'end']);

    metronome.setMuted(true);
    expect(mockHeard[0]!.muted()).toBe(true);
    metronome.stop();
    // Stopping twice must do no harm, and neither stop may call `onEnd`: the list of what was told
    // stays the same below.
    metronome.stop();
    expect(mockHeard).toEqual([]);
    expect(told).toEqual(['start', 'end']);
  });

  test('what is stopped before it could begin is never heard', async () => {
    play('prompt').stop();
    await settled();
    expect(mockHeard).toEqual([]);
  });
});

test('a call silences a phone: the metronome goes on after it, and a prompt is heard to its end', () => {
  jest.useFakeTimers();
  const told: string[] = [];
  const metronome = players.phone!('metronome', {loop: true});
  players.phone!('prompt', {onEnd: () => told.push('end')});
  // Stands for the call: both sounds fall silent, but neither player reports an end. Within a
  // second both must be heard again.
  mockHeard = [];
  jest.advanceTimersByTime(1000);
  expect(mockHeard.map(({file}) => file)).toEqual(['metronome', 'prompt']);
  mockHeard[1]!.end();
  metronome.stop();
  mockHeard = [];
  // After a real end or a stop, nothing may start again, however often the player is looked at in
  // these five seconds.
  jest.advanceTimersByTime(5000);
  expect([told, mockHeard]).toEqual([['end'], []]);
  jest.useRealTimers();
});

test('a sound is heard as long as its element is there', async () => {
  const files = () => mockHeard.map(({file, muted}) => `${file}${muted() ? ', muted' : ''}`);
  const metronome = (tempo: number, muted = false) => <Sound file={`${tempo}`} loop muted={muted} />;
  show(<>{metronome(100)}</>);
  await settled();
  expect(files()).toEqual(['100']);
  // The element stays in its place and gets another file, so the old sound has to go before only
  // the new one is heard.
  show(<>{metronome(120, true)}</>);
  await settled();
  expect(files()).toEqual(['120, muted']);
  show(null);
  // Checked without waiting: the sound must stop in the same step that removes the element.
  expect(files()).toEqual([]);
});

test('a phone that can play nothing shows its screen all the same', () => {
  jest.spyOn(jest.requireActual('./sound.web.ts'), 'playSound').mockImplementationOnce(() => {
    throw new Error('No player is left');
  });
  show(
    <>
      Compressions
      <Sound file="prompt" />
    </>,
  );
  expect(pageText()).toBe('Compressions');
});
