/*
 * Shows the sheet that mails the document and puts one of three bodies in it: the reason why
 * nothing can be sent, the news that the mail went out, or the form itself. The hook
 * useDocumentMail holds address, subject, format and outcome, while the tick for the PDF is state
 * of this component. Pressing SEND hands the hook the id of the open event and a function that
 * reads the content, and the outcome the hook stores then decides which body is drawn next.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {getState} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {createStyles} from '@/platform/sizes';
import type {DocumentSection} from '@/scenariomodel/document';
import {Button} from '@/ui/Button';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {ModalPage} from '@/ui/ModalPage';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {TickRow} from '@/ui/TickRow';
import {ModalTitle, ScreenTitle} from '@/ui/titles';

import {MAIL_NEWS} from './documentMail';
import {FormatButton, MailFields, MailHead} from './MailForm';
import {useDocumentMail, type DocumentMail} from './useDocumentMail';

interface EmailDocumentModalProps {
  visible: boolean;
  /** Gives the document of the open event as it is at that moment. */
  readDocument: () => DocumentSection[];
  /**
   * Visibility belongs to the parent. The argument is typed as false, so the setter of a boolean
   * state can be passed as it is.
   */
  onCancel: (visible: false) => void;
}

const TITLE = 'Internal Documentation Sharing';

/** Mails the document of a pathway. Stands in the Document tab all the time, so what was filled in outlasts closing. */
export function EmailDocumentModal({visible, readDocument, onCancel}: EmailDocumentModalProps) {
  const mail = useDocumentMail();
  const [hasAttachment, setAttachment] = useState(false);
  // The content goes in as a function because mail.send calls it at once and again after waiting
  // for the server, if the same event is still open. Scores and sections are then the newest ones,
  // but hasAttachment stays as it was when SEND was pressed.
  const send = () =>
    mail.send(getState().scenario.patient_scenario_id, () => ({
      preNih: ScenarioSelectors.getPreNih(getState()),
      postNih: ScenarioSelectors.getPostNih(getState()),
      data: readDocument(),
      addAttachment: hasAttachment,
    }));
  // startAnother clears the outcome only after a sent mail. Closing after a refusal therefore
  // keeps the message and the fields for the next opening.
  const close = () => {
    mail.startAnother();
    onCancel(false);
  };
  return (
    <ModalPage visible={visible} title="Email Documentation" onClose={close} buttons={[]}>
      <View style={styles.form}>
        {mail.hindrance ? (
          <>
            <ModalTitle titleText={TITLE} />
            <ScreenTitle titleText={MAIL_NEWS[mail.hindrance]} />
            <Button text="SEND EMAIL" disabled onPress={() => undefined} />
          </>
        ) : mail.outcome === 'sent' ? (
          <>
            <ModalTitle titleText={MAIL_NEWS.sent} />
            <Button text="SEND ANOTHER EMAIL" onPress={mail.startAnother} />
          </>
        ) : (
          <>
            <MailHead outcome={mail.outcome} title={TITLE} />
            <MailFields mail={mail} addressLabel="Enter Email Address" subjectLabel="Enter Email Subject" />
            {mail.isSending ? <LoadingIndicator isEmailButton /> : <Button text="SEND" onPress={send} />}
            <Format {...mail} />
            <TickRow text="Attach PDF" ticked={hasAttachment} onPress={() => setAttachment(!hasAttachment)} />
          </>
        )}
      </View>
    </ModalPage>
  );
}

/**
 * The button names the format in force, not the one a press leads to: it starts as "HTML Format."
 * and reads "Text Format." after one press.
 */
const Format = ({isPlainText, switchFormat}: DocumentMail) => (
  <View style={styles.format}>
    <Text style={styles.label}>Send email in: </Text>
    <FormatButton
      text={`${isPlainText ? 'Text' : 'HTML'} Format.`}
      ground={isPlainText ? Colors.timerGrey : Colors.lightBlueDisabled}
      onPress={switchFormat}
    />
  </View>
);

const styles = createStyles({
  form: {gap: Space.m},
  format: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  label: {...Type.body, color: Colors.navigationBackground},
});
