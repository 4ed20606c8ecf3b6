/*
 * Sends a typed message to the server, with the app's own log and the device log added if their
 * rows are ticked. The device log is read when its row is ticked, not when the message is sent.
 * Once a send has ended, its result takes the place of the form, until the button below it brings
 * the form back.
 */
import {useState} from 'react';

import {setLoggingEnabled} from '@/core/app/setters';
import {deviceLogText} from '@/core/deviceLog';
import {Logger, logFailure, withLog} from '@/core/logger';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {SettingsPage} from '@/ui/SettingsPage';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';
import {TickRow} from '@/ui/TickRow';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';
import {useVisit} from '@/ui/useVisit';

import type {PageStack} from '../menu';

/**
 * The keys are the possible values of result below. As long as result is undefined the form is
 * shown.
 */
const RESULTS = {
  sent: {
    text: 'Your feedback has been sent! Thank you for helping to make us better!',
    again: 'Send More Feedback',
  },
  failed: {text: 'Something went wrong. Please try again!', again: 'Try Again'},
};

/** A message to the people who make the app, if wanted with the log and the events as they were sent. */
export function ReportProblem({pageStack}: {pageStack?: PageStack}) {
  const [message, setMessage] = useState('');
  const [result, setResult] = useState<keyof typeof RESULTS>();
  const [attachDeviceLog, setAttachDeviceLog] = useState(false);
  const [deviceLog, setDeviceLog] = useState('');
  const [busy, setBusy] = useState(false);
  // Kept in the app's store, not in this screen, so the choice outlasts the visit.
  const enableLogging = useSelector(({app}) => app.loggingEnabled);
  const {whileShown} = useVisit();

  const attachDeviceLogPressed = async () => {
    // Within this call attachDeviceLog still has the value from before the press. If it was true,
    // the row has just been unticked and there is nothing to read.
    setAttachDeviceLog(!attachDeviceLog);
    if (attachDeviceLog) return;
    // Keeps the send button busy until the log is there; otherwise a message could go out ticked
    // but without it.
    setBusy(true);
    setDeviceLog(await deviceLogText());
    setBusy(false);
  };

  const sendEmail = async () => {
    setBusy(true);
    // The message comes first and the device log last. With logging off, the message 'Hi' and the
    // device log 'abc' go out as 'Hiabc'. A log that was read and then unticked stays in state but
    // isn't sent.
    const text = enableLogging ? withLog(message) : message;
    try {
      await whileShown(ScenarioApi.feedback(attachDeviceLog ? text + deviceLog : text).promise);
      Logger.logDebug('Feedback email sent');
      setResult('sent');
    } catch (failure) {
      logFailure('Could not send feedback email', failure);
      setResult('failed');
    }
    setBusy(false);
  };

  // Clears the message and the result only. A device log that was attached stays ticked with the
  // text read earlier; ticking the row anew reads it again.
  const resetFeedback = () => {
    setMessage('');
    setResult(undefined);
  };

  return (
    <SettingsPage pageStack={pageStack} alwaysBack>
      <ModalTitle titleText="Contact the Morvane Team" />
      {result ? (
        <>
          <Text role="alert" style={styles.result}>
            {RESULTS[result].text}
          </Text>
          <Button text={RESULTS[result].again} onPress={resetFeedback} />
        </>
      ) : (
        <>
          <TextField
            multiline
            placeholder="Type Your Feedback Here"
            value={message}
            onChangeText={setMessage}
            style={styles.message}
          />
          <TickRow
            text="Enable Logging"
            ticked={enableLogging}
            onPress={() => dispatch(setLoggingEnabled(!enableLogging))}
          />
          <TickRow text="Attach Device Log" ticked={attachDeviceLog} onPress={attachDeviceLogPressed} />
          <Button text="Send feedback" busy={busy} busyText="SENDING..." onPress={sendEmail} />
        </>
      )}
    </SettingsPage>
  );
}

/**
 * Must stand above styles, which uses it as soon as the module loads. With a line height of 20 and
 * a Space.m of 16, the field would be 8 * 20 + 2 * 16 = 192 high.
 */
const LINES = 8;

const styles = createStyles({
  message: {height: LINES * Type.body.lineHeight + 2 * Space.m},
  result: {...Type.body, color: Colors.navigationBackground},
});
