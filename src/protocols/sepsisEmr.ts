/*
 * Builds the data of a four-step sepsis protocol: signs of SIRS, source of infection, severity,
 * and the treatment bundles. Small builders, most of them made by fixing a type in `question`,
 * turn short argument lists into question objects, and `optionsOf` does the same for lists of
 * choices. The whole object is put together once, when the module loads, and passes through
 * `freeze`. Nothing here evaluates an answer: ranges and record kinds are plain data for whoever
 * reads the protocol. The lists in `custom` that count or describe steps have four entries,
 * matching the four steps.
 */
import type {ProtocolDefinition, QuestionDefinition, QuestionOption} from '@/scenariomodel/types';

import {freeze} from './freeze';

/**
 * The fields that `question` takes as arguments of their own are left out, except `pageIndex`.
 * Options are typed anew because two shapes occur: records with an id and a name, as `optionsOf`
 * makes them, and bare strings, as in the severity questions 3104 and 3105.
 */
type More = Partial<Omit<QuestionDefinition, 'id' | 'name' | 'type' | 'text' | 'options'>> & {
  options?: readonly QuestionOption[] | readonly string[];
};

/**
 * The first call fixes the type and the second fills in one question. `order(1107, 'CoagsLab',
 * 'Coags', 1, {order: [4, 19]})` gives type "emrLab", page 1 and two record kinds. `more` is
 * spread last, so a `pageIndex` in it would win over the argument. A list of pages, such as [0, 1]
 * for the patient's weight, puts one question on several pages. The cast means the compiler
 * doesn't fully check the result against `QuestionDefinition`.
 */
const question =
  (type: string) =>
  (id: number, name: string, text: string, pageIndex: number | number[], more: More = {}) =>
    ({id, name, type, text, pageIndex, ...more}) as QuestionDefinition;

const yesNo = question('boolean');
/**
 * None of the questions built with this names a kind of record, so they depend on someone ticking
 * them.
 */
const check = question('checkBox');
/**
 * Being inside the range doesn't mean the same for each of these. For temperature, 96.7 to 101
 * encloses the ordinary readings, while for heart rate 90 to `ANY` encloses the raised ones, and
 * exactly 90 stays outside. Respiration has a second source with limits of its own, the lab "CO2"
 * from 0 to 32.
 */
const reading = question('booleanEMR');
/**
 * Matches by `order` for labs and cultures and by `med` for drugs and fluids, and one question may
 * list several kinds. Blood cultures (order 7) and antibiotics (med 9) are each asked for in both
 * the severity and the treatment step, so a change of kind belongs in both places.
 */
const order = question('emrLab');
/**
 * Here the range encloses the abnormal values: a creatinine of 2.1 lies between 2 and `ANY`, while
 * 2.0 doesn't, and a platelet count of 99 counts while 100 doesn't. With an empty `lab` list no
 * lab result answers the question.
 */
const sign = question('emrLabResult');
/**
 * The range encloses the low results. In the severity question it ends at 1.99999999, so a level
 * of exactly 2 falls outside, in line with the text "Lactate level >= 2". Each use sets its own
 * upper limit.
 */
const lactate = question('triQuestionLac');
/**
 * Four of these share the text "Provider Notified" and are told apart by id and name; `firstOne`
 * is true for the first of them alone.
 */
const provider = question('freeTextString');
/**
 * Made without `question` because a note has no text, and has a page only when one is passed. The
 * notes of the first three steps have none; in the last step each bundle has its own note, on page
 * 0 and page 1.
 */
const note = (id: number, name: string, more: Partial<QuestionDefinition> = {}) => ({
  id,
  name,
  type: 'FreeText',
  ...more,
});

/** Option names end in a word; the last option of each list is "Other", under the same id in all of them. */
const NUMBERS = ['One', 'Two', 'Three', 'Four', 'Five', 'Six', 'Seven', 'Eight', 'Nine'];
/**
 * `as const` keeps this a pair of number and text, the shape of the other choices; as an ordinary
 * array its items would each be typed as either. Since the id is shared, only the option's name
 * tells which list an "Other" belongs to. The neurologic list also uses the id to find this option
 * and rename it.
 */
const OTHER = [63, 'Other'] as const;

/**
 * Names follow the position: three choices for "SkinSymptom" give the endings One to Three, and
 * "Other" becomes "SkinSymptomFour". Inserting a choice therefore renames every option after it,
 * "Other" included. There are nine words, so eight choices are the limit, which the
 * gastrointestinal list reaches; one more would give "Other" a name ending in "undefined". `more`
 * is copied into every option.
 */
const optionsOf = (
  name: string,
  choices: readonly (readonly [id: number, text: string])[],
  more: QuestionOption = {},
) =>
  [...choices, OTHER].map(([id, text], place) => ({
    id,
    name: name + NUMBERS[place],
    type: 'checkBox',
    text,
    ...more,
  }));

/** The signs of infection of one part of the body. */
const signsOf = (
  id: number,
  part: string,
  text: string,
  choices: readonly (readonly [id: number, text: string])[],
) =>
  question('modalCheckBoxList')(id, `${part}InfectionPresent`, text, 0, {
    options: optionsOf(`${part}Symptom`, choices),
  });

/** No limit on that side. */
const ANY = 100000;
/**
 * Both bundles stand in the one list of the last step, and this field tells their questions apart.
 * The page can't do so: weight and fluid volume belong to the first bundle yet appear on pages 0
 * and 1.
 */
const threeHours = {bundle: '3 Hour Treatment Bundle'};
/**
 * Also handed to `optionsOf` for the reasons why fluids were not completed, because the `map` over
 * the questions adds the bundle to the questions themselves and not to the options inside them.
 */
const sixHours = {bundle: '6 Hour Treatment Bundle'};
/**
 * These are labels alone. The limits are in `lowRange` and `highRange` of each question, so
 * changing a text here moves no limit, and a changed limit needs its text checked.
 */
const lactateBands = {yesText: '< 2', pendingText: '2-3.9', noText: '>= 4'};

/**
 * The sepsis pathway that is fed from the medical record. `vital`, `lab`, `order` and `med` name the kinds of records
 * that answer a question. Ranges are open: they leave out their limits.
 */
export const SepsisEmrProtocol: ProtocolDefinition = freeze({
  custom: {
    completionCounts: [0, 0, 0, 0],
    maxCompletionCounts: [4, 1, 2, 10],
    buttonStates: [1, 1, 1, 0],
    wbcResultsPending: true,
    labsUnavailable: false,
    lacLevelUnavailable: false,
    lactateOrdered: false,
    hypotension: false,
    veryHighLactate: false,
    highLactate: false,
    nonSevereSepsisCompleted: false,
    patientWeight: '',
    persistentHypotension: false,
    bloodCulturesObtained: false,
    remeasureLactate: -1,
    stepMessages: ['', '', '', ''],
    noteOne: '',
    noteTwo: '',
    noteThree: '',
    noteFour: '',
    noteFive: '',
    vitals: {},
    VITAL_SET_TIME: null,
    VITAL_WARNING_MESSAGE: '',
  },
  steps: [
    {
      text: 'Does The Patient Have SIRS?',
      maxCompletionCount: 6,
      questions: [
        yesNo(1113, 'LarkspurInitialSepsisId', 'Sepsis initially identified by transferring facility?', 0),
        reading(1101, 'Temperature', 'Temperature', 0, {
          vital: [1],
          lowRange: 96.7,
          highRange: 101,
          units: 'F',
          description: '36C/96.8F < T > 38.3C/ 100.9 F',
          placeholder: 'Temp',
        }),
        reading(1102, 'HeartRate', 'Heart Rate', 0, {
          vital: [2],
          lowRange: 90,
          highRange: ANY,
          units: 'BPM',
          description: 'HR > 90 BPM',
          placeholder: 'HR',
        }),
        reading(1103, 'RespirationRate', 'Respiration Rate', 0, {
          vital: [4],
          lowRange: 20,
          highRange: ANY,
          units: 'BPM',
          description: 'RR > 20 OR is PaCO2 < 32',
          placeholder: 'RR',
          labName: 'CO2',
          labLowRange: 0,
          labHighRange: 32,
          labUnits: 'mm Hg',
        }),
        question('triQuestionPending')(1104, 'WBCcount', 'WBC', 0, {
          lab: [9],
          lowRange: 4,
          highRange: 12,
          units: 'Count',
          description: '4000 < WBC > 12000',
        }),
        order(1105, 'CBCLab', 'CBC', 1, {order: [2]}),
        order(1106, 'CMPLab', 'CMP', 1, {order: [3]}),
        order(1107, 'CoagsLab', 'Coags', 1, {order: [4, 19]}),
        order(1109, 'UALab', 'UA', 1, {order: [5]}),
        order(1110, 'LactateLab', 'Lactate', 1, {order: [6]}),
        check(1108, 'XRayLab', 'Chest X-Ray', 1),
        check(1111, 'NoneLab', 'Labs Unavailable', 1),
        note(1114, 'FreeTextNoteOne'),
      ],
    },
    {
      text: 'Is There An Infection?',
      maxCompletionCount: 1,
      questions: [
        signsOf(2101, 'Skin', 'SKIN / MUSCULOSKELETAL', [
          [1001, 'Wounds'],
          [1002, 'Cellulitis'],
          [1003, 'Osteomyelitis'],
        ]),
        signsOf(2102, 'Respiratory', 'RESPIRATORY / CV', [
          [1004, 'Productive Cough'],
          [1005, 'Pneumonia'],
          [1006, 'Empyema'],
          [1007, 'Abscess'],
          [1008, 'Endocarditis'],
        ]),
        signsOf(2103, 'GI', 'GASTROINTESTINAL', [
          [1009, 'Abdominal Pain'],
          [1010, 'Diarrhea'],
          [1011, 'Abscess'],
          [1012, 'Appendicitis'],
          [1013, 'Bowel Rupture'],
          [1014, 'Cholecystitis'],
          [1015, 'C-Diff'],
          [1016, 'Diverticulitis'],
        ]),
        signsOf(2104, 'GU', 'GENITOURINARY', [
          [1017, 'Painful Urination / UTI'],
          [1018, 'Flank Pain'],
          [1019, 'Pyelonephritis'],
          [1020, 'Prostatitis'],
        ]),
        signsOf(2105, 'Gyn', 'GYNECOLOGIC', [
          [1021, 'PID'],
          [1022, 'Toxic Shock'],
          [1023, 'Cyst Rupture'],
          [1024, 'Endometriosis'],
          [1025, 'Postpartum'],
        ]),
        {
          ...signsOf(2106, 'CNS', 'CNS (NEUROLOGIC)', []),
          options: optionsOf('CNSymptom', [
            [2014, 'Confusion'],
            [1026, 'Neck Pain'],
            [1027, 'Meningitis'],
            [1028, 'Encephalitis'],
          ]).map((option) => (option.id === OTHER[0] ? {...option, name: 'CNSSymptomFive'} : option)),
        },
        signsOf(2107, 'IMD', 'INDWELLING MEDICAL DEVICE', [
          [1029, 'Foley'],
          [1030, 'Central Line / Port'],
          [1031, 'Dialysis Cath'],
          [1032, 'Drain'],
        ]),
        signsOf(2108, 'Recent', 'RECENT PROCEDURE', [
          [1033, 'Surgery'],
          [1034, 'Thoracentesis'],
          [1035, 'Paracentesis'],
          [1036, 'Scope'],
        ]),
        check(2162, 'NoneOfThesePresent', 'None of these are present', 0),
        check(2163, 'DrawSTATLactate', 'Draw a STAT Lactate', 1),
        question('boolTimer')(2164, 'TimeZeroTimer', 'Time Zero', 1),
        note(2165, 'FreeTextNoteTwo'),
        provider(2167, 'ProviderNotified', 'Provider Notified', 1, {firstOne: true}),
        provider(2168, 'ProviderNotified2', 'Provider Notified', 1, {firstOne: false}),
        provider(2169, 'ProviderNotified3', 'Provider Notified', 1, {firstOne: false}),
        provider(2170, 'ProviderNotified4', 'Provider Notified', 1, {firstOne: false}),
      ],
    },
    {
      text: 'Evaluate Sepsis Severity',
      maxCompletionCount: 3,
      questions: [
        sign(3106, 'CreatinineSevere', 'Creatinine > 2.0mg/dl', 0, {lab: [4], lowRange: 2, highRange: ANY}),
        sign(3107, 'BilirubinSevere', 'Bilirubin > 2.0mg/dl', 0, {lab: [1], lowRange: 2, highRange: ANY}),
        sign(3108, 'PlateletSevere', 'Platelet Count < 100', 0, {lab: [7], lowRange: 0, highRange: 100}),
        sign(3109, 'INRSevere', 'INR > 1.5 not on anticoagulation', 0, {
          lab: [5],
          lowRange: 1.5,
          highRange: ANY,
        }),
        sign(3104, 'UrineSevere', 'Urine Output <0.5/kg/h for >2h despite fluid', 0, {
          lab: [],
          options: ['Chronic condition', 'Other'],
        }),
        sign(3101, 'MentalSevere', 'Acute Altered Mental Status', 0, {lab: [], options: []}),
        sign(3105, 'HypoxemiaSevere', 'Hypoxia', 0, {
          lab: [],
          options: ['Respiratory failure from lung infection', 'Hypoxia not from lung infection'],
        }),
        // 90 systolic and a mean pressure of 65 count
        question('booleanEMRCalc')(3102, 'HypotensionSevere', 'SBP <= 90', 0, {
          vital: [5],
          description: 'or MAP <= 65',
          lowRange: 0,
          highRange: 90.0000000001,
          calcLow: 0,
          calcHigh: 65.0000000001,
        }),
        lactate(3103, 'LactateSevere', 'Lactate level >= 2', 0, {
          lab: [6],
          lowRange: 0,
          highRange: 1.99999999,
          ...lactateBands,
        }),
        order(3115, 'ObtainCultures', 'Obtain blood cultures', 1, {order: [7]}),
        order(3116, 'AntobioticTherapy', 'Start appropriate antibiotic therapy within one hour', 1, {
          med: [9],
        }),
        note(3217, 'FreeTextNoteThree'),
      ],
    },
    {
      text: 'Treatment Bundle Compliance',
      maxCompletionCount: 10,
      questions: [
        ...[
          order(4103, 'BloodCulturesTreatment', 'Obtain blood cultures', 0, {order: [7]}),
          order(4104, 'AdministerAntibioticsTreatment', 'Administer broad spectrum antibiotics', 0, {
            med: [9],
          }),
          order(4101, 'IVFluidsInitiated', 'IV Fluids Initiated', 0, {med: [10]}),
          question('freeTextNumber')(4121, 'PatientWeight', 'Patient Weight in Kg', [0, 1], {vital: [13]}),
          question('calculatedNumber')(4122, 'FluidCalculation', 'IV Fluid', [0, 1]),
          check(4102, 'FluidInitiated', 'Fluid resuscitation 30 ml/kg NS or LR bolus initiated', [0, 1]),
          note(4127, 'FreeTextNoteFour', {pageIndex: 0}),
        ].map((asked) => ({...asked, ...threeHours})),
        ...[
          question('booleanWithModal')(4115, 'IVFluidsCompleted', 'IV Fluids Completed', 1, {
            options: optionsOf(
              'FluidIncompleteReason',
              [
                [1037, 'Acute CHF'],
                [1038, 'Liver Failure'],
                [1039, 'Renal Failure'],
                [1040, 'Shortness of breath'],
              ],
              sixHours,
            ),
          }),
          yesNo(
            4105,
            'HypotensionDespiteTreatment',
            'Does patient have persistent hypotension after initial fluid resuscitation (MAP<65)?',
            1,
          ),
          order(4106, 'FirstLineTreatment', 'Norepinephrine is first line', 1, {med: [11]}),
          order(4107, 'SecondLineTreatment', 'Epinephrine/Vasopressin/Phenylephrine are second line', 1, {
            med: [12, 13, 14],
          }),
          order(4108, 'ThirdLineTreatment', 'Dopamine is third line', 1, {med: [15]}),
          lactate(4114, 'RemeasureLactateShockTreatment', 'Remeasure lactate if initial was elevated', 1, {
            lab: [6],
            lowRange: 0,
            highRange: 2.0000000001,
            ...lactateBands,
          }),
          check(
            4109,
            'RepeatExamTreatment',
            'Repeat focused exam (after initial fluid resuscitation) by licensed independent practitioner including vital signs, cardiopulmonary, capillary refill, pulse, and skin findings',
            2,
            {part: 1},
          ),
          check(4110, 'MeasureCVPTreatment', 'Measure CVP', 2, {part: 2}),
          check(4111, 'MeasureSCVTreatment', 'Measure Scv02', 2, {part: 2}),
          check(4112, 'UltraSoundTreatment', 'Bedside Cardiovascular Ultrasound', 2, {part: 2}),
          check(
            4113,
            'FluidResponsivenessTreatment',
            'Dynamic assessment of fluid responsiveness with passive leg raise or fluid challenge',
            2,
            {part: 2},
          ),
          note(4128, 'FreeTextNoteFive', {pageIndex: 1, part: 1}),
        ].map((asked) => ({...asked, ...sixHours})),
      ],
    },
  ],
});
