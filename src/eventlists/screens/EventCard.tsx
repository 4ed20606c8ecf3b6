import {memo, type ReactNode} from 'react';
import {Image, View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {formatTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import {isPALSCB} from '@/protocols';
import {clockTime} from '@/scenariomodel/code/leading';
import {ROLEADMIN} from '@/scenariomodel/constants';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {againstFibrinolysis} from '@/scenariomodel/fibrinolysis';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import {againstOrder} from '@/scenariomodel/strokeDrug';
import {careIdToString} from '@/scenariomodel/utils';
import {Icon} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Card, Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useClock} from '@/ui/useClock';
import {useSelector} from '@/ui/useSelector';

import {careTypeOf} from '../careTypes';
import {openActiveEvent, openArchivedEvent} from '../operations';
import {patientLine, placeDetails} from '../patientLine';

interface EventCardProps {
  entry: EventListEntry;
  isArchived?: boolean;
}

/** An event in a list: what it is, whose, who and where the patient is; and how long it runs, or when it was. */
export const EventCard = memo(function EventCard({entry, isArchived = false}: EventCardProps) {
  const {name, outcome, against, owner, patient, place} = useTexts(entry, isArchived);
  const isPending = !isArchived && entry.pending === true;
  const isOverdue = !isArchived && entry.displayAlert === true;
  const care = careTypeOf(entry.scenario.typeId);
  const archivedColour = isArchived ? care.archivedColour : undefined;

  const said = [
    name,
    outcome,
    against,
    isOverdue && 'needs attention immediately',
    isPending && 'not sent yet',
    owner && `Owner: ${owner}`,
    patient.text,
    place,
    isArchived && formatTime(entry.created_on, 'YYYY-MM-DD'),
  ];
  return (
    <Touchable
      aria-label={said.filter(Boolean).join(', ')}
      testID="EventCard"
      reach="none"
      onPress={() => dispatch(isArchived ? openArchivedEvent(entry) : openActiveEvent(entry))}
      style={[styles.card, {borderLeftColor: archivedColour || care.colour}]}
    >
      <View style={styles.row}>
        <View style={styles.main}>
          <View style={styles.line}>
            <Text style={[styles.name, isPending && styles.pending]}>{name}</Text>
            {isPending && <Icon name="cloud-upload-outline" size={16} color={Colors.redBackground} />}
          </View>
          <Text style={[styles.outcome, {color: archivedColour || care.ink}]}>{outcome}</Text>
        </View>
        {isArchived ? (
          <>
            <Text style={styles.date}>{formatTime(entry.created_on, 'YYYY-MM-DD')}</Text>
            <Image source={Images.chevronright} style={styles.chevron} />
          </>
        ) : (
          <CardClock entry={entry} isOverdue={isOverdue} />
        )}
      </View>
      {against !== '' && <Text style={[styles.note, styles.against]}>{against}</Text>}
      {owner !== '' && (
        <Text numberOfLines={2} style={styles.note}>
          Owner: {owner}
        </Text>
      )}
      <Bottom isArchived={isArchived} entry={entry} isOverdue={isOverdue}>
        {patient.isInRecord !== undefined && <RecordMark isKnown={patient.isInRecord} />}
        <Text numberOfLines={2} style={styles.patient}>
          {patient.text}
        </Text>
      </Bottom>
      {place !== '' && <Text style={styles.note}>{place}</Text>}
    </Touchable>
  );
});

/** An event that is over no longer says whose it was, nor where the patient lay. */
function useTexts(entry: EventListEntry, isArchived: boolean) {
  const {scenario} = entry;
  const owner = useOwner(entry);
  const outcome = useClock(() => getEventsOutcome(scenario));
  // events in lists have no questions of their own
  const steps = useSelector(({user}) => user.StrokeMetadata?.steps) ?? [];
  const isPediatric = !isArchived && isPALSCB(scenario.answers);
  return {
    name: `${careIdToString(scenario.typeId)}${isPediatric ? ' PEDS' : ''}`,
    outcome,
    against: againstOrder({...scenario, steps}) || againstFibrinolysis(scenario),
    owner: isArchived ? '' : owner,
    patient: patientLine(entry, isArchived),
    place: isArchived ? '' : placeDetails(scenario),
  };
}

/** Whether the hospital's record knows the patient. */
const RecordMark = ({isKnown}: {isKnown: boolean}) => (
  <Icon
    name={isKnown ? 'checkmark-circle' : 'help-circle'}
    size={20}
    color={isKnown ? Colors.greenBackground : Colors.yellowBackground}
  />
);

/** Nobody has to be told of the user's own events. Who has just taken one over may not have a name here yet. */
function useOwner({owner_id, scenario, ...names}: EventListEntry): string {
  const owner = Number(owner_id);
  const isOwn = useSelector(({user}) => owner === user.UserId);
  if (isOwn) return '';
  const name = [names.owner_first_name, names.owner_last_name, names.owner_credentials].filter(Boolean);
  const taken = scenario.transferHistory?.filter(({target_user_id}) => Number(target_user_id) === owner);
  return name.join(' ') || taken?.at(-1)?.target_user_name || (owner > 0 ? 'a colleague' : '');
}

/** All that a second draws anew. */
function CardClock({entry, isOverdue}: {entry: EventListEntry; isOverdue: boolean}) {
  const {scenario} = entry;
  const {clock, clockLabel} = careTypeOf(scenario.typeId);
  const now = () => clockTime(scenario, getState(), new Date());
  const time = useClock(() => clock(scenario.answers, now()) ?? 'Not Set');
  const isSet = time !== 'Not Set';
  return (
    <View style={styles.clock}>
      <Text style={styles.clockLabel}>{clockLabel}</Text>
      <Text
        numberOfLines={1}
        testID="CardClock"
        style={[styles.time, !isSet && styles.notSet, isOverdue && styles.overdue]}
      >
        {time}
      </Text>
    </View>
  );
}

interface BottomProps {
  entry: EventListEntry;
  isArchived: boolean;
  isOverdue: boolean;
  children: ReactNode;
}

/** The patient, and what calls for attention. */
function Bottom({entry, isArchived, isOverdue, children}: BottomProps) {
  const isAdmin = useSelector(({user}) => user.userRoles?.includes(ROLEADMIN) ?? false);
  return (
    <View style={styles.line}>
      {children}
      {isOverdue && <Icon name="warning" size={24} color={Colors.redBackground} />}
      {isAdmin && !isArchived && (
        <Image source={entry.sent_to_emr ? Images.folderCheck : Images.folderUncheck} style={styles.folder} />
      )}
    </View>
  );
}

const styles = createStyles({
  card: {
    ...Card,
    borderLeftWidth: 8,
    paddingVertical: Space.m,
    paddingHorizontal: Space.m,
    marginBottom: Space.s,
    gap: Space.xs,
  },
  row: {flexDirection: 'row', alignItems: 'flex-start', gap: Space.s},
  main: {flex: 1},
  line: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  name: {...Type.note, fontWeight: '700', color: Colors.mediumGrey},
  pending: {color: Colors.redBackground},
  outcome: {...Type.body, fontWeight: '700'},
  clock: {width: 110, alignItems: 'flex-end'},
  clockLabel: {...Type.label, color: Colors.mediumGrey},
  time: {...Type.heading, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  notSet: {fontWeight: '400', color: Colors.mediumGrey},
  overdue: {color: Colors.redBackground},
  date: {...Type.note, width: 110, textAlign: 'center', color: Colors.mediumGrey},
  chevron: {width: 12, height: 20, resizeMode: 'contain'},
  note: {...Type.note, color: Colors.mediumGrey},
  against: {color: Colors.redBackground},
  patient: {...Type.body, flex: 1, color: Colors.navigationBackground},
  folder: {width: 24, height: 24, resizeMode: 'contain'},
});
