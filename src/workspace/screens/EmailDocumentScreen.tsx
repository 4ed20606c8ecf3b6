/*
 * Mails the document of a code, with useDocumentMail holding the state of the mail and this screen
 * drawing it. A hindrance comes first, then the news that the mail was sent, and otherwise the
 * form; the send button is there only with the form. What is mailed is put together in the
 * callback given to mail.send, so that changes made since the screen was opened are included.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {getState} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {StrokeHeader} from '@/frame/StrokeHeader';
import {TotalTimerHeader} from '@/frame/TotalTimerHeader';
import type {DocumentSection} from '@/scenariomodel/document';
import {documentToEmail, readableDocument} from '@/scenariomodel/document/sharing';
import {Button} from '@/ui/Button';
import {HeaderBar} from '@/ui/HeaderBar';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Colors} from '@/ui/theme';
import {ModalTitle, ScreenTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {MAIL_NEWS} from '../mail/documentMail';
import {FormatButton, MailFields, MailHead} from '../mail/MailForm';
import {useDocumentMail, type DocumentMail, type MailContent} from '../mail/useDocumentMail';

interface EmailDocumentScreenProps extends Pick<MailContent, 'preNih' | 'postNih'> {
  /** Its id on this phone. */
  scenarioId: string;
  /**
   * Mailed as it is unless the same event has changed since the screen was opened.
   */
  eventDocument: readonly DocumentSection[];
}

/** Mails the document of a code, always with a PDF. */
export function EmailDocumentScreen({scenarioId, eventDocument, preNih, postNih}: EmailDocumentScreenProps) {
  const mail = useDocumentMail();
  const isFinished = Boolean(useSelector(ScenarioSelectors.getFinishedCB));
  // The function runs at the first render only, so this stays the scenario object of that moment,
  // to be compared with the later one.
  const [openedWith] = useState(() => getState().scenario);
  const send = () =>
    mail.send(scenarioId, () => {
      const {scenario: now} = getState();
      // The objects are compared by reference. The id must match too: if another event is open by
      // now, its answers must not go out under this one, and the document passed in is mailed
      // instead.
      const hasNews = now !== openedWith && now.patient_scenario_id === scenarioId;
      const document = hasNews ? documentToEmail(readableDocument(now)) : eventDocument;
      return {preNih, postNih, data: document, addAttachment: true};
    });
  // The hindrance is the key, so the page is built anew when one appears or goes. The mail's state
  // outlasts this, because its hook runs outside the page.
  return (
    <Page
      key={mail.hindrance}
      name="Email Document"
      fadesIn
      header={
        <>
          {mail.hindrance && isFinished ? (
            <StrokeHeader backTarget="DocumentView" homeTarget="EventsMain" />
          ) : (
            <HeaderBar backTarget="DocumentView" />
          )}
          <TotalTimerHeader disableEndCode={isFinished} />
        </>
      }
      pad={
        !mail.hindrance &&
        mail.outcome !== 'sent' && (
          <View style={ScreenStyles.footer}>
            {mail.isSending ? (
              <LoadingIndicator isEmailButton />
            ) : (
              <Button text="Send Email" onPress={send} />
            )}
          </View>
        )
      }
    >
      <Contents {...mail} />
    </Page>
  );
}

function Contents(mail: DocumentMail) {
  const {hindrance, outcome, isPlainText} = mail;
  if (hindrance === 'offline') return <ScreenTitle titleText={MAIL_NEWS.offline} />;
  // Whatever hinders other than 'offline' is shown as an expired sign-in, so a further kind needs
  // its own branch above this one.
  if (hindrance) {
    return (
      <>
        <ScreenTitle titleText={MAIL_NEWS.signInExpired} />
        <Button text="Send Emaill" disabled onPress={() => undefined} />
      </>
    );
  }
  // Asked after the hindrances, so one that arises after sending hides this confirmation while it
  // lasts.
  if (outcome === 'sent') {
    return (
      <>
        <ModalTitle titleText={MAIL_NEWS.sent} />
        <Button text="Send Another Email" onPress={mail.startAnother} />
      </>
    );
  }
  return (
    <>
      <MailHead outcome={outcome} title="" />
      <MailFields mail={mail} addressLabel="Email Address" subjectLabel="Email Subject" />
      <FormatButton
        text={`Attach ${isPlainText ? 'Text' : 'HTML'} Format`}
        ground={isPlainText ? Colors.timerGrey : Colors.navigationBackground}
        color={isPlainText ? undefined : Colors.white}
        onPress={mail.switchFormat}
      />
    </>
  );
}
