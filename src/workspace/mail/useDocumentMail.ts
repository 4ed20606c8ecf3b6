import {useEffect, useState} from 'react';

import {answerInTime} from '@/core/answerInTime';
import {setTokenExpired} from '@/core/app/setters';
import {Logger, logFailure} from '@/core/logger';
import {dispatch, getState} from '@/core/runtime';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import type {DocumentSection} from '@/scenariomodel/document';
import {askServer} from '@/scenariomodel/scenario/owner';
import {makeCancelable} from '@/scenariomodel/utils';
import {useSelector} from '@/ui/useSelector';

import {addressesOf, sendDocument, suggestionsFor, type MailFailure} from './documentMail';

export interface MailContent {
  /** Scores of a stroke, before and after its treatment. */
  preNih?: number | null;
  postNih?: number | null;
  data: readonly DocumentSection[];
  addAttachment: boolean;
}

/** A mail rather goes out without the latest entries of other phones than late. */
const LONGEST_WAIT_S = 5;

export type DocumentMail = ReturnType<typeof useDocumentMail>;

/** Under both forms that mail a document. What was filled in stays, whatever becomes of the mail. */
export function useDocumentMail() {
  const isExpired = useSelector(({app, user}) => app.tokenExpired || !user.UserLoggedIn);
  const isOffline = useSelector((state) => state.app.connected === false);
  const colleagues = useColleagues();
  const [address, setAddress] = useState(() => getState().user.DefaultSenderEmail || '');
  const [suggestions, setSuggestions] = useState<string[]>([]);
  const [subject, setSubject] = useState('');
  const [isPlainText, setPlainText] = useState(false);
  const [isSending, setSending] = useState(false);
  const [outcome, setOutcome] = useState<'sent' | MailFailure>();

  /** The event is named by its id on this phone. */
  const send = async (scenarioId: string, read: () => MailContent) => {
    Logger.logDebug('Local ID: true');
    Logger.logDebug(`scenarioId: ${scenarioId}`);
    setSending(true);
    let content = read();
    // another phone may have entered something since
    await answerInTime(dispatch(askServer(RequestQueue.getServerIdFromKmap(scenarioId))), LONGEST_WAIT_S);
    if (getState().scenario.patient_scenario_id === scenarioId) content = read();
    const result = await sendDocument({
      patient_scenario_id: scenarioId,
      to_email: address,
      plain_text: isPlainText,
      subject,
      content,
    });
    setSending(false);
    if (result === 'signInExpired') {
      Logger.logError('Token Expired. Re-Authenticate');
      return void dispatch(setTokenExpired(true));
    }
    setOutcome(result);
    setSuggestions([]);
  };

  return {
    /** Why nothing can be sent at present. */
    hindrance: isExpired ? ('signInExpired' as const) : isOffline ? ('offline' as const) : undefined,
    address,
    typeAddress(typed: string) {
      setAddress(typed);
      setSuggestions(suggestionsFor(typed, colleagues));
    },
    suggestions,
    chooseAddress(chosen: string) {
      setAddress(chosen);
      setSuggestions([]);
    },
    subject,
    setSubject,
    isPlainText,
    switchFormat: () => setPlainText(!isPlainText),
    send,
    isSending,
    outcome,
    /** Shows the fields again after a mail went out. */
    startAnother: () => outcome === 'sent' && setOutcome(undefined),
  };
}

/** Addresses of everybody in the hospital, once they have arrived. */
function useColleagues(): string[] {
  const [addresses, setAddresses] = useState<string[]>([]);
  useEffect(() => {
    const {promise, cancel} = makeCancelable(UserApi.getEntityUsers().promise);
    promise.then(
      ({data}) => setAddresses(addressesOf(data)),
      (failure) => {
        if (failure.isCanceled) Logger.logDebug('Email document promise canceled');
        else logFailure('Error getting emails for email doument', failure);
      },
    );
    return cancel;
  }, []);
  return addresses;
}
