/*
 * Asks for the outcome of a code and, once the store holds one, shows the staff form in its place.
 * Entering the screen can first clear the stored outcome, and it ends the code unless that has
 * already happened. The chosen position goes to chooseOutcome, or to recordOutcome when the code
 * is late, and the resulting store change switches the page. No local step is kept.
 */
import {dispatch, getState} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {TotalTimerHeader} from '@/frame/TotalTimerHeader';
import {createStyles} from '@/platform/sizes';
import {Question} from '@/questiontypes/Question';
import {totalPulselessText} from '@/scenariomodel/code/clocks';
import {Questions} from '@/scenariomodel/keys';
import {endOfCode} from '@/scenariomodel/outcomes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {Page} from '@/ui/Page';
import {useOnEntry} from '@/ui/useOnEntry';
import {useRunning} from '@/ui/useRunning';
import {useSelector} from '@/ui/useSelector';

import {enter} from '../answers';
import {leaveStaff, leaveStaffByKeyboard} from '../flow/afterCode';
import {endCode} from '../flow/operations';
import {chooseOutcome, recordOutcome} from '../presses/operations';
import {Staff} from './Staff';
import {useQuestion} from './CodeTimers';

interface EndCodeCBProps {
  /** Clears the outcome, and asks for it again. */
  deleteOutcome?: boolean;
  /** The code has ended by itself. The outcome is only recorded, and a user who doesn't know it can go back. */
  isLate?: boolean;
}

/** The end of a code. It asks for the outcome first, then for the staff. */
export function EndCodeCB({deleteOutcome = false, isLate = false}: EndCodeCBProps) {
  // A late code is judged by endOfCode, any other by the answer to the outcome question itself.
  // The comparison with null lets a value of 0 count as decided, where a plain truth test would
  // keep asking.
  const isDecided = useSelector(
    ({scenario: {answers}}) =>
      (isLate ? endOfCode(answers) : answerOf(answers, Questions.OUTCOME)?.answer) != null,
  );
  useOnEntry(() => {
    if (deleteOutcome) dispatch(enter(Questions.OUTCOME, null));
    // The state is read after the possible clearing above. The check keeps endCode from being
    // dispatched again when the screen opens for a code that is already finished.
    if (!ScenarioSelectors.getFinishedCB(getState())) dispatch(endCode());
  });
  // The key changes with isDecided, so React builds a new Page for the staff and carries no state
  // over from the outcome page.
  return (
    <Page
      key={isDecided ? 'staff' : 'outcome'}
      ground={isDecided ? '#FFFFFF' : '#EFF4F7'}
      header={
        <>
          {isLate && !isDecided && <HeaderBar hideNotificationIcon backTarget="DocumentView" />}
          <TotalTimerHeader disableEndCode />
        </>
      }
      strip={<ConnectionBanner hideTokenEpired={!isDecided} />}
      style={!isDecided && styles.outcome}
    >
      {isDecided ? <Staff onLeave={leave} /> : <Outcome onChoose={isLate ? recordOutcome : chooseOutcome} />}
    </Page>
  );
}

/**
 * The answer passed on is always null, so the question opens without a choice, even if one was
 * stored before.
 */
function Outcome({onChoose}: {onChoose: typeof chooseOutcome}) {
  const {question} = useQuestion(Questions.OUTCOME);
  // Worked out from the answers and the running time, so the text is derived on display and not
  // stored.
  const pulselessTime = useRunning(({scenario}, now) => totalPulselessText(scenario.answers, now));
  const decide = (_question: QuestionDefinition, position: unknown) =>
    void dispatch(onChoose(position as number));
  return (
    question && <Question question={question} answer={null} pulselessTime={pulselessTime} onAnswer={decide} />
  );
}

// where the thumb is
const styles = createStyles({outcome: {justifyContent: 'flex-end'}});

/**
 * Defined outside the component, so Staff receives the same function on every render.
 */
const leave = (isByKeyboard: boolean) => (isByKeyboard ? leaveStaffByKeyboard() : leaveStaff());
