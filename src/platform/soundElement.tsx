import type {AudioSource} from 'expo-audio';
import {useEffect, useEffectEvent, useRef} from 'react';
import {playSound, type PlayingSound, type SoundOptions} from './sound';

/** Shows nothing. The sound starts when the element appears and stops when it goes. */
export function Sound({file, loop, muted, onStart, onEnd}: SoundOptions & {file: AudioSource}): null {
  const playing = useRef<PlayingSound>(null);
  const started = useEffectEvent(() => onStart?.());
  const ended = useEffectEvent(() => onEnd?.());
  const begin = useEffectEvent(() => {
    try {
      return playSound(file, {loop, muted, onStart: started, onEnd: ended});
    } catch {
      return null; // a phone that can't play it still shows the screen
    }
  });

  useEffect(() => {
    const sound = begin();
    playing.current = sound;
    return () => sound?.stop();
  }, [file, loop]);

  useEffect(() => playing.current?.setMuted(!!muted), [muted]);
  return null;
}
