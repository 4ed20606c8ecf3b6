/*
 * Shows a text field with the matching patients below it and hands the chosen one to
 * choosePatient. The rows have two sources: accounts with the full list filter what the store
 * already holds, the others send the text to the record system through useSearch. Both feed the
 * same Results, which also reads the connection, the status and its message from the store. Search
 * hits live in the component, but their status is shared in the store, so a search that is
 * abandoned has to tidy it up.
 */
import {useEffect, useRef, useState} from 'react';
import {FlatList, View} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import {recordsOf} from '@/core/fromOutside';
import {logFailure, Logger} from '@/core/logger';
import {ownsEvent} from '@/core/owner';
import {ExternalPatientApi} from '@/core/requests/externalPatients';
import {dispatch, getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {FeatureNames} from '@/scenariomodel/constants';
import {getPatientList, setListStatus} from '@/scenariomodel/emr/operations';
import type {EmrSearchHit} from '@/scenariomodel/emr/types';
import {isPatientInfoPresent} from '@/scenariomodel/scenario/checks';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Settling} from '@/ui/Settling';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {ApplicationStyles, AtLeftEdge, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {choosePatient, type Identifying} from '../patients/identify';
import {ageAndSex, patientsNamed, recordNumber} from '../patients/searchHit';
import type {ViewProps} from './PatientInfo';

const SEARCH_AFTER_MS = 500;
/**
 * A single letter sends nothing and empties the hits; the second one starts a search.
 */
const SHORTEST = 2;

/** Finds the patient in the hospital's record system, or in the list of all patients where the account has it. */
export function PatientSearch({visit, header, strip}: ViewProps) {
  const showsAll = useSelector(({user}) =>
    Boolean(user.FeatureAccess?.includes(FeatureNames.FEATURE_EMR_SHOW_ALL_PATIENTS)),
  );
  const all = useSelector((state) => state.emr.patientList);
  const isOwner = useSelector(ownsEvent);
  // Called in both modes, because hooks must run in the same order on every render. As long as its
  // change isn't called it sends nothing.
  const search = useSearch();
  const [filter, setFilter] = useState('');
  // Text and setter are swapped as a pair, so the field below needn't know whether it filters or
  // searches.
  const [text, change] = showsAll ? [filter, setFilter] : [search.text, search.change];
  const hits = showsAll ? patientsNamed(all, filter) : search.hits;
  useOnEntry(() => showsAll && dispatch(getPatientList())); // patients have come, gone and moved since the last time

  return (
    <Page
      header={header}
      strip={
        <>
          {strip}
          <View style={[ScreenStyles.wrapper, styles.search]}>
            <TextField
              testID="searchTextBox"
              label="Search"
              placeholder={showsAll ? 'Filter by first/last name' : 'Search by name or mrn'}
              value={text}
              onChangeText={change}
              editable={!showsAll || all.length > 0}
              returnKeyType="go"
              autoCorrect={false}
              autoComplete="off"
              left={<Icon name="search" size={24} color={Colors.mediumGrey} style={styles.glass} />}
              right={
                <Touchable
                  aria-label="Clear"
                  testID="clearSearch"
                  disabled={text === ''}
                  keepsFocus
                  onPress={() => change('')}
                  style={[styles.clear, text === '' && styles.unseen]}
                >
                  <Icon name="ios-close-circle-outline" size={24} color={Colors.mediumGrey} />
                </Touchable>
              }
            />
          </View>
        </>
      }
      scrolls={false}
    >
      <Results
        text={text}
        hits={hits}
        showsAll={showsAll}
        onRetry={() => search.change(text)}
        onChoose={isOwner ? (hit) => confirmChoice(visit, hit) : undefined}
      />
    </Page>
  );
}

/** A search half a second after the last key, one at a time. */
function useSearch() {
  const [text, setText] = useState('');
  const [hits, setHits] = useState<readonly EmrSearchHit[]>([]);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The number of the current search. It is a ref, so a waiting callback sees the newest value and
  // raising it causes no render.
  const latest = useRef(0);

  // Ends whatever is under way: a timer that hasn't fired, and a request already sent. Raising the
  // number covers an answer that arrives in spite of the cancelling.
  const stop = () => {
    clearTimeout(waiting.current);
    latest.current++;
    ExternalPatientApi.cancelRequest();
  };
  // Also serves Clear and "Try again.": an empty text ends in the short branch, and the same text
  // again starts a new wait.
  const change = (typed: string) => {
    stop();
    setText(typed);
    if (typed.length < SHORTEST) {
      setHits([]);
      dispatch(setListStatus('EMPTY'));
      return;
    }
    // Set at the key press and not when the request goes out, so the loading view also covers the
    // half second of waiting.
    dispatch(setListStatus('LOADING'));
    // Has to be read after stop() has raised the number; otherwise the search would take itself
    // for outdated.
    const own = latest.current;
    waiting.current = setTimeout(async () => {
      // The token is read when the request goes out, so one renewed during the wait is used.
      ExternalPatientApi.configure(getState().app.token);
      const result = await ExternalPatientApi.searchEmrPatient(typed);
      // Must come before hits and status are touched. If "berg" runs as number 4 and "diaz" raises
      // it to 5, the answer for "berg" finds 4 against 5 and is dropped.
      if (own !== latest.current) return;
      if (result.ok) {
        Logger.logDebug('EMR Patient Searched');
        setHits(recordsOf<EmrSearchHit>(result.data));
      } else logFailure('Could not search for EMR patient. Result not OK.', result);
      dispatch(setListStatus(result.ok ? 'SUCCESS' : 'ERROR'));
    }, SEARCH_AFTER_MS);
  };
  useEffect(
    () => () => {
      // Has to be worked out before stop(), which raises the number above 0 in any case. A number
      // of 0 means that no search was begun here, so a LOADING in the store belongs to somebody
      // else, such as the list of all patients, and is left alone.
      const isSearching = latest.current > 0 && getState().emr.listStatus === 'LOADING';
      stop();
      if (isSearching) dispatch(setListStatus('EMPTY'));
    },
    [],
  );
  return {text, hits, change};
}

/** Whoever already has a patient is asked first. */
function confirmChoice(visit: Identifying, hit: EmrSearchHit): void {
  const choose = () => choosePatient(visit, hit);
  // An event that is yet to begin has no patient to lose, and neither has an open one without
  // patient info: both go on without the question.
  if (visit.careScenarioID || !dispatch(isPatientInfoPresent())) return choose();
  askAboutEvent('', 'Change will clear patient info. Are you sure?', [
    {text: 'OK', onPress: choose},
    {text: 'Cancel', style: 'cancel'},
  ]);
}

/**
 * Without onChoose the rows can be read but not pressed, as for somebody who doesn't own the
 * event.
 */
interface ResultsProps {
  text: string;
  hits: readonly EmrSearchHit[];
  showsAll: boolean;
  onRetry: () => void;
  onChoose?: (hit: EmrSearchHit) => void;
}

/**
 * The order of the checks matters: being offline comes before any status, and the count is reached
 * only when there is something to say about the rows.
 */
function Results({text, hits, showsAll, onRetry, onChoose}: ResultsProps) {
  const isConnected = useSelector((state) => state.app.connected);
  const status = useSelector((state) => state.emr.listStatus);
  const message = useSelector((state) => state.emr.statusMessage);
  const all = useSelector((state) => state.emr.patientList);

  if (!isConnected) return <Message text="Cannot get patients while offline" />;
  // In the list of all patients a failure doesn't end here, so the rows loaded earlier stay
  // usable.
  if (status === 'ERROR' && !showsAll)
    return (
      <Message text="Could not search for patient. ">
        <Button kind="link" text="Try again." onPress={onRetry} />
      </Message>
    );
  // The full list gives way to the loading view only while it is empty; a reload leaves its rows
  // in place. A search has no such rows to keep and waits at each LOADING.
  if (showsAll ? !all.length && status !== 'SUCCESS' : status === 'LOADING')
    return (
      <Message text={message}>
        <LoadingIndicator />
      </Message>
    );

  // The first case that fits wins. One typed letter still counts as no search, and a full list
  // with entries but no match says "No results found".
  const count =
    showsAll && !all.length
      ? 'No patients available'
      : !showsAll && text.length < SHORTEST
        ? 'No search entered'
        : hits.length
          ? `${hits.length} Results`
          : 'No results found';
  // The key is built from the message and the ids of the whole list, not from the filtered hits,
  // so typing in the filter doesn't block the rows, whereas a patient added, removed or moved up
  // does.
  return (
    // a new list may move the rows while a finger comes down: it would choose another patient
    <Settling after={[message, ...all.map(({patient_id}) => patient_id)].join()} style={styles.area}>
      <FlatList
        testID="selectEmrPatient"
        data={hits}
        keyExtractor={(hit, place) => `${hit.patient_id ?? ''}-${place}`}
        renderItem={({item, index}) => <PatientRow hit={item} place={index} onChoose={onChoose} />}
        ListHeaderComponent={<Text style={styles.count}>{message || count}</Text>}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={[ScreenStyles.wrapper, styles.list]}
      />
    </Settling>
  );
}

const Message = ({text, children}: {text: string; children?: React.ReactNode}) => (
  <View style={[ScreenStyles.wrapper, styles.message]}>
    {text !== '' && <Text style={styles.messageText}>{text}</Text>}
    {children}
  </View>
);

interface PatientRowProps extends Pick<ResultsProps, 'onChoose'> {
  hit: EmrSearchHit;
  place: number;
}

function PatientRow({hit, place, onChoose}: PatientRowProps) {
  // A missing part leaves no stray comma: "Berg, Ida", or just "Berg".
  const name = [hit.lastname, hit.firstname].filter(Boolean).join(', ');
  const person = ageAndSex(hit, new Date());
  const room = hit.locations?.[0]?.roomname;
  // Pairs of left and right text. They are drawn as two lines and also flattened into the label
  // for screen readers, where empty parts drop out.
  const lines = [
    [person, hit.dob && `DOB: ${hit.dob}`],
    [`MRN: ${recordNumber(hit)}`, room && `Room #: ${room}`],
  ];
  // A hit without a patient_id is shown but can't be chosen. The test id carries the place in the
  // list, so it names a row and not a patient.
  return (
    <Touchable
      aria-label={[name, ...lines.flat()].filter(Boolean).join(', ')}
      testID={`${place}select`}
      disabled={!onChoose || !hit.patient_id}
      reach="none"
      onPress={() => onChoose?.(hit)}
      style={[ApplicationStyles.card, styles.row]}
    >
      <Text style={styles.name}>{name}</Text>
      {lines.map(([left, right], line) => (
        <View key={line} style={styles.line}>
          <Text style={styles.detail}>{left}</Text>
          <Text style={styles.detail}>{right}</Text>
        </View>
      ))}
    </Touchable>
  );
}

/**
 * The clear button is hidden by opacity and not removed, so it keeps its width and the text field
 * doesn't change size with the first letter.
 */
const styles = createStyles({
  search: {paddingBottom: Space.s},
  glass: {alignSelf: 'center', paddingLeft: Space.m},
  clear: {width: Metrics.touchTarget, alignItems: 'center', justifyContent: 'center'},
  unseen: {opacity: 0},
  area: {flex: 1},
  list: {gap: Space.s, paddingBottom: Space.xl},
  count: {...Type.note, color: Colors.mediumGrey},
  message: {gap: Space.m, alignItems: 'center', paddingTop: Space.xl},
  messageText: {...Type.body, textAlign: 'center', color: Colors.navigationBackground},
  row: {minHeight: Metrics.touchTarget, paddingVertical: Space.m},
  name: {...Type.body, fontWeight: '700', ...AtLeftEdge, color: Colors.navigationBackground},
  line: {flexDirection: 'row', flexWrap: 'wrap', columnGap: Space.m},
  // a date of birth stays in one piece, on a narrow phone in a line of its own
  detail: {...Type.note, flexGrow: 1, flexBasis: '45%', minWidth: 124, color: Colors.deepGrey},
});
