/*
 * Lists what a user may do with a finished event's document: mark it as entered in error, email it
 * or send it to the medical record. Each row appears by its own permission, and hasMenu combines
 * the same conditions to tell whether there would be any row at all, so a changed condition has to
 * be changed in both places. The sharing rows can also be used without the menu around them. The
 * handlers read the store at the press, not at the render, so they work on the current event.
 */
import {useState} from 'react';
import {Image, View} from 'react-native';

import {getReadOnly, ownsEvent} from '@/core/owner';
import {confirmDeleteScenario} from '@/core/push/operations';
import {dispatch, getState, navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {createStyles} from '@/platform/sizes';
import {ROLEADMIN} from '@/scenariomodel/constants';
import {
  documentToEmail,
  mayEmailDocument,
  readableDocument,
  sendDocumentToEmr,
} from '@/scenariomodel/document/sharing';
import {checkPatientAndNavigate} from '@/scenariomodel/scenario/asking';
import {asTitle} from '@/ui/headings';
import {HamburgerCloseIcon} from '@/ui/icons/SvgIcons';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

/** What can be done with the document of an event that is over. */
export function DocumentMenu({onClose}: {onClose: () => void}) {
  // Read-only users lose only the removal row; the sharing rows check their own permissions, so
  // such a user may still see them.
  const isReadOnly = useSelector(getReadOnly);
  return (
    <View>
      <View style={[styles.row, styles.top]}>
        <Text {...asTitle} style={styles.title}>
          Document Menu
        </Text>
        <Touchable aria-label="Close" onPress={onClose} style={styles.close}>
          <HamburgerCloseIcon />
        </Touchable>
      </View>
      {!isReadOnly && <MenuItem text="Entered in Error/Training" onPress={remove} />}
      <DocumentShareMenuItems onClose={onClose} />
    </View>
  );
}

/**
 * Dispatches the confirming operation with the id of the event that is open when the row is
 * pressed.
 */
const remove = () => dispatch(confirmDeleteScenario(getState().scenario.patient_scenario_id));

/** If the hospital has a medical record, only users who may write to it can share the document, in any way. */
const mayShare = (state: StoreState): boolean =>
  !state.user.EmrConnection || state.user.userRoles.includes(ROLEADMIN) || ownsEvent(state);

/** Whether it has anything for this user. */
export const hasMenu = (state: StoreState): boolean =>
  !getReadOnly(state) || (mayShare(state) && (mayEmailDocument(state) || state.user.EmrConnection));

/**
 * Permission to share comes before the two single checks. With EmrConnection set, a user who has
 * no ROLEADMIN and doesn't own the event sees neither row, even if mayEmailDocument is true.
 * Without EmrConnection everybody passes the first check, but only the email row can appear.
 */
export function DocumentShareMenuItems({onClose}: {onClose: () => void}) {
  const isShared = useSelector(mayShare);
  const hasEmail = useSelector(mayEmailDocument);
  const hasRecord = useSelector(({user}) => user.EmrConnection);
  const [isSending, setSending] = useState(false);
  if (!isShared) return null;

  const mail = () => {
    onClose(); // the menu may stand over the form itself
    email();
  };
  // The document is built before the first wait, so later changes to the event don't reach this
  // sending. The menu stays open meanwhile, and the row shows its wheel until the dispatch
  // settles.
  const send = async () => {
    setSending(true);
    await dispatch(sendDocumentToEmr(recordedDocument(getState())));
    setSending(false);
  };
  return (
    <>
      {hasEmail && <MenuItem text="Email Document" onPress={mail} />}
      {hasRecord && <MenuItem text="Share to EMR" isBusy={isSending} onPress={send} />}
    </>
  );
}

/**
 * The record gets the readable document along with the scores from before and after, all taken
 * from one and the same state.
 */
const recordedDocument = (state: StoreState) => ({
  preNih: ScenarioSelectors.getPreNih(state),
  postNih: ScenarioSelectors.getPostNih(state),
  data: readableDocument(state.scenario),
});

/** The document is that of the moment of the press; who the patient is may be asked first. */
function email(): void {
  // The inputs are built before the patient check is dispatched and held by the callback, so
  // whatever is answered there doesn't alter the document or the id that the form receives.
  const {scenario} = getState();
  const inputs = {
    eventDocument: documentToEmail(readableDocument(scenario)),
    scenarioId: scenario.patient_scenario_id,
  };
  dispatch(checkPatientAndNavigate(() => navigate('EmailDocumentScreen', inputs)));
}

interface MenuItemProps {
  text: string;
  isBusy?: boolean;
  onPress: () => unknown;
}

/**
 * isBusy shows the wheel and announces the row as busy, but doesn't disable it.
 */
const MenuItem = ({text, isBusy, onPress}: MenuItemProps) => (
  <Touchable aria-label={text} aria-busy={isBusy} onPress={onPress} reach="none" style={styles.row}>
    <Text style={styles.item}>{text}</Text>
    {isBusy && <Image source={Images.spinLoaderBlue} style={styles.wheel} />}
  </Touchable>
);

const styles = createStyles({
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    marginHorizontal: Space.l,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  top: {marginTop: Space.s},
  title: {...Type.heading, flex: 1, fontWeight: '700', color: Colors.navigationBackground},
  close: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  item: {fontSize: 18, lineHeight: 24, color: Colors.lightBlue},
  wheel: {width: 20, height: 20},
});
