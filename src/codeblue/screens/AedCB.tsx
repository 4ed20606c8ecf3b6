/*
 * Shows the instructions for a team that works with an AED, next to a shock counter and the
 * epinephrine timer. Entering the screen sets the flag that shows epinephrine. For a child without
 * a weight, the weight entry takes the timer's place until the store holds a weight. Counted
 * shocks go to the store through countAedShock, and the screen draws its count from the store
 * again. Leaving goes through a question first, and only its Ok dispatches defibArrived.
 */
import {View} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import {dispatch} from '@/core/runtime';
import {CodeActionButton} from '@/frame/CodeActionButton';
import {CodeScreen} from '@/frame/CodeScreen';
import {WeightEntry} from '@/frame/WeightEntry';
import {createStyles} from '@/platform/sizes';
import {isLow} from '@/questiontypes/codeblue/places';
import {Question} from '@/questiontypes/Question';
import type {ShockAnswer} from '@/questiontypes/operations';
import {answersThatStand} from '@/scenariomodel/document/standing';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useLowWindow, useSideways} from '@/ui/useLowWindow';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';
import {questionOf} from '@/scenariomodel/utils';

import {countAedShock, defibArrived} from '../presses/operations';
import {AudioButton} from './AudioButton';
import {awaitsWeight, DrugTimer} from './CodeTimers';

/** The screen beside an AED. The AED leads the team, and the app counts its shocks and times the epinephrine. */
export function AedCB() {
  const isWeightMissing = useSelector(awaitsWeight);
  const isLowWindow = useLowWindow();
  const isSideways = useSideways();
  // The flag is set on entry and not while drawing, because a dispatch during a render would
  // change the store under the components being drawn.
  useOnEntry(() => dispatch(updateCustom(ScenarioKeys.SHOW_EPINEPHRINE, true)));
  // Built once and placed in one of two spots: among the actions when the window is sideways,
  // otherwise above the drug. The two conditions exclude each other, so the counter is never drawn
  // twice.
  const shocks = (
    <>
      <View style={styles.audio}>
        <AudioButton />
      </View>
      <ShockCount />
    </>
  );
  return (
    <CodeScreen
      name="AED"
      page="AedCB"
      isFull={isLow}
      actions={
        <>
          {isSideways && shocks}
          <CodeActionButton kind="outlined" text="Defib Arrived" onPress={askToLeave} />
        </>
      }
    >
      <View style={[styles.message, isLowWindow && styles.lowMessage]}>
        <Text style={[styles.text, isLowWindow && styles.lowText]}>
          Follow AED prompts. Stop CPR and shock if shock is advised.
        </Text>
      </View>
      <View style={styles.controls}>
        {!isSideways && shocks}
        <View style={styles.drug}>
          {isWeightMissing ? <WeightEntry /> : <DrugTimer id={Questions.EPINEPHRINE} />}
        </View>
      </View>
    </CodeScreen>
  );
}

function ShockCount() {
  const question = useSelector(({scenario}) => questionOf(scenario, Questions.SHOCKS));
  // The count is drawn from answersThatStand and not from the raw answers, so whatever that
  // function leaves out isn't counted on the screen.
  const answer = useSelector(({scenario}) => answersThatStand(scenario)[Questions.SHOCKS]);
  return question && <Question shockCounterDisplay question={question} answer={answer} onAnswer={count} />;
}

/**
 * Question hands over an unknown value, and the cast doesn't check it: it holds as long as the
 * question for SHOCKS answers with a ShockAnswer.
 */
const count = (_question: QuestionDefinition, value: unknown) =>
  void dispatch(countAedShock(value as ShockAnswer));

/**
 * Cancel has no handler, so it changes nothing in the code.
 */
function askToLeave(): void {
  askAboutEvent('', 'Are you sure you want to leave the AED screen?', [
    {text: 'Cancel', style: 'cancel'},
    {text: 'Ok', onPress: () => dispatch(defibArrived())},
  ]);
}

/**
 * Measured once, when the module loads, so these sizes don't follow a later turn of the device;
 * the hooks in the screen do that. A window of 340 by 700 is small by its width and gets 18, one
 * of 390 by 844 gets 24 with a line height of 32.4.
 */
const {windowWidth, windowHeight} = Metrics;
const isSmall = windowWidth < 350 || windowHeight < 641;
const fontSize = isSmall ? 18 : 24;

const styles = createStyles({
  /** At the bottom, where the thumb is. */
  controls: {flexGrow: 1, justifyContent: 'flex-end', gap: windowHeight < 641 ? Space.s : 20},
  message: {
    padding: Space.m,
    borderWidth: 5,
    borderRadius: 8,
    borderColor: Colors.redBackground,
    backgroundColor: Colors.white,
  },
  text: {
    fontSize,
    lineHeight: fontSize * 1.35,
    fontWeight: '700',
    textAlign: 'center',
    color: Colors.redBackground,
  },
  lowMessage: {padding: Space.s},
  lowText: Type.body,
  audio: {minHeight: Metrics.touchTarget, alignItems: 'flex-end'},
  drug: {minHeight: 64},
});
