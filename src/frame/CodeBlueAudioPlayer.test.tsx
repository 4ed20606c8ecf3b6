/*
 * Plays a code through the audio player with a real store and a fake sound module, and checks what
 * is heard. The fake keeps each running sound in a map under its name; the tests change flags and
 * answers in the store, then read the map and the flags the player has written back. Sounds don't
 * end by themselves: a test ends them by hand.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {CareTypeIds, StorageKeys} from '@/core/storageKeys';
import {storeSet} from '@/core/storage';
import {utcText} from '@/core/time';
import type {SoundOptions} from '@/platform/sound';
import {CodeBlueModes, Questions} from '@/scenariomodel/keys';
import {setFlags} from '@/scenariomodel/scenario/answering';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import {doses} from '@/scenariomodel/testing/code';
import type {ScenarioCustom} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {Sounds} from '@/ui/sounds';
import {show} from '@/ui/testPage';

import {CodeBlueAudioPlayer} from './CodeBlueAudioPlayer';

/**
 * The name has to start with mock, as Jest moves its mocks to the top and lets their factories use
 * only such outer variables.
 */
let mockPlaying = new Map<string, SoundOptions>();

// Each sound is replaced by its own name, so that the lists below can be read.
jest.mock('@/ui/sounds', () => ({Sounds: new Proxy({}, {get: (_sounds, name) => name})}));
// A sound starts at once and reports it. Muting is written into the stored options, where the
// tests look it up, and only stop takes a sound out of the map.
jest.mock('@/platform/sound', () => ({
  prepareSound: () => undefined,
  playSound(file: string, options: SoundOptions) {
    mockPlaying.set(file, options);
    options.onStart?.();
    return {
      setMuted: (muted: boolean) => void (options.muted = muted),
      stop: () => void mockPlaying.delete(file),
    };
  },
}));

const {EPINEPHRINE, AMIODARONE, COMPRESSIONS} = Questions;
const ago = (seconds: number) => utcText(new Date(Date.now() - seconds * 1000));
const heard = () => [...mockPlaying.keys()];
/**
 * Reports the end without removing the sound. If it is gone from heard afterwards, the player has
 * stopped it.
 */
const end = (file: keyof typeof Sounds) => act(async () => mockPlaying.get(file)!.onEnd!());

/** A code with compressions, on a phone that may be heard. */
async function openCode(flags: ScenarioCustom) {
  const phone = createAppStore();
  await storeSet(StorageKeys.SET_AUDIO_AVAILABLE, 'true');
  phone.operations.cbQuickLaunch({
    typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID,
    initials: 'AB',
    ownerId: 0,
  });
  const set = (given: ScenarioCustom) => act(async () => phone.dispatch(setFlags(given)));
  const enter = (id: number, record: object) => act(async () => phone.dispatch(storeAnswer(id, record)));
  // The given flags come last, so a test can override the defaults.
  await set({CB_MODE: CodeBlueModes.MODE_CB, SHOW_EPINEPHRINE: true, SHOW_AMIODARONE: true, ...flags});
  // The compressions began 20 seconds ago, unless a test enters another start.
  await enter(COMPRESSIONS, {running: true, startTime: ago(20), dosageCount: 1});
  return {...phone, set, enter, flags: () => phone.getState().scenario.custom};
}

async function open(phone: {store: unknown}) {
  show(
    <Provider store={phone.store as never}>
      <CodeBlueAudioPlayer screen="MainCompressionCB" />
    </Provider>,
  );
  // Lets the promises that the first drawing has started settle before anything is checked.
  await act(async () => undefined);
}

beforeEach(() => (mockPlaying = new Map()));

test('two drugs due in the same second are both spoken of, once, aloud or not', async () => {
  const phone = await openCode({
    EPINEPHRINE_LOCKED: false,
    AMIODARONE_LOCKED: false,
    AMIO_AUDIO_RUNNING: true,
  });
  await phone.enter(EPINEPHRINE, doses(1, 200));
  await phone.enter(AMIODARONE, doses(1, 200));
  await open(phone);
  // Both prompts run at the same time; neither replaces the other.
  expect(heard()).toEqual(['GiveEpi', 'GiveAmio']);
  // Without VOICE_AUDIO a prompt still runs, but muted. Its course and its flags are thus the same
  // on a silent phone.
  expect(mockPlaying.get('GiveEpi')!.muted).toBe(true);
  await phone.set({VOICE_AUDIO: true});
  expect(mockPlaying.get('GiveEpi')!.muted).toBe(false);

  // The end of one prompt must leave the other running.
  await end('GiveEpi');
  expect(heard()).toEqual(['GiveAmio']);
  await end('GiveAmio');
  expect(heard()).toEqual([]);
  expect(phone.flags()).toMatchObject({
    GIVE_EPI_AUDIO_RENDERED: true,
    GIVE_AMIO_AUDIO_RENDERED: true,
    EPI_AUDIO_RUNNING: false,
    AMIO_AUDIO_RUNNING: false,
  });
});

test('a warning that is cut off leaves the next cycle its prompts', async () => {
  const phone = await openCode({METRONOME_AUDIO: true, EPINEPHRINE_LOCKED: false});
  // At 115 seconds the ten second warning is playing beside the metronome.
  await phone.enter(COMPRESSIONS, {running: true, startTime: ago(115), dosageCount: 1});
  await open(phone);
  expect(heard()).toEqual(['Metronome_100bpm', 'tenSecondsPulseCheck']);
  expect(phone.flags().TEN_SEC_WARNING_AUDIO_RUNNING).toBe(true);

  // The compressions stop while the warning runs, and its end is never reported. Its flag must be
  // cleared all the same.
  await phone.enter(COMPRESSIONS, {running: false, startTime: ago(120), dosageCount: 1});
  expect(heard()).toEqual([]);
  expect(phone.flags().TEN_SEC_WARNING_AUDIO_RUNNING).toBe(false);

  // A new cycle from zero, with the count at 2: the next prompt is heard, so nothing of the
  // cut-off warning holds it back.
  await phone.enter(COMPRESSIONS, {running: true, startTime: ago(0), dosageCount: 2});
  expect(heard()).toEqual(['Metronome_100bpm', 'PrepAndGiveEpi']);
});
