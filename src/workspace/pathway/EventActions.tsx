/*
 * Offers what can be done with an event: one main action, sharing, and links to its notes and
 * photos. The status of the event and whether the user may only read it select the main action
 * from three constants, whose handlers use the store when pressed. Sharing asks for the way in an
 * action sheet: the medical record gets the document passed in as a prop, while e-mail opens a
 * form through openMail. Before that form opens, the owner of an active event without a patient is
 * sent through a question about the patient.
 */
import {View} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import {getReadOnly} from '@/core/owner';
import {confirmDeleteScenario} from '@/core/push/operations';
import {dispatch, getState, navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {showActionSheet} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {Settling} from '@/ui/Settling';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import type {DocumentSection} from '@/scenariomodel/document';
import {mayEmailDocument, sendDocumentToEmr} from '@/scenariomodel/document/sharing';
import {checkPatientAndNavigate} from '@/scenariomodel/scenario/asking';
import {isPatientInfoPresent, isUserOwner} from '@/scenariomodel/scenario/checks';
import {reactivateScenario} from '@/scenariomodel/scenario/lifecycle';
import {takeOwnership} from '@/scenariomodel/scenario/ownership';
import type {NavigationTarget} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {Colors, Space} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

interface EventActionsProps {
  /** As it is on display: what is shared is what was read. */
  document: readonly DocumentSection[];
  /** Opens the form that sends it by e-mail. */
  openMail: () => void;
  /**
   * Only handed on to the page that manages the notes.
   */
  lastPage?: NavigationTarget;
}

/** What can be done with the event as a whole, by who looks at it and whether it is over. */
export function EventActions({document, openMail, lastPage}: EventActionsProps) {
  // Any status other than 'active' counts as over.
  const isArchived = useSelector((state) => state.scenario.status !== 'active');
  const isWatched = useSelector(getReadOnly);
  const canMail = useSelector(mayEmailDocument);
  // Filing needs a connection to the record system and an event that the user may change.
  const canFile = useSelector((state) => Boolean(state.user.EmrConnection) && !getReadOnly(state));
  const hasPhotos = useSelector(
    ({scenario, user}) =>
      scenario.typeId === CareScenarioIds.HEARTATTACKID &&
      user.FeatureAccess.includes(FeatureNames.FEATURE_PICTURES),
  );
  // Being over is looked at first, so someone who only watches is also offered to reactivate an
  // archived event. Taking ownership is for watchers of an active one, and removing is for those
  // who may change it.
  const {text, press} = isArchived ? REACTIVATE : isWatched ? TAKE : REMOVE;

  // Names and handlers come from one array, so the index the sheet returns also finds the handler.
  // With both ways present, Email is 0, EMR Record 1 and Cancel 2; with filing alone, EMR Record
  // is 0 and Cancel 1.
  const share = async () => {
    const ways = [
      ...(canMail ? [{name: 'Email', go: () => mail(openMail)}] : []),
      ...(canFile ? [{name: 'EMR Record', go: () => dispatch(sendDocumentToEmr(withScores(document)))}] : []),
    ];
    const options = [...ways.map(({name}) => name), 'Cancel'];
    // Cancel stands just behind the last way, so ways[ways.length] is undefined and the optional
    // call does nothing.
    void ways[await showActionSheet('Share', options, ways.length)]?.go();
  };
  return (
    <View style={styles.actions}>
      <Settling after={text} style={styles.row}>
        <Button kind="grey" text={text} onPress={press} style={styles.wide} />
        {(canMail || canFile) && (
          <Button kind="grey" text="Share" onPress={() => void share()} style={styles.dark} />
        )}
      </Settling>
      {!isWatched && !isArchived && (
        <View style={styles.row}>
          <Button kind="link" text="Manage Notes" onPress={() => navigate('ManageNotesLegacy', {lastPage})} />
          {hasPhotos && <Button kind="link" text="Manage Photos" onPress={() => navigate('ManagePhotos')} />}
        </View>
      )}
    </View>
  );
}

/** Only strokes have scores. */
const withScores = (data: readonly DocumentSection[]) => ({
  preNih: ScenarioSelectors.getPreNih(getState()) ?? undefined,
  postNih: ScenarioSelectors.getPostNih(getState()) ?? undefined,
  data,
});

const REACTIVATE = {
  text: 'Reactivate Event',
  // Nothing is dispatched until "Yes" is pressed.
  press: () =>
    askAboutEvent('Confirm Reactivate Event', 'Are you sure you want to reactivate this event?', [
      {text: 'Yes', onPress: () => dispatch(reactivateScenario())},
      {text: 'No', style: 'cancel'},
    ]),
};

const TAKE = {text: 'Take Ownership', press: () => dispatch(takeOwnership())};

const REMOVE = {
  text: 'Entered In Error / Training',
  // This constant is built once when the module loads, so the id has to be read inside the handler
  // to be that of the event open at the press.
  press: () => dispatch(confirmDeleteScenario(getState().scenario.patient_scenario_id)),
};

/** A document that names no patient is of little use: while the event goes on, its owner is asked for one first. */
function mail(openMail: () => void): void {
  // True only if no patient is present and the user is the owner; ownership is checked only when
  // the patient is missing.
  const isNameless = !dispatch(isPatientInfoPresent()) && dispatch(isUserOwner());
  // The form opens directly if the patient is known, if someone other than the owner shares, or if
  // the event is over.
  if (!isNameless || getState().scenario.status !== 'active') return openMail();
  // openMail isn't called on this path. The navigation passed along asks for the form through a
  // route parameter of DocumentView instead.
  dispatch(checkPatientAndNavigate(() => navigate('DocumentView', {emailDocumentModalVisible: true})));
}

const styles = createStyles({
  actions: {gap: Space.s},
  row: {flexDirection: 'row', gap: Space.m},
  wide: {flex: 2},
  dark: {backgroundColor: Colors.darkGrey},
});
