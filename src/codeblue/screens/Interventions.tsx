/*
 * Shows either the list of intervention groups or one opened group, whose name is kept in local
 * state. The mode of the code decides which screen follows on leaving and whether compressions can
 * be stopped from here. While a rhythm check is due, leaving is blocked and a button leads to the
 * check. Heart rhythms are committed before the screen is left, and also when their own group is
 * closed.
 */
import {useLayoutEffect, useRef, useState} from 'react';
import type {ScrollView} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import type {StoreState} from '@/core/store';
import {dispatch, getState, navigate} from '@/core/runtime';
import {askForLostPulse, lostPulseMode} from '@/frame/askForLostPulse';
import {CodeActionButton, LostPulseButton} from '@/frame/CodeActionButton';
import {CodeBlueMiniTimerStrip} from '@/frame/CodeBlueMiniTimerStrip';
import {CodeScreen} from '@/frame/CodeScreen';
import {createStyles} from '@/platform/sizes';
import {Settling} from '@/ui/Settling';
import {VITALS} from '@/scenariomodel/constants';
import {CodeBlueModes, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {answerOf, modeOf} from '@/scenariomodel/utils';
import type {OpenRoute} from '@/shell/routes';
import {Space} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {prematureStopCompressions} from '../flow/operations';
import {commitHeartRhythms, isPupil, leavePupil} from '../interventions/entries';
import {interventionsOf, shownGroup, wayBack} from '../interventions/groups';
import {GroupTitle, InterventionGroup} from './InterventionGroup';
import {TopGroups} from './InterventionGroups';
import {useInterventionsMemory} from './interventionsMemory';

const {MODE_RESP_ARREST, MODE_CB, MODE_ROSC} = CodeBlueModes;

/** Everything that the team does besides compressions, shocks and the timed drugs. */
export function Interventions() {
  // Undefined stands for the list, so calling show without a name closes the open group.
  const [name, show] = useState<string>();
  const step = useSelector(({scenario}) => interventionsOf(scenario));
  const mode = useSelector(cbMode);
  // While this holds, the back target and the stop button disappear and the check button is shown,
  // even inside an open group.
  const mustCheck = useSelector(awaitsRhythm);
  const pulseMode = useSelector(lostPulseMode);
  // Looked up again on each render, so an open group follows changes in the scenario's step.
  const group = name === undefined ? undefined : shownGroup(name, step);

  // Settling watches this value, which changes on opening a group as well as on returning to the
  // list.
  const shown = group?.name ?? '';
  // Called here and not in InterventionGroup, which is keyed by the group's name and so loses its
  // own state whenever another group opens.
  const memory = useInterventionsMemory();

  const page = useRef<ScrollView>(null);
  // List and groups share one scroll view, so a new group would otherwise appear at the old
  // offset. A layout effect makes the jump before the new content is seen.
  useLayoutEffect(() => page.current?.scrollTo({y: 0, animated: false}), [name]);

  // An open group has its own return button, so the header gets no back target then. The
  // onPressActive handler is passed in every case, because leave itself checks whether leaving is
  // allowed.
  return (
    <CodeScreen
      page="Interventions"
      backTarget={group || mustCheck ? undefined : leave}
      onPressActive={leave}
      strip={mode === MODE_CB && <CodeBlueMiniTimerStrip />}
      isWide
      scrollRef={page}
      actions={
        (group || mustCheck || pulseMode) && (
          <Settling after={shown} style={styles.actions}>
            {group && <ReturnButton from={group.name} show={show} />}
            {/* at the bottom, so that a double tap on the back button can't hit it */}
            {mustCheck && (
              <CodeActionButton
                text="Check Pulse, Analyze Rhythm"
                onPress={() => navigate('RhythmAndShockCB')}
              />
            )}
            {!group && pulseMode && <LostPulseButton onPress={() => askForLostPulse(pulseMode)} />}
          </Settling>
        )
      }
    >
      <Settling after={shown} style={styles.column}>
        {group ? (
          <InterventionGroup key={group.name} group={group} show={show} memory={memory} />
        ) : (
          <>
            <GroupTitle text="Interventions" />
            <TopGroups show={show} />
            {mode === MODE_CB && !mustCheck && (
              <CodeActionButton kind="outlined" text="Stop Compressions" onPress={askToStop} />
            )}
          </>
        )}
      </Settling>
    </CodeScreen>
  );
}

const cbMode = ({scenario}: StoreState): number => modeOf(scenario);

/** Whether compressions were stopped. The rhythm must then be checked before anything else. */
const awaitsRhythm = (state: StoreState): boolean =>
  cbMode(state) === MODE_CB && Boolean(state.scenario.custom[ScenarioKeys.CHECK_PULSE]);

/**
 * A mode that is not listed here has no screen to go to, and leave then does nothing.
 */
const modeScreens: Record<number, OpenRoute> = {
  [MODE_RESP_ARREST]: 'RespArrestCB',
  [MODE_CB]: 'MainCompressionCB',
  [MODE_ROSC]: 'RoscCB',
};

function leave(): void {
  const screen = modeScreens[cbMode(getState())];
  // Comes before the commit, so a refused attempt to leave changes nothing. The state is read at
  // the time of the press, not taken from the last render.
  if (!screen || awaitsRhythm(getState())) return;
  // Done whichever group is open, and before navigating, so that the next screen opens after the
  // rhythms were committed.
  commitHeartRhythms();
  navigate(screen);
}

/**
 * A missing compressions answer counts as not running.
 */
const isCycleRunning = ({scenario}: StoreState): boolean =>
  Boolean(answerOf(scenario.answers, Questions.COMPRESSIONS)?.running);

/** Asks whether to stop compressions early. If the cycle ends while the question is open, it wasn't stopped early. */
function askToStop(): void {
  // Kept from the moment the question opens, for the condition at the end to compare with. If the
  // cycle was running and then ends, false no longer equals true and the condition fails. If none
  // was running, false equals false and it holds.
  const wasRunning = isCycleRunning(getState());
  askAboutEvent(
    'Stop Compressions',
    'A full two minutes of CPR is recommended. Are you sure you want to stop compressions?',
    [
      {text: 'Yes', onPress: () => dispatch(prematureStopCompressions())},
      {text: 'Cancel', style: 'cancel'},
    ],
    (state) => isCycleRunning(state) === wasRunning,
  );
}

interface ReturnButtonProps {
  from: string;
  /**
   * The name is optional here, unlike in the groups, because the way back can lead to the list.
   */
  show: (group?: string) => void;
}

function ReturnButton({from, show}: ReturnButtonProps) {
  // Both the label and the target depend on the group being left, so a sub-group can return to its
  // parent and not to the list.
  const {text, to} = wayBack(from);
  const goBack = () => {
    // This and the pupil step run before show, while the group is still the open one. Moving to
    // another group by other means does not pass through here.
    if (from === VITALS.HEARTRHYTHM_GROUP) commitHeartRhythms();
    if (isPupil(from)) leavePupil(from);
    show(to);
  };
  return <CodeActionButton kind="outlined" text={text} onPress={goBack} />;
}

const styles = createStyles({
  actions: {gap: Space.m},
  column: {gap: Space.s},
});
