/*
 * Lists the events the app can notify about, with a tick for push and one for in-app. The ticks
 * share a single flag, so the table is wholly on or wholly off. On iOS the flag takes the phone's
 * answer about push permission; on other platforms, and when asking fails, it keeps its first
 * value.
 */
import {useEffect, useState} from 'react';
import {View} from 'react-native';

import {Logger, logFailure} from '@/core/logger';
import {platformKind} from '@/platform/device';
import {hasPushPermission} from '@/platform/push';
import {createStyles} from '@/platform/sizes';
import {SettingsPage} from '@/ui/SettingsPage';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {ScreenTitle} from '@/ui/titles';
import {TickBox} from '@/ui/TickRow';
import {useOnEntry} from '@/ui/useOnEntry';

/**
 * Serves the heading row and the cells below it, so both have the same columns in the same order.
 * The texts double as React keys and must differ from each other.
 */
const COLUMNS = ['Push', 'In-App'];

/**
 * Shown in this order and used as React keys, so no text may occur twice.
 */
const EVENTS = [
  'Event ownership taken from you',
  'Event Ownership transferred to you',
  'When you’re removed from an event',
  'When you’re added to an event',
  'When patient is Stroke TPA candidate',
  '30 min until Stroke 3-hr window',
  '30 min until Stroke 4.5-hr window',
  '30 min Sepsis 6-hr bundle',
  '30 min Sepsis 3-hr bundle',
  'When event has ended',
];

/** What the app tells of. The phone's own settings say whether it may; nothing can be changed here. */
export function NotificationSettings() {
  // Begins as on, which is what the list shows until an answer comes, and for good where none
  // does.
  const [notificationsOn, setNotificationsOn] = useState(true);
  // Without a dependency list this runs after each render, so the log also has the value that was
  // shown before the permission was known.
  useEffect(() => Logger.logInfo(`In Render notificationsOn is set to ${notificationsOn}`));
  useOnEntry(async () => {
    // The phone is asked on iOS only. Elsewhere the flag stays true.
    if (platformKind() !== 'ios') return;
    Logger.logInfo('called hasPermission: notification');
    try {
      const isAllowed = await hasPushPermission();
      const status = isAllowed ? 'authorized' : 'not authorized';
      Logger.logInfo(`Permission notification is:${status}`);
      Logger.logInfo(`handleNotificationSettings result: ${status}`);
      Logger.logInfo(`setting notificationsOn to ${isAllowed}`);
      setNotificationsOn(isAllowed);
    } catch (error) {
      // A failed question is no refusal: the flag isn't touched and the ticks stay.
      logFailure('Could not ask whether notifications are allowed', error);
    }
  });

  return (
    <SettingsPage alwaysBack>
      <ScreenTitle titleText="Notifications & Alerts" />
      <View>
        <View style={styles.row}>
          <Text style={[styles.event, styles.head]}>Event</Text>
          {COLUMNS.map((column) => (
            <Text key={column} style={[styles.column, styles.head]}>
              {column}
            </Text>
          ))}
        </View>
        {EVENTS.map((event) => (
          <View key={event} style={styles.row}>
            <Text style={styles.event}>{event}</Text>
            {COLUMNS.map((column) => (
              <View key={column} style={styles.column}>
                <View role="img" aria-label={`${column} ${notificationsOn ? 'on' : 'off'}`}>
                  <TickBox ticked={notificationsOn} />
                </View>
              </View>
            ))}
          </View>
        ))}
      </View>
    </SettingsPage>
  );
}

/**
 * The fixed width of column keeps headings and ticks in line, while event takes the rest of the
 * row. In the heading row head comes last in the style list, so its font and colour win over those
 * of event.
 */
const styles = createStyles({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: Space.xs,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  event: {...Type.body, flex: 1, color: Colors.navigationBackground},
  column: {width: 60, alignItems: 'center', textAlign: 'center'},
  head: {...Type.note, fontWeight: '600', color: Colors.mediumGrey},
});
