/*
 * Puts a link on a screen that opens a form for a question to the support team. The draft is kept
 * here while the dialog opens and closes, and the screen around it only gets a text to show once
 * the form has been submitted.
 */
import {useState} from 'react';

import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Labelled} from '@/ui/Labelled';
import {ModalPage} from '@/ui/ModalPage';
import {TextField} from '@/ui/TextField';
import {Space} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';

import {askForHelp} from '../accountRequests';
import {EmailField} from './fields';

interface HelpRequestLinkProps {
  /** Takes the text that tells the user what has happened. */
  onPress: (report: string) => void;
  email?: string;
}

/** Writes to the support team, also when nobody can sign in. */
export function HelpRequestLink({onPress, email: firstEmail = ''}: HelpRequestLinkProps) {
  const [open, setOpen] = useState(false);
  // The prop only gives the first value. If the screen's e-mail changes after this link is
  // mounted, the field here doesn't follow.
  const [email, setEmail] = useState(firstEmail);
  const [message, setMessage] = useState('');

  // Cancelling and submitting both empty the message but keep the address, so the next request
  // starts with the one typed last.
  const close = () => {
    setOpen(false);
    setMessage('');
  };
  // The request takes the values of this render, so emptying the message in close doesn't touch
  // what is sent. The report comes last, when the dialog has been told to close.
  const submitFeedback = () => {
    askForHelp(email, message);
    close();
    onPress('Feedback has been sent.');
  };

  return (
    <>
      <Button kind="link" text="Help" onPress={() => setOpen(true)} />
      <ModalPage
        visible={open}
        title="Help"
        onClose={close}
        buttons={[
          {text: 'Cancel', onPress: close, isCancel: true},
          {text: 'Submit', onPress: submitFeedback},
        ]}
      >
        <ModalTitle titleText="Request Help" />
        <TextField
          multiline
          numberOfLines={8}
          placeholder="Describe the issue or question you have here"
          value={message}
          onChangeText={setMessage}
          style={styles.message}
        />
        <Labelled label="Email Address of User Requesting Assistance">
          <EmailField value={email} onChange={setEmail} returnKey="done" />
        </Labelled>
      </ModalPage>
    </>
  );
}

const styles = createStyles({
  message: {height: 200, marginBottom: Space.l},
});
