/*
 * Runs the app in a browser and checks which sounds it starts, lets end or stops, and at which
 * second. The script injected by openCode wraps the page's fetch and Web Audio methods, carries a
 * sound's name from its URL to the node that plays it, and writes lines into one shared list. A
 * test then moves the stopped page clock by hand and calls hears, which compares the whole list
 * and empties it, so each call covers just what happened since the one before.
 */
import type {Page} from '@playwright/test';

import {button, call, expect, run, START, test} from './app';

/** Records what the page plays: when each sound started, by the page's clock, and when it ended or was stopped. */
function listen(): void {
  // Shared by reference with the page's global object, so it has to be emptied in place; a new
  // array there would leave the wrappers writing to the old one.
  const heard: string[] = [];
  const names = new WeakMap<object, string>();
  const volumes = new WeakMap<object, GainNode>();
  Object.assign(globalThis, {heard, began: 0});
  // Whole seconds since began. Until openCode sets that value it is 0, and the figure counts from
  // 1970.
  const second = () => Math.round((Date.now() - (globalThis as any).began) / 1000);

  const load = globalThis.fetch;
  globalThis.fetch = async (...request) => {
    const answer = await load(...request);
    // A URL containing sounds/GiveEpi yields GiveEpi; other answers go back to the app untouched.
    const name = /sounds\/(\w+)/.exec(answer.url)?.[1];
    if (!name) return answer;
    // A body can be read just once, so it is read here and the very same ArrayBuffer is handed on.
    // The name is found by the identity of that object, and a copy would lose it.
    const bytes = await answer.arrayBuffer();
    names.set(bytes, name);
    return {arrayBuffer: async () => bytes} as Response;
  };
  const {decodeAudioData} = AudioContext.prototype;
  AudioContext.prototype.decodeAudioData = async function (bytes: ArrayBuffer) {
    const name = names.get(bytes)!;
    const buffer = await decodeAudioData.call(this, bytes);
    // A playing node knows its decoded buffer but not the bytes, so the name moves on to the
    // buffer.
    names.set(buffer, name);
    return buffer;
  };
  const source = AudioBufferSourceNode.prototype as any;
  const {connect, start, stop} = source;
  // Has to run before start, which looks up the volume stored here.
  source.connect = function (volume: GainNode) {
    volumes.set(this, volume);
    // before the app hears of the end: it then stops what is over
    this.addEventListener('ended', () => {
      if (!this.isOver) heard.push(`${names.get(this.buffer)} was heard`);
      this.isOver = true;
    });
    return connect.call(this, volume);
  };
  source.start = function () {
    const name = names.get(this.buffer);
    // The volume is read at the moment of starting; a later change leaves the line as it is.
    const isMuted = volumes.get(this)!.gain.value === 0;
    heard.push(`${second()} ${name}${isMuted ? ', muted' : ''}`);
    start.call(this);
  };
  source.stop = function () {
    // A sound gets one closing line at most: stopping it first keeps the later ended event silent,
    // and stopping it after its end adds nothing.
    if (!this.isOver) heard.push(`${second()} ${names.get(this.buffer)} stopped`);
    this.isOver = true;
    stop.call(this);
  };
}

/** Waits for these sounds, and then forgets them. Sounds take real time, whatever the page's clock says. */
async function hears(app: Page, ...sounds: string[]): Promise<void> {
  // The whole list must match in order, so an extra sound fails too. Without sounds this passes at
  // once on an empty list, so the clock has to be moved before the call.
  await expect.poll(() => app.evaluate(() => (globalThis as any).heard)).toEqual(sounds);
  await app.evaluate(() => (globalThis as any).heard.splice(0));
}

/** Opens the compressions screen of an adult's code, with the clock stopped. */
async function openCode(app: Page, settings: string[]): Promise<void> {
  await app.clock.install({time: START});
  // Takes effect at the next page load, so it has to come before the reload, as does the stored
  // setting.
  await app.addInitScript(listen);
  await app.evaluate(() => localStorage.setItem('morvane.SET_AUDIO_AVAILABLE', 'true'));
  await app.reload();
  await expect(button(app, 'LOGIN')).toBeVisible();
  await run(app, 'cbQuickLaunch', {typeId: 3, initials: 'AB', ownerId: 0});
  await run(app, 'chooseAdult');
  await run(app, 'beginArrest');
  await call(app, 'navigate', 'CBAudioControls');
  for (const name of settings) await app.getByRole('switch', {name}).click();
  if (settings.includes('Play Metronome')) await button(app, 'Faster').click();
  await button(app, 'Return to Main Screen').click();
  // Jumps forward to one minute after START, so the steps above have to take less than a minute.
  // Second 0 of the log is set right after this.
  await app.clock.pauseAt(new Date(START.getTime() + 60_000));
  await app.evaluate(() => ((globalThis as any).began = Date.now()));
}

const offerEpinephrine = async (app: Page) => {
  await run(app, 'updateCustom', 'SHOW_EPINEPHRINE', true);
  await run(app, 'updateCustom', 'EPINEPHRINE_LOCKED', false);
};

test('a team hears the beat, the end of a cycle and the next dose at their seconds, in a lift too', async ({
  app,
  context,
}) => {
  await openCode(app, ['Play Metronome', 'Play Voice Prompts']);
  // The sounds have to be loaded before the network goes, or nothing could be played offline.
  await app.waitForLoadState('networkidle');
  await context.setOffline(true);
  await run(app, 'startCycle');
  await hears(app, '0 Metronome_110bpm');
  await app.clock.runFor(5000);
  await offerEpinephrine(app);
  await hears(app, '5 PrepAndGiveEpi', 'PrepAndGiveEpi was heard');
  await app.clock.runFor(5000);
  await run(app, 'pressDrug', 202);

  // The dose was given at second 10, so this ends at 109, one second before the pulse check
  // prompt, and proves that nothing comes early.
  await app.clock.runFor(99_000);
  await hears(app);
  await app.clock.runFor(1000);
  await hears(app, '110 tenSecondsPulseCheck', 'tenSecondsPulseCheck was heard');
  await app.clock.runFor(10_000);
  await hears(app, '120 Metronome_110bpm stopped', '120 StopCompressions', 'StopCompressions was heard');
  await button(app, 'OK').click();

  await app.clock.runFor(10_000);
  await run(app, 'startCycle');
  await offerEpinephrine(app);
  await hears(app, '130 Metronome_110bpm');
  // From 130 to 159. The prompts that follow count from the dose at 10, not from the new cycle:
  // 160 is 150 seconds after it and 190 is 180.
  await app.clock.runFor(29_000);
  await hears(app);
  await app.clock.runFor(1000);
  await hears(app, '160 PrepEpi', 'PrepEpi was heard');
  await app.clock.runFor(30_000);
  // No end is expected here: the screen change below has to cut the prompt off while it is still
  // sounding in real time.
  await hears(app, '190 GiveEpi');
  await call(app, 'navigate', 'CBAudioControls');
  await hears(app, '190 Metronome_110bpm stopped', '190 GiveEpi stopped');
});

test('with voice and metronome off the prompts pass in silence, and count as heard', async ({app}) => {
  await openCode(app, []);
  await run(app, 'startCycle');
  await offerEpinephrine(app);
  await hears(app, '0 PrepAndGiveEpi, muted', 'PrepAndGiveEpi was heard');
  // Turning the voice on doesn't repeat the prompt that passed muted; the next 109 seconds stay
  // silent.
  await run(app, 'updateCustom', 'VOICE_AUDIO', true);
  await app.clock.runFor(109_000);
  await hears(app);
  await run(app, 'updateCustom', 'VOICE_AUDIO', false);
  await app.clock.runFor(1000);
  await hears(app, '110 tenSecondsPulseCheck, muted', 'tenSecondsPulseCheck was heard');
  await app.clock.runFor(10_000);
  await hears(app, '120 StopCompressions, muted', 'StopCompressions was heard');
});

test('the beat and the prompts go on while the patient is identified', async ({app}) => {
  await openCode(app, ['Play Metronome', 'Play Voice Prompts']);
  await run(app, 'startCycle');
  await hears(app, '0 Metronome_110bpm');
  await call(app, 'navigate', 'PatientInfo');
  await app.getByTestId('lastName').fill('Marsh');
  await app.clock.runFor(109_000);
  await hears(app);
  await call(app, 'navigate', 'LoadingView');
  await app.clock.runFor(1000);
  await hears(app, '110 tenSecondsPulseCheck', 'tenSecondsPulseCheck was heard');
  await button(app, 'Back').click();
  await expect(app.getByTestId('MainCompressionCB')).toBeVisible();
  // Coming back to the compressions neither restarts the beat nor repeats a prompt.
  await hears(app);
});
