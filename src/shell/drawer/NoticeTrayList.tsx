import {FlatList, View} from 'react-native';

import {removeUserNotification, setShowNoticeTray, setUserNotification} from '@/core/notices/operations';
import {shownNotices, type UserNotification} from '@/core/notices/state';
import {eventIdOf} from '@/core/push/messages';
import {dispatch, getState, navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {getScenario} from '@/scenariomodel/scenario/refresh';
import {Settling} from '@/ui/Settling';
import {accountPage} from '@/settings/menu';
import {Button} from '@/ui/Button';
import {FadeIn} from '@/ui/FadeIn';
import {HeaderBar} from '@/ui/HeaderBar';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Space} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {NoticeTrayItem} from './NoticeTrayItem';

/** The notifications, newest first. Over months there are many, so only the visible cards are drawn. */
export function NoticeTrayList() {
  const notices = useSelector(shownNotices);
  const isOpening = useSelector(({app}) => app.currentScreen === 'LoadingView');
  return (
    <>
      <HeaderBar showLogo />
      <FadeIn style={styles.area}>
        <Settling after={notices.length} style={styles.area}>
          <FlatList
            data={isOpening ? [] : [...notices].reverse()}
            keyExtractor={keyOf}
            renderItem={({item: notice}) => (
              <NoticeTrayItem
                noticeTitle={notice.title}
                noticeBody={notice.body}
                noticeDate={notice.fire_date}
                noticeObject={notice}
                noticeCallback={notice.title === 'Verify Account' ? navigateToProfile : openScenario}
              />
            )}
            contentContainerStyle={styles.content}
            ListHeaderComponent={
              <View style={styles.titleRow}>
                <View style={styles.title}>
                  <ModalTitle isFlex titleText={notices.length ? 'Notifications' : 'No Notifications'} />
                </View>
                {notices.length > 0 && (
                  <Button text="Clear All" kind="link" onPress={() => dispatch(setUserNotification([]))} />
                )}
              </View>
            }
            ListEmptyComponent={isOpening ? <LoadingIndicator /> : null}
          />
        </Settling>
      </FadeIn>
    </>
  );
}

/** Opens the event of a notice. The drawer closes once the event has loaded. If the app is locked, the notice waits. */
function openScenario(notice: UserNotification): void {
  if (!getState().user.UserLoggedIn) return;
  const eventId = eventIdOf(notice.patient_scenario_id);
  if (eventId) void dispatch(getScenario(eventId));
  else dispatch(setShowNoticeTray(false));
  dispatch(removeUserNotification(notice));
}

function navigateToProfile(notice: UserNotification): void {
  if (!getState().user.UserLoggedIn) return;
  navigate('Profile', {pageStack: accountPage});
  dispatch(removeUserNotification(notice));
  dispatch(setShowNoticeTray(false));
}

/** Notifications have no id, and two may have the same text. */
const keys = new WeakMap<UserNotification, string>();
let lastKey = 0;
function keyOf(notice: UserNotification): string {
  if (!keys.has(notice)) keys.set(notice, String(++lastKey));
  return keys.get(notice)!;
}

const styles = createStyles({
  area: {flex: 1},
  content: {padding: Space.l},
  titleRow: {flexDirection: 'row', alignItems: 'center', marginBottom: 4},
  title: {flex: 1, overflow: 'hidden'},
});
