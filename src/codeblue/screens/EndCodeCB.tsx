import {StyleSheet} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {TotalTimerHeader} from '@/frame/TotalTimerHeader';
import {Question} from '@/questiontypes/Question';
import {totalPulselessText} from '@/scenariomodel/code/clocks';
import {Questions} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {Page} from '@/ui/Page';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {enter} from '../answers';
import {leaveStaff, leaveStaffByKeyboard} from '../flow/afterCode';
import {endCode} from '../flow/operations';
import {chooseOutcome} from '../presses/operations';
import {Staff} from './Staff';
import {useQuestion} from './CodeTimers';

interface EndCodeCBProps {
  /** The outcome is asked for anew. */
  deleteOutcome?: boolean;
}

/** The code is over: first how it ended, then who was there. */
export function EndCodeCB({deleteOutcome = false}: EndCodeCBProps) {
  const isDecided = useSelector(
    ({scenario}) => answerOf(scenario.answers, Questions.OUTCOME)?.answer != null,
  );
  useOnEntry(() => {
    if (deleteOutcome) dispatch(enter(Questions.OUTCOME, null));
    if (!ScenarioSelectors.getFinishedCB(getState())) dispatch(endCode());
  });
  return (
    <Page
      key={isDecided ? 'staff' : 'outcome'}
      ground={isDecided ? '#FFFFFF' : '#EFF4F7'}
      header={<TotalTimerHeader disableEndCode />}
      strip={<ConnectionBanner hideTokenEpired={!isDecided} />}
      style={!isDecided && styles.outcome}
    >
      {isDecided ? <Staff onLeave={leave} /> : <Outcome />}
    </Page>
  );
}

function Outcome() {
  const {question} = useQuestion(Questions.OUTCOME);
  const pulselessTime = useSelector(({scenario}) =>
    totalPulselessText(answerOf(scenario.answers, Questions.TIME_PULSELESS), new Date()),
  );
  return (
    question && <Question question={question} answer={null} pulselessTime={pulselessTime} onAnswer={decide} />
  );
}

const decide = (_question: QuestionDefinition, position: unknown) =>
  void dispatch(chooseOutcome(position as number));

// where the thumb is
const styles = StyleSheet.create({outcome: {justifyContent: 'flex-end'}});

const leave = (isByKeyboard: boolean) => (isByKeyboard ? leaveStaffByKeyboard() : leaveStaff());
