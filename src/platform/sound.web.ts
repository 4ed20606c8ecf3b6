import type {AudioSource} from 'expo-audio';
import {Asset} from 'expo-asset';
import type {PlayingSound, SoundOptions} from './sound';

let speaker: AudioContext | undefined;
const fetched = new Map<string, Promise<ArrayBuffer>>();
const decoded = new Map<string, Promise<AudioBuffer>>();

/** The first loudspeaker takes a browser some 60 ms: it comes in an idle moment, before a press waits for it. */
export function prepareSound(): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => (speaker ??= new AudioContext()));
}

/** The network may be gone by the time a sound is due. One after the other, so that no request has to wait for them. */
export async function fetchSounds(files: readonly AudioSource[]): Promise<void> {
  for (const file of files) {
    const address = Asset.fromModule(file as number).uri;
    const coming = fetchSound(address);
    fetched.set(address, coming);
    await coming.catch(() => fetched.delete(address));
  }
}

const fetchSound = (address: string) => fetch(address).then((answer) => answer.arrayBuffer());

/** Plays from memory: the page's own audio element leaves a gap at every repeat, which a metronome can't have. */
export function playSound(file: AudioSource, {loop, muted, onStart, onEnd}: SoundOptions = {}): PlayingSound {
  let isMuted = !!muted;
  let stopped = false;
  let volume: GainNode | undefined;
  let source: AudioBufferSourceNode | undefined;

  const play = async () => {
    const context = (speaker ??= new AudioContext());
    // A page may only be heard once it was touched; then a waiting sound begins.
    if (context.state === 'suspended') void context.resume();
    const buffer = await load(context, Asset.fromModule(file as number).uri);
    if (stopped) return;
    volume = new GainNode(context, {gain: isMuted ? 0 : 1});
    source = new AudioBufferSourceNode(context, {buffer, loop: !!loop});
    source.connect(volume).connect(context.destination);
    source.onended = () => {
      if (!stopped) onEnd?.();
      stopped = true;
    };
    source.start();
  };
  play().catch(() => undefined);
  onStart?.();

  return {
    setMuted: (value) => {
      isMuted = value;
      if (volume) volume.gain.value = value ? 0 : 1;
    },
    stop: () => {
      stopped = true;
      source?.stop();
    },
  };
}

function load(context: AudioContext, address: string): Promise<AudioBuffer> {
  const known = decoded.get(address);
  if (known) return known;
  const coming = fetched.get(address) ?? fetchSound(address);
  fetched.delete(address); // decoding uses it up
  const loading = coming.then((bytes) => context.decodeAudioData(bytes));
  decoded.set(address, loading);
  loading.catch(() => decoded.delete(address)); // tried again with the next sound
  return loading;
}
