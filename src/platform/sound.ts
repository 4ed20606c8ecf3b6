import {createAudioPlayer, setAudioModeAsync, type AudioSource} from 'expo-audio';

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

/** A phone's players need nothing beforehand; a browser's do. */
export const prepareSound = (): void => undefined;

/** Plays a sound file of the app (`require('...')`). A file that can't be played stays silent. */
export function playSound(file: AudioSource, {loop, muted, onStart, onEnd}: SoundOptions = {}): PlayingSound {
  const player = createAudioPlayer(file, PLAYER);
  player.loop = !!loop;
  player.muted = !!muted;
  let stopped = false;
  const stop = () => {
    if (stopped) return;
    stopped = true;
    player.pause(); // a removed player would go on until its memory is needed
    player.remove();
    player.release();
  };
  player.addListener('playbackStatusUpdate', (status) => {
    if (!status.didJustFinish || stopped || loop) return;
    stop();
    onEnd?.();
  });
  player.play();
  onStart?.();
  return {
    setMuted: (value) => {
      if (!stopped) player.muted = value;
    },
    stop,
  };
}
