/*
 * Draws the home screen: the active or the archived events as cards, with a strip above them and
 * the footer below. The chosen view, the archive period, both lists and their paging offsets live
 * in the store. The buttons at the top of the list dispatch a new view or period; the selectors
 * then pick the matching list, and the effect in useFreshList loads it and restarts its timer.
 * Scrolling near the end dispatches showMoreEvents, and a larger offset lets more of the entries
 * already held through to the list. On entry, a user flagged as unverified is told so and offered
 * a new link.
 */
import {useEffect} from 'react';
import {FlatList, View, type NativeScrollEvent} from 'react-native';

import {openSelectedNotice} from '@/core/notices/operations';
import {resendVerifyLink} from '@/core/requests/verifyLink';
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {formatTime} from '@/core/time';
import {EventListStatus} from '@/frame/EventListStatus';
import {showDialog} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {Settling} from '@/ui/Settling';
import {EventViews} from '@/scenariomodel/constants';
import {setEventsArchivedView, setEventsView} from '@/scenariomodel/events/setters';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {FadeIn} from '@/ui/FadeIn';
import {HeaderBar} from '@/ui/HeaderBar';
import {Icon} from '@/ui/icons/Icon';
import {MainFooter} from '@/ui/MainFooter';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {ScreenTitle} from '@/ui/titles';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';
import {useVisit, type Visit} from '@/ui/useVisit';

import {loadShownEvents, showMoreEvents} from '../operations';
import {EventCard} from './EventCard';
import {JoinedButtons} from './JoinedButtons';

const {ACTIVEVIEW, ARCHIVEDVIEW, ARCHIVED7VIEW, ARCHIVED30VIEW, ARCHIVEDALLVIEW} = EventViews;

/**
 * Whatever is not ARCHIVEDVIEW counts as the active view, so an unforeseen value shows the active
 * events and not an empty screen.
 */
const showsArchive = ({events}: StoreState): boolean => events.eventsView === ARCHIVEDVIEW;

/** The app's home: who needs attention among the events under way, and the history of those that are over. */
export function EventsMain() {
  const visit = useVisit();
  useOnEntry(() => tellUnverified(visit));
  useFreshList();
  return (
    <Page
      name="Events"
      scrolls={false}
      header={<HeaderBar showLogo />}
      strip={
        <>
          <ConnectionBanner />
          <OverdueRow />
        </>
      }
      footer={<MainFooter isEventsActive />}
    >
      <FadeIn duration={FADE_MS} style={styles.area}>
        <EventList />
      </FadeIn>
    </Page>
  );
}

function EventList() {
  const isArchived = useSelector(showsArchive);
  // List and offset have to be picked by the same flag: cut by the other list's offset, too few or
  // too many cards would be drawn.
  const entries = useSelector(({events}) => (isArchived ? events.archived : events.active));
  // The offset counts entries before those without a patient_scenario_id are dropped. With an
  // offset of 20 and two such entries among the first 20, 18 cards are drawn. They are dropped
  // because that id is the key of the row.
  const offset = useSelector(({events}) => (isArchived ? events.archivedOffset : events.activeOffset));
  return (
    // a new list may move the cards while a finger comes down: it would open another patient's event
    <Settling after={placesOf(entries)} style={styles.area}>
      <FlatList
        data={entries.slice(0, offset).filter(({scenario}) => scenario.patient_scenario_id)}
        keyExtractor={({scenario}) => scenario.patient_scenario_id}
        renderItem={isArchived ? archivedCard : activeCard}
        ListHeaderComponent={<ListTop />}
        windowSize={WINDOWS_DRAWN}
        maxToRenderPerBatch={ROWS_AT_ONCE}
        contentContainerStyle={[ScreenStyles.wrapper, styles.column]}
        scrollEventThrottle={100}
        onScroll={({nativeEvent}) => isNearEnd(nativeEvent) && dispatch(showMoreEvents())}
      />
    </Settling>
  );
}

/**
 * Used for the row in the strip and for placesOf, so in the active view the string given to
 * Settling changes when that row comes or goes. Entries a and b with an alert on b give
 * "true,a,b"; once the alert is over, "false,a,b".
 */
const isAnyOverdue = (entries: readonly EventListEntry[]) => entries.some(({displayAlert}) => displayAlert);

/** The order of the cards, and whether the row about overdue ones stands above them. */
const placesOf = (entries: readonly EventListEntry[]): string =>
  [isAnyOverdue(entries), ...entries.map(({scenario}) => scenario.patient_scenario_id)].join();

/** Three above the one in sight and three below: a cheap phone scrolls smoothly, and no gap is seen. */
const WINDOWS_DRAWN = 7;
/**
 * Small batches keep a single render pass short, so touches are answered in between; the price is
 * more passes until the window is filled.
 */
const ROWS_AT_ONCE = 5;

/**
 * Two constants in place of a function made while rendering: renderItem changes its identity only
 * with the view.
 */
const activeCard = ({item}: {item: EventListEntry}) => <EventCard entry={item} />;
const archivedCard = ({item}: {item: EventListEntry}) => <EventCard entry={item} isArchived />;

/** Short: whoever opens the home is looking for somebody. */
const FADE_MS = 30;

/** As far as a quick finger gets before the next rows are there. */
const ROOM_AHEAD = 2000;

/**
 * What is left below the visible part. Content 5000 high in a window of 800, scrolled to 2300,
 * leaves 1900 and asks for more; at 2200 exactly 2000 are left and it does not yet. A list shorter
 * than the window gives a negative number and counts as near its end. The answer stays true for as
 * long as the finger moves in that zone, so showMoreEvents can be dispatched many times in a row.
 */
const isNearEnd = ({contentSize, layoutMeasurement, contentOffset}: NativeScrollEvent): boolean =>
  contentSize.height - layoutMeasurement.height - contentOffset.y < ROOM_AHEAD;

const RELOAD_EVERY_MS = 60_000;

/** Loads the list on entry, when another is chosen or a notification has come, and each minute. */
function useFreshList(): void {
  const view = useSelector(({events}) => events.eventsView);
  // Zero while the active events are shown, so the period matters to the effect only in the
  // archive.
  const period = useSelector((state) => (showsArchive(state) ? state.events.archivedView : 0));
  // Just the number is watched: the effect runs again when notifications are added or removed, not
  // when one changes in place.
  const notices = useSelector(({notice}) => notice.notifications.length);
  useEffect(() => {
    // A notice that was opened takes the place of this first load. The timer starts all the same,
    // so the list is loaded a minute later at the latest if the screen is still mounted.
    if (!dispatch(openSelectedNotice())) dispatch(loadShownEvents(true));
    // The minute counts from the last change of view, period or notices, because each of them
    // starts a new timer.
    const timer = setInterval(() => dispatch(loadShownEvents(false)), RELOAD_EVERY_MS);
    // Runs before the effect does so again and when the screen goes. Without it the old timers
    // would go on loading beside the new one.
    return () => clearInterval(timer);
  }, [view, period, notices]);
}

function tellUnverified(visit: Visit): void {
  const {NotifyUnverifiedEntityUser, UnverifiedEntityUser} = getState().user;
  if (!NotifyUnverifiedEntityUser) return;
  // Cleared before the second question is asked, so the flag is used up even when the user turns
  // out to be verified, and coming back to this screen does not show the dialog again unless
  // something sets it anew.
  dispatch({type: 'SET_NOTIFY_UNVERIFIED_ENTITY_USER', payload: false});
  if (!UnverifiedEntityUser) return;
  showDialog(
    'Account Not Verified',
    'Your account has not been verified. Please check your email to verify your account or click below to resend the link',
    [
      {text: 'Resend Verification Link', onPress: () => resend(visit)},
      {text: 'OK', style: 'cancel'},
    ],
  );
}

/** What became of it is told here only: by then a code may run. */
async function resend({whileShown}: Visit): Promise<void> {
  const isSent = await whileShown(resendVerifyLink());
  showDialog(isSent ? 'Verification email sent' : 'Could not send verification email');
}

/** Also for events that stand further down than anybody has scrolled. */
function OverdueRow() {
  const isArchived = useSelector(showsArchive);
  // Looks through the whole active list, in the archive view too, since the row keeps its place
  // there unseen. The selector yields a boolean, so a reload with the same answer does not draw
  // the row again.
  const isAny = useSelector(({events}) => isAnyOverdue(events.active));
  if (!isAny) return null;
  return (
    // the history keeps its room, or the buttons below would move under the finger that changes the view
    <View role="status" aria-hidden={isArchived} style={[styles.overdue, isArchived && styles.away]}>
      <Icon name="warning" size={24} color={Colors.redBackground} />
      <Text style={styles.overdueText}>Action that needs attention immediately</Text>
    </View>
  );
}

const VIEWS = [
  {value: ACTIVEVIEW, text: 'ACTIVE'},
  {value: ARCHIVEDVIEW, text: 'ARCHIVED'},
];
const PERIODS = [
  {value: ARCHIVED7VIEW, text: 'Last 7 Days'},
  {value: ARCHIVED30VIEW, text: 'Last 30 Days'},
  {value: ARCHIVEDALLVIEW, text: 'All'},
];

function ListTop() {
  // Takes the whole slice, so this part is drawn again at any change in it, a new sync time
  // included.
  const events = useSelector((state) => state.events);
  const isArchived = events.eventsView === ARCHIVEDVIEW;
  // Each view has a sync time of its own. Before the first sync a single space stands in for the
  // text: it keeps the height of the line, and what is below does not jump when the time appears.
  const updated = isArchived ? events.lastArchiveSync : events.lastActiveSync;
  return (
    <View style={styles.top}>
      <JoinedButtons
        label="Events"
        options={VIEWS}
        selected={isArchived ? ARCHIVEDVIEW : ACTIVEVIEW}
        onChange={(view) => dispatch(setEventsView(view))}
        colour={Colors.navigationBackground}
      />
      <Text style={styles.updated}>
        {updated ? `Last Updated: ${formatTime(updated, 'HH:mm:ss z')}` : ' '}
      </Text>
      {isArchived && (
        <>
          <ScreenTitle titleText="Event History" />
          <JoinedButtons
            label="Time"
            options={PERIODS}
            selected={events.archivedView}
            onChange={(period) => dispatch(setEventsArchivedView(period))}
            colour={Colors.mediumGrey}
          />
        </>
      )}
      <EventListStatus
        count={(isArchived ? events.archived : events.active).length}
        status={isArchived ? events.archivedStatus : events.activeStatus}
        isArchive={isArchived}
        onRetry={() => dispatch(loadShownEvents(true))}
      />
    </View>
  );
}

const styles = createStyles({
  area: {flex: 1},
  column: {paddingVertical: Space.m},
  top: {gap: Space.s, paddingBottom: Space.m},
  updated: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.mediumGrey},
  overdue: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.xs,
    paddingVertical: Space.s,
    paddingHorizontal: Space.xs,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  away: {opacity: 0},
  overdueText: {...Type.note, flexShrink: 1, fontWeight: '700', color: Colors.redBackground},
});
