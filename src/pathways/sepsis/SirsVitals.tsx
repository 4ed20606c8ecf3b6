/*
 * Shows which charted vitals answer the SIRS criteria and lets the user choose another set. The
 * chosen time and the sets come from the store; a tap dispatches chooseVitals, and the new choice
 * returns through the selectors, so only the open or closed list is kept here. A warning that is
 * stored with the event stands above, and it is cleared when the user leaves the SIRS page. The
 * picker appears only for users with a connection to the medical record.
 */
import {useEffect, useState} from 'react';
import {View} from 'react-native';

import {getCurrentScene} from '@/core/navigation';
import {dispatch} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {formatTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import {EMR_TIME} from '@/questiontypes/controls/EarlierReadings';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {reportOf} from '@/questiontypes/operations/emr';
import {EmrPatientSelectors, type VitalSet} from '@/scenariomodel/emr/selectors';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {chooseVitals} from './answering';
import {pageOf, Steps} from './event';
import {RecordColumns} from './RecordColumns';

const {getVitalSets, getVitalTime, getVitalTimes} = EmrPatientSelectors;

/** Which readings of the medical record answer the criteria. */
export function SirsVitals() {
  const isConnected = useSelector(({user}) => Boolean(user.EmrConnection));
  const warning = useSelector(({scenario}) => scenario.custom[ScenarioKeys.VITAL_WARNING_MESSAGE]);
  // Nothing happens on mounting: the effect only hands back forgetWarning, which React calls when
  // the component goes away.
  useEffect(() => forgetWarning, []);
  return (
    <>
      {!!warning && (
        <Text role="alert" style={styles.warning}>
          {warning}
        </Text>
      )}
      {isConnected && <VitalSets />}
      <RecordColumns />
    </>
  );
}

/** Whoever leaves has read it. */
function forgetWarning(): void {
  // The test on the beginning of the name covers SirsTest and SirsTestEMR. If one of them is still
  // the current scene, the user has not left, and the warning stays.
  if (!getCurrentScene().startsWith('SirsTest')) dispatch(clearWarning());
}

const clearWarning = (): Operation => (_, getState) => {
  // Without a warning there is nothing to clear, and leaving the page must not cause an upload.
  if (!getState().scenario.custom[ScenarioKeys.VITAL_WARNING_MESSAGE]) return;
  dispatch(updateCustom(ScenarioKeys.VITAL_WARNING_MESSAGE, ''));
  dispatch(updateServer());
};

/**
 * Matched to the questions by place, so the vital questions of the page must come in this order:
 * temperature, pulse, breaths.
 */
const HEADINGS = ['T', 'HR', 'RR'];

function VitalSets() {
  const [isOpen, setOpen] = useState(false);
  const sets = useSelector(getVitalSets);
  const times = useSelector(getVitalTimes);
  // Until a set has been chosen, the first of the times counts as chosen.
  const chosen = useSelector(getVitalTime) ?? times[0];
  const event = useSelector(({scenario}) => scenario);
  // Stands below all hooks, because React needs the same hooks in the same order at each drawing.
  if (!chosen || !times.length) return null;
  const questions = pageOf(event, Steps.SIRS, 0).filter(({vital}) => vital);
  const shown = formatTime(chosen, EMR_TIME);
  const choose = (time: string) => {
    dispatch(chooseVitals(time));
    setOpen(false);
  };
  return (
    <View style={styles.sets}>
      <Touchable
        aria-label={`Vitals: ${shown}`}
        aria-expanded={isOpen}
        testID="vitalSets"
        onPress={() => setOpen(!isOpen)}
        reach="none"
        style={styles.line}
      >
        <Text style={styles.time}>{shown}</Text>
        <Icon name={isOpen ? 'caret-down' : 'caret-back'} size={16} color={Colors.navigationBackground} />
      </Touchable>
      {isOpen && (
        <View>
          <View style={styles.row}>
            <Text style={[styles.heading, styles.timeColumn]}>Time</Text>
            {HEADINGS.map((heading) => (
              <Text key={heading} style={[styles.heading, styles.column]}>
                {heading}
              </Text>
            ))}
          </View>
          {times.map((time) => (
            <VitalRow
              key={time}
              time={time}
              set={sets.get(time)!}
              questions={questions}
              isChosen={time === chosen}
              onChoose={choose}
            />
          ))}
        </View>
      )}
    </View>
  );
}

interface VitalRowProps {
  time: string;
  set: VitalSet;
  questions: readonly QuestionDefinition[];
  isChosen: boolean;
  onChoose: (time: string) => void;
}

/** Nothing for readings of other kinds alone. */
function VitalRow({time, set, questions, isChosen, onChoose}: VitalRowProps) {
  // One cell for each question, with the first reading of a kind that the question accepts. A set
  // without such a reading leaves the cell empty, and the spoken label says "-" for it.
  const cells = questions.map((question) => ({
    question,
    vital: set.find(({vitals_type_id}) => question.vital?.includes(vitals_type_id)),
  }));
  // A set that holds only a weight gives no row, while one with a pulse alone does.
  if (cells.every(({vital}) => !vital)) return null;
  const shown = formatTime(time, EMR_TIME);
  return (
    <Touchable
      role="radio"
      aria-checked={isChosen}
      aria-label={[
        shown,
        ...cells.map(({vital}, place) => `${HEADINGS[place]} ${vital?.reading ?? '-'}`),
      ].join(', ')}
      onPress={() => onChoose(time)}
      reach="none"
      style={[styles.row, isChosen && styles.chosen]}
    >
      <Text style={[styles.time, styles.timeColumn]}>{shown}</Text>
      {cells.map(({question, vital}) => (
        <Text
          key={question.id}
          style={[
            styles.reading,
            styles.column,
            vital && reportOf(question, vital)?.value === true && styles.met,
          ]}
        >
          {vital?.reading}
        </Text>
      ))}
    </Touchable>
  );
}

/**
 * The time takes 40% and three readings 20% each, which fills the row, so headings and readings
 * stand in line. The transparent border keeps the place of the visible one, and choosing a row
 * moves nothing.
 */
const styles = createStyles({
  warning: {...Type.body, fontWeight: '700', color: Colors.redBackground, marginBottom: Space.s},
  sets: {maxWidth: QUESTION_WIDTH, marginBottom: Space.s},
  line: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.s},
  row: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: Space.s,
    borderWidth: 2,
    borderColor: Colors.transparent,
    borderRadius: 8,
  },
  chosen: {borderColor: Colors.navigationBackground},
  timeColumn: {width: '40%'},
  column: {width: '20%', textAlign: 'right'},
  heading: {...Type.note, color: Colors.mediumGrey},
  time: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.deepGrey},
  reading: {...Type.body, fontVariant: ['tabular-nums'], color: Colors.deepGrey},
  met: {fontWeight: '700', color: Colors.redBackground},
});
