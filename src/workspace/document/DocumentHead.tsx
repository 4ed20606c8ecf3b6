/*
 * Draws the head of the document: the time of the last update, or `NO_TIME` if it can't be
 * written, above the event's id and the title.
 */
import {View} from 'react-native';

import {EventIdLabel} from '@/frame/EventIdLabel';
import {createStyles} from '@/platform/sizes';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {getTimeWithTimeZone, NO_TIME} from '@/scenariomodel/utils';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';

/** Says how fresh the document is, to the second. */
export const DocumentHead = ({lastUpdated}: {lastUpdated: string}) => (
  <View>
    <Text style={styles.note}>
      Last Updated {getTimeWithTimeZone(lastUpdated, CareScenarioIds.CODEBLUEID) || NO_TIME}
    </Text>
    <EventIdLabel />
    <ModalTitle titleText="Documentation of Event" />
  </View>
);

/**
 * Digits of equal width keep the line from shifting when the seconds change.
 */
const styles = createStyles({
  note: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.mediumGrey},
});
