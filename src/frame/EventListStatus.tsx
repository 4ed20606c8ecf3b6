/*
 * Turns the count and the load status of a list into one message for an empty list: a spinner, a
 * hint at the next step, or an error. The count is checked first, so a list with entries shows
 * nothing here even while it reloads or after a failed load. The finished states share the layout
 * of Message; the loading state has its own, with a timer that adds a line when the wait gets
 * long.
 */
import {useEffect, useState} from 'react';
import {View} from 'react-native';

import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {EventViews, ListStatus} from '@/scenariomodel/constants';
import {Button} from '@/ui/Button';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

const {STATUS_LOADING, STATUS_NORECORDS, STATUS_FAILED, STATUS_OFFLINE} = ListStatus;

interface EventListStatusProps {
  /** Of the entries in the list: with any there is nothing to explain. */
  count: number;
  status: number;
  isArchive?: boolean;
  /** Loads the list again. */
  onRetry?: () => unknown;
}

/** Why a list of events is empty, and what to do about it. */
export function EventListStatus({count, status, isArchive = false, onRetry}: EventListStatusProps) {
  if (count > 0) return null;
  switch (status) {
    case STATUS_LOADING:
      return <Loading />;
    case STATUS_NORECORDS:
      return isArchive ? <NoneArchived /> : <NoneActive />;
    case STATUS_FAILED:
      // Without onRetry the title stands alone, as a button would have nothing to call.
      return (
        <Message title="Error loading events" isProblem>
          {onRetry && <Button text="Try Again" kind="quiet" onPress={onRetry} />}
        </Message>
      );
    case STATUS_OFFLINE:
      return (
        <Message
          title="Could Not Load Events While Offline"
          text="They load by themselves once the phone is connected. A new event can be started all the same."
          isProblem
        />
      );
    // A status outside these four draws nothing.
    default:
      return null;
  }
}

const SLOW_AFTER_MS = 5000;

/**
 * This mounts anew whenever the status returns to loading, so the five seconds are counted from
 * the start of each wait.
 */
function Loading() {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER_MS);
    // Leaving before the time is up clears the timer, so it can't fire for a component that is
    // gone.
    return () => clearTimeout(timer);
  }, []);
  // Until then a single blank holds the place of the line.
  return (
    <View style={styles.column}>
      <LoadingIndicator />
      <Text role="status" style={styles.text}>
        {isSlow ? 'The connection is slow. Still trying.' : ' '}
      </Text>
    </View>
  );
}

const NoneActive = () => (
  <Message title="No Active Events">
    <Button text="Start an Event" onPress={() => navigate('PathwayEntry')} />
  </Message>
);

function NoneArchived() {
  // With all archived events in view there is no longer time to choose, so the hint is dropped.
  const isAll = useSelector(({events}) => events.archivedView === EventViews.ARCHIVEDALLVIEW);
  return (
    <Message title="No Archived Events" text={isAll ? undefined : 'Choose a longer time to see more.'} />
  );
}

interface MessageProps {
  title: string;
  text?: string;
  isProblem?: boolean;
  children?: React.ReactNode;
}

const Message = ({title, text, isProblem, children}: MessageProps) => (
  <View role="status" style={styles.column}>
    <Text style={[styles.title, isProblem && styles.problem]}>{title}</Text>
    {text && <Text style={styles.text}>{text}</Text>}
    {children}
  </View>
);

const styles = createStyles({
  column: {gap: Space.m, paddingVertical: Space.xl, alignSelf: 'stretch', alignItems: 'center'},
  title: {...Type.title, fontWeight: '300', textAlign: 'center', color: Colors.lightBlueBackground},
  problem: {color: Colors.redBackground},
  text: {...Type.body, textAlign: 'center', color: Colors.navigationBackground},
});
