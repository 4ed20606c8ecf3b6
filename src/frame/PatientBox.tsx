/*
 * Shows the patient in a box of two lines that leads to the details or opens the weight page.
 * Patient, weight and access come from the store; the parent says whether it is a child and
 * whether the box can be pressed. The second line is the weight for a child and part of the name
 * for an adult, and a place can stand in for the name. Only whether the weight page is open is
 * kept here.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {leadsCode} from '@/core/codeHere';
import {createStyles} from '@/platform/sizes';
import {getPALSWeightOrNull, hasStandardDoses} from '@/protocols';
import {FeatureNames} from '@/scenariomodel/constants';
import {EditButtonIcon, PALSIcon, PALSWhiteIcon, ProfileIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {editPatient} from './editPatient';
import {nameLines, placeText, shortName} from './patientTexts';
import {WeightPage} from './WeightEntry';

interface PatientBoxProps {
  isChild: boolean;
  disabled: boolean;
}

/** Who the patient is, or where. A press leads to the details and back to the screen that it was made on. */
export function PatientBox({isChild, disabled}: PatientBoxProps) {
  const patient = useSelector((state) => state.scenario.patient);
  const weight = useSelector((state) => getPALSWeightOrNull(state.scenario.answers));
  const byPlace = useSelector((state) =>
    state.user.FeatureAccess.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER),
  );
  const isStandard = useSelector(({user}) => hasStandardDoses(user.PALSMetadata));
  // The leader of a child's code who isn't logged in gets the weight page on a press; in each
  // other case the press goes to editPatient.
  const correctsWeight = useSelector((state) => isChild && !state.user.UserLoggedIn && leadsCode(state));
  const [isWeightOpen, openWeight] = useState(false);
  // A child whose weight isn't known yet gets no note.
  const note = isChild && weight && isStandard ? 'Standard doses' : '';
  // Left undefined where no place is wanted, because ?? below falls back to the short name only on
  // null or undefined.
  const place = byPlace ? placeText(patient) : undefined;
  // A child of 12 kg gets "12 KG" as the second line, one without a weight "___ kg". An adult
  // shown by place gets an empty second line, which lets the first one run over two.
  const [first, second] = isChild
    ? [place ?? shortName(patient), weight ? `${weight} KG` : '___ kg']
    : place
      ? [place, '']
      : nameLines(patient);
  const box = (
    <Touchable
      aria-label={`Patient: ${[first + second, note].filter(Boolean).join(', ')}`}
      testID="PatientBox"
      disabled={disabled}
      onPress={() => (correctsWeight ? openWeight(true) : editPatient())}
      style={styles.box}
    >
      <View style={styles.row}>
        {isChild ? <TapeIcon /> : <ProfileIcon />}
        <View style={styles.lines}>
          <Text numberOfLines={second ? 1 : 2} style={styles.first}>
            {first}
          </Text>
          <View style={styles.row}>
            {second !== '' && (
              <Text numberOfLines={1} style={styles.second}>
                {second}
              </Text>
            )}
            <EditButtonIcon />
          </View>
        </View>
      </View>
      {note !== '' && <Text style={styles.note}>{note}</Text>}
    </Touchable>
  );
  return (
    <>
      {box}
      {isWeightOpen && <WeightPage onClose={() => openWeight(false)} />}
    </>
  );
}

/** In the colour of the tape that the child was measured with. */
function TapeIcon() {
  // The tape is read as a pair of colour and name. A value that isn't an array leaves both
  // undefined, and the icon takes its default fill.
  const tape = useSelector((state) => state.scenario.custom.PALS_TAPE_COLOR);
  const [colour, name] = Array.isArray(tape) ? tape : [];
  return name === 'white' ? <PALSWhiteIcon fill={colour} /> : <PALSIcon fill={colour || '#1F4357'} />;
}

/**
 * Worked out once when the module loads, so a window that changes its width later keeps the first
 * result.
 */
const isNarrow = Metrics.windowWidth < 375;

const styles = createStyles({
  box: {
    flex: isNarrow ? 1.3 : 1, // so that a child's weight is never cut
    minHeight: 60,
    justifyContent: 'center',
    paddingLeft: Space.s,
  },
  lines: {flexShrink: 1},
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.xs},
  first: {...Type.note, maxWidth: 90, fontWeight: '700', color: Colors.navigationBackground},
  second: {...Type.note, flexShrink: 1, color: Colors.navigationBackground},
  // below the icon too: it is never cut
  note: {...Type.label, fontWeight: '700', color: Colors.navigationBackground},
});
