import {useEffect, useRef, useState} from 'react';
import {useStore} from 'react-redux';

import {present} from '@/core/present';
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {prepareSound} from '@/platform/sound';
import {Sound} from '@/platform/soundElement';
import {
  isMetronome,
  PROMPT_RUNNING,
  promptFlags,
  soundsDue,
  type PromptName,
  type SoundName,
} from '@/scenariomodel/code/sounds';
import {soundScreens} from '@/scenariomodel/code/soundScreens';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {setFlags, updateCustom} from '@/scenariomodel/scenario/answering';
import type {RouteKey} from '@/shell/routes';
import {Sounds} from '@/ui/sounds';
import {useAudioAvailable} from '@/ui/useAudioAvailable';
import {useOnEntry} from '@/ui/useOnEntry';
import {eachChange} from '@/ui/useRunning';
import {useSelector} from '@/ui/useSelector';

/**
 * Shows nothing. Plays what is due on the screen that it stands beside; there is one for the whole app, so nothing is
 * ever heard twice, and the beat goes on from screen to screen.
 */
export function CodeBlueAudioPlayer({screen}: {screen: RouteKey}) {
  const isAvailable = useAudioAvailable(screen);
  const event = useSelector((state) => state.scenario.patient_scenario_id);
  return isAvailable && screen in soundScreens && <SoundsDue key={event} screen={screen} />;
}

function SoundsDue({screen}: {screen: RouteKey}) {
  const store = useStore<StoreState>();
  const [sounds, setSounds] = useState<readonly SoundName[]>([]);
  const playing = useRef<readonly SoundName[]>([]);

  useOnEntry(() => PROMPT_RUNNING.forEach(clear));
  useEffect(prepareSound, []);

  useEffect(() => {
    const opened = store.getState().scenario.answers;
    const listen = () => {
      const due = soundsDue(store.getState(), {screen, opened, playing: playing.current, now: present()});
      if (due.join() !== playing.current.join()) setSounds((playing.current = due));
    };
    listen();
    return eachChange(store, listen);
  }, [store, screen]);

  return sounds.map((name) =>
    isMetronome(name) ? <Sound key={name} file={Sounds[name]} loop /> : <Prompt key={name} name={name} />,
  );
}

/** Muted it plays all the same, and counts as heard. */
function Prompt({name}: {name: PromptName}) {
  const muted = useSelector((state) => !state.scenario.custom[ScenarioKeys.VOICE_AUDIO]);
  const {running, atEnd} = promptFlags(name);
  useEffect(() => () => clear(running), [running]); // also when it is cut off
  return (
    <Sound
      file={Sounds[name]}
      muted={muted}
      onStart={() => dispatch(updateCustom(running, true))}
      onEnd={() => dispatch(setFlags(atEnd))}
    />
  );
}

/** Leaves events alone that know no such flag. */
function clear(flag: ReturnType<typeof promptFlags>['running']): void {
  if (getState().scenario.custom[flag]) dispatch(updateCustom(flag, false));
}
