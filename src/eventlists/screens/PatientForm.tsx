/*
 * Lets the owner of an event fill in or correct the patient's details and, for a child in a code,
 * the weight. What is being typed is kept apart from what the event has: the hooks lay the typed
 * values over the stored ones, and the form shows the result. Which fields appear and what they
 * may hold is decided by fieldsFor and checkedForm from the facts gathered in useAsked. Saving
 * goes through the checks, then stores the weight, then hands over to finish.
 */
import {useRef, useState} from 'react';
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {AppConfig} from '@/core/config';
import {askAboutEvent} from '@/core/eventQuestion';
import {ownsEvent} from '@/core/owner';
import {operations} from '@/core/runtime';
import {EventIdLabel} from '@/frame/EventIdLabel';
import {showDialog} from '@/platform/dialogs';
import {useKeyboardCrowdsFooter} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';
import {isPALSCB, weightFault} from '@/protocols';
import {weightThatCounts} from '@/scenariomodel/code/weight';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import {Button} from '@/ui/Button';
import {Labelled} from '@/ui/Labelled';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useLowWindow, useSideways} from '@/ui/useLowWindow';
import {useSelector} from '@/ui/useSelector';

import {
  changedWeight,
  checkedForm,
  facilitiesNamed,
  fieldsFor,
  shownValue,
  type Asked,
  type Facility,
  type Field,
  type FieldName,
  type Patient,
} from '../patients/form';
import {finish, resetIdentity} from '../patients/identify';
import {typedPatient, typedWeight, typePatient, typeWeight} from '../patients/typed';
import {dateError, maskedDate} from '../patients/typedDate';
import {ChildWeight} from './ChildWeight';
import type {ViewProps} from './PatientInfo';

/** The patient as the event has it, or as somebody is typing it. */
function usePatient() {
  const typed = useSelector(typedPatient);
  const stored = useSelector((state) => state.scenario.patient);
  // What is typed replaces the stored patient as a whole and is not merged with it here.
  const patient: Patient = typed ?? stored ?? {};
  // The first change copies the stored patient into the typed one, and later changes build on that
  // copy. Two calls within one render would both start from the same patient, and the second would
  // lose what the first changed; several fields therefore belong in one change.
  const edit = (change: Patient) => typePatient({...patient, ...change});
  return {patient, isEdited: typed !== null, edit};
}

/**
 * Collects what fieldsFor and checkedForm go by. A patient counts as coming from the record only
 * with both a connection and an emr_patient_id, read from the typed copy if there is one.
 */
function useAsked(patient: Patient): Asked {
  const isOwner = useSelector(ownsEvent);
  const isCode = useSelector((state) => state.scenario.typeId === CareScenarioIds.CODEBLUEID);
  // The answers are asked in any type of event, but the result is passed on only for a code.
  // Elsewhere useWeight therefore yields neither a new weight nor a fault.
  const isChild = useSelector((state) => isPALSCB(state.scenario.answers));
  const user = useSelector((state) => state.user);
  return {
    isOwner,
    isCode,
    isChild: isCode && isChild,
    byPlace: Boolean(user.FeatureAccess?.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER)),
    isLarkspur: AppConfig.larkspurUser,
    isFromRecord: user.EmrConnection && Boolean(patient.emr_patient_id),
    facilities: user.EntityFacilities as Facility[],
    transFacilities: user.EntityTransFacilities as Facility[],
  };
}

/** A child's weight as the code has it, or as somebody is typing it. */
function useWeight(isChild: boolean) {
  // Compared field by field, so an object with the same contents does not draw the form again.
  const stored = useSelector((state) => weightThatCounts(state.scenario.answers), shallowEqual);
  const entered = useSelector(typedWeight);
  // Only a missing text falls through to the stored weight. An emptied field is the empty string
  // and stays empty, or the old number would spring back while somebody deletes it.
  const weight: string = entered?.text ?? stored?.answer ?? '';
  // Estimated unless an explicit false says otherwise: with nothing entered and nothing stored
  // this is true.
  const isEstimated = entered?.isEstimated ?? stored?.estimatedWeight !== false;
  // what is left of another patient's weight becomes this one's only by being entered, also where it is the same
  const isOfAnother = entered && stored?.fromRecord && stored.estimatedWeight;
  // Null means there is nothing to store. For a weight left from another patient the comparison is
  // made against undefined, so entering the very same number still counts as a change.
  const newWeight = isChild
    ? changedWeight(weight, isEstimated, isOfAnother ? undefined : (stored ?? undefined))
    : null;
  // Does nothing without a new weight, so the ways of saving can call it unasked.
  const storeWeight = () => {
    if (newWeight) operations().enterWeight(newWeight);
  };
  // Judged only once somebody has entered something; a stored weight raises no complaint by
  // itself.
  const fault = isChild && entered ? weightFault(weight) : '';
  return {weight, typed: entered?.text, isEstimated, fault, isNewWeight: newWeight !== null, storeWeight};
}

const WHAT_GOES =
  'All readings from the medical record will go, with the answers, time zero and severity that rest on them. What was entered by hand stays.';

/** The patient's details to fill in. The record system says who its patients are: only their place and weight change. */
export function PatientForm({visit, header, strip, onReset}: ViewProps & {onReset: () => void}) {
  const {patient, isEdited, edit} = usePatient();
  const asked = useAsked(patient);
  const {isOwner, isFromRecord, isChild} = asked;
  // Decides whether Reset Patient asks first. In this type of event readings from the record go
  // with the patient; in the others the button resets at once.
  const isFed = useSelector(({scenario}) => scenario.typeId === CareScenarioIds.SEPSISEMRID);
  const {weight, typed, isEstimated, fault, isNewWeight, storeWeight} = useWeight(isChild);
  const [wrongDate, setWrongDate] = useState('');
  const [focused, setFocused] = useState<FieldName>();
  // The inputs by the name of their field, so that the return key can pass the focus on.
  const inputs = useRef<{[Name in FieldName]?: TextInputHandle | null}>({});
  const isCrowded = useKeyboardCrowdsFooter();
  const isLow = useLowWindow();
  const hasTwoColumns = useSideways() && !isLow; // on a tablet

  const save = () => {
    // A faulty weight stops everything. An emptied one stops the save only if no patient details
    // were changed, so that it does not hold those back.
    if (fault && (weight || !isEdited)) return showDialog('', fault);
    // The keys of the result tell how the check went: missing carries a message, wrongDate the
    // text for under the date, patient the details ready to be stored.
    const checked = checkedForm(patient, asked, new Date());
    // nobody has to name a child before a wrong weight, and with it each dose, is put right
    if ('missing' in checked && isNewWeight && !isEdited && !visit.patientInfoRequired) return saveWeight();
    // Comes before the question of missing details on purpose of order: a new weight is kept even
    // when the next line ends the save with a message.
    storeWeight();
    if ('missing' in checked) return showDialog('', checked.missing);
    // An empty text takes away the complaint of an earlier attempt.
    setWrongDate('wrongDate' in checked ? checked.wrongDate : '');
    // Without edits finish gets no patient, only the visit, in which the details are no longer
    // required.
    if ('patient' in checked)
      finish({...visit, patientInfoRequired: false}, isEdited ? checked.patient : undefined);
  };
  // Reached from save, and straight from the button when a patient from the record is unchanged.
  // That second way skips the checks in save, so the fault is looked at here again.
  const saveWeight = () => {
    if (fault) return showDialog('', fault);
    storeWeight();
    finish({...visit, patientInfoRequired: false});
  };

  const reset = () => {
    resetIdentity();
    onReset();
  };
  const askToReset = () =>
    askAboutEvent('Reset Patient?', WHAT_GOES, [
      {text: 'Reset', onPress: reset},
      {text: 'Cancel', style: 'cancel'},
    ]);

  // Selects the handler of the save button and, for a child, its text. With a patient from the
  // record and nothing typed the button is disabled; a new weight enables it, and so does a faulty
  // one, because pressing it is what brings up the message.
  const isUnchanged = isFromRecord && !isEdited;
  const fields = fieldsFor(asked);
  /** What is said of a key that was refused stays until the date is whole: those after it may be read otherwise. */
  const changeDate = (typed: string) => {
    const before = shownValue(patient, 'dob');
    const dob = maskedDate(typed, before);
    // The mask gave back what was there before, so the key was refused. A separator at the end is
    // exempt: swallowing it is no refusal.
    const isRefused = dob === before && !/[/.-]$/.test(typed);
    // After a refusal the raw text is judged, because the date left in the field no longer
    // contains the key that was wrong.
    const fault = dateError(isRefused ? typed : dob, new Date());
    // A fault in text that was accepted is not shown while typing; it waits for the save. A date
    // without fault clears the message.
    if (isRefused || !fault) setWrongDate(fault);
    edit({dob});
  };
  const change = (name: Exclude<FieldName, 'weight' | 'mrn'>, text: string) => {
    if (name === 'dob') changeDate(text.trim());
    else edit({[name]: text});
    setFocused(name); // after a facility was chosen, others are offered again
  };

  const fieldProps = ({name, label, testID, placeholder, maxLength, isFixed}: Field, place: number) => {
    // Fixed fields are passed over: with a fixed one between two others, the return key goes from
    // the first to the third.
    const next = fields.slice(place + 1).find((field) => !field.isFixed);
    return {
      ...{testID, label, maxLength},
      // React calls this with null when the input goes, hence the optional call where the focus is
      // passed on.
      ref: (input: TextInputHandle | null) => void (inputs.current[name] = input),
      placeholder: isFixed ? undefined : placeholder,
      editable: !isFixed,
      autoCorrect: false,
      autoComplete: 'off' as const,
      returnKeyType: next ? ('next' as const) : ('done' as const),
      submitBehavior: next ? ('submit' as const) : ('blurAndSubmit' as const),
      // On the last field that can be edited the key closes the keyboard, and it saves only if
      // that field is trans_facility_name.
      onSubmitEditing: () =>
        next ? inputs.current[next.name]?.focus() : name === 'trans_facility_name' && save(),
      onFocus: () => setFocused(name),
    };
  };

  return (
    <Page
      plain
      isWide
      style={styles.page}
      header={header}
      strip={strip}
      pad={
        isOwner &&
        !isCrowded && (
          <View style={[ScreenStyles.footer, styles.buttons]}>
            <Button
              text={isUnchanged && isChild ? 'Save Weight' : 'Save'}
              disabled={isUnchanged && !isNewWeight && !fault}
              onPress={isUnchanged ? saveWeight : save}
              style={styles.button}
            />
            {isFromRecord && (
              <Button
                text="Reset Patient"
                kind="quiet"
                onPress={isFed ? askToReset : reset}
                style={styles.button}
              />
            )}
          </View>
        )
      }
    >
      <View style={[styles.fields, hasTwoColumns && styles.columns]}>
        {fields.map((field, place) => {
          const {name, label, facilities, isFixed} = field;
          const props = fieldProps(field, place);
          // The weight is not part of the patient, so it takes its value from useWeight. Text and
          // kind are stored together, and a change of one has to pass the other along. Without
          // onKind, for a patient from the record or a fixed field, the kind cannot be changed
          // from here.
          if (name === 'weight')
            return (
              <Labelled key={name} label={label} style={styles.weight}>
                <ChildWeight
                  {...props}
                  value={weight}
                  typed={typed}
                  onChangeText={(text) => typeWeight(text, isEstimated)}
                  isEstimated={isEstimated}
                  onKind={isFromRecord || isFixed ? undefined : (kind) => typeWeight(weight, kind)}
                />
              </Labelled>
            );
          const value = shownValue(patient, name);
          return (
            <Labelled key={name} label={label} style={hasTwoColumns && styles.half}>
              <TextField
                {...props}
                inputMode={name === 'dob' ? 'numeric' : undefined}
                value={value}
                onChangeText={(text) => name !== 'mrn' && change(name, text)}
              />
              {name === 'dob' && !isFixed && <Text style={styles.error}>{wrongDate}</Text>}
              {facilities && focused === name && !isFixed && (
                <Facilities
                  facilities={facilitiesNamed(facilities, value)}
                  onChoose={(facility) => {
                    // Goes past change, which would mark the field as focused again and keep the
                    // choices open; the next line closes them.
                    edit({[name]: facility});
                    setFocused(undefined);
                  }}
                />
              )}
            </Labelled>
          );
        })}
      </View>
      <EventIdLabel />
    </Page>
  );
}

interface FacilitiesProps {
  facilities: readonly Facility[];
  onChoose: (name: string) => void;
}

/**
 * Keyed by entity_id, so two places with the same name still get a row each.
 */
const Facilities = ({facilities, onChoose}: FacilitiesProps) => (
  <View>
    {facilities.map(({name, entity_id}) => (
      <Touchable
        key={entity_id}
        aria-label={name}
        keepsFocus
        reach="none"
        onPress={() => onChoose(name)}
        style={styles.facility}
      >
        <Text style={styles.facilityName}>{name}</Text>
      </Touchable>
    ))}
  </View>
);

/**
 * The line for a wrong date keeps its height while empty, so the fields below stay put when a
 * message appears. In two columns the weight still takes a full row.
 */
const styles = createStyles({
  page: {maxWidth: Metrics.columnWidth, paddingBottom: Space.s},
  fields: {gap: Space.m},
  columns: {flexDirection: 'row', flexWrap: 'wrap'},
  half: {flexGrow: 1, flexBasis: '45%'},
  weight: {width: '100%'},
  buttons: {flexDirection: 'row'},
  button: {flex: 1, paddingHorizontal: Space.s},
  error: {...Type.note, minHeight: Type.note.lineHeight, color: Colors.redBackground},
  facility: {
    minHeight: Metrics.touchTarget,
    justifyContent: 'center',
    paddingHorizontal: Space.m,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  facilityName: {...Type.body, color: Colors.navigationBackground},
});
