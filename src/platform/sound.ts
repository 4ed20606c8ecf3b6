import {createAudioPlayer, setAudioModeAsync, type AudioSource} from 'expo-audio';
import {AppState} from 'react-native';

export interface SoundOptions {
  /** Starts again without a gap until it is stopped. */
  loop?: boolean;
  /** Plays to its end without being heard. */
  muted?: boolean;
  onStart?: () => void;
  /** The sound came to its end; not called when it was stopped before. */
  onEnd?: () => void;
}

export interface PlayingSound {
  setMuted: (muted: boolean) => void;
  stop: () => void;
}

// A code's prompts must be heard with the silent switch on, and beside whatever else plays.
setAudioModeAsync({playsInSilentMode: true, interruptionMode: 'mixWithOthers'}).catch(() => undefined);

/** Several sounds follow each other: no pause between them to wake the loudspeaker, no news of every half second. */
const PLAYER = {keepAudioSessionActive: true, updateInterval: 60_000};

/** How soon a sound is heard again once the phone allows it. */
const LOOK_EVERY_MS = 1000;

/** A phone's players need nothing beforehand; a browser's do. */
export const prepareSound = (): void => undefined;

/** They come with the installed app. */
export const fetchSounds = async (_files: readonly AudioSource[]): Promise<void> => undefined;

/** Plays a sound file of the app (`require('...')`). A file that can't be played stays silent. */
export function playSound(file: AudioSource, {loop, muted, onStart, onEnd}: SoundOptions = {}): PlayingSound {
  const player = createAudioPlayer(file, PLAYER);
  player.loop = !!loop;
  player.muted = !!muted;
  let stopped = false;
  const play = () => {
    try {
      player.play();
    } catch {
      // during a call, say
    }
  };
  // A call, an alarm or headphones that are taken off silence an iPhone's players, and most of them stay silent.
  const look = setInterval(() => {
    if (AppState.currentState === 'active' && !player.playing) play();
  }, LOOK_EVERY_MS);
  const stop = () => {
    if (stopped) return;
    stopped = true;
    clearInterval(look);
    player.pause(); // a removed player would go on until its memory is needed
    player.remove();
    player.release();
  };
  player.addListener('playbackStatusUpdate', (status) => {
    if (!status.didJustFinish || stopped || loop) return;
    stop();
    onEnd?.();
  });
  play();
  onStart?.();
  return {
    setMuted: (value) => {
      if (!stopped) player.muted = value;
    },
    stop,
  };
}
