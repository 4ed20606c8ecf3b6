import type {ProtocolDefinition, QuestionDefinition} from '@/scenariomodel/types';

/** A sepsis protocol with every question that the screens rely on. For trying the app, not for care. */

type More = Omit<Partial<QuestionDefinition>, 'id' | 'name' | 'type' | 'text'>;

const question =
  (type: string) =>
  (id: number, name: string, text: string, pageIndex: number | number[] = 0, more: More = {}) => ({
    id,
    name,
    type,
    text,
    pageIndex,
    ...more,
  });

const yesNo = question('boolean');
const check = question('checkBox');
const threeWay = question('triQuestion');
const note = (id: number, name: string) => ({id, name, type: 'FreeText'});

/** The signs of infection of one body system. "Other" has the same id in every list. */
function signs(id: number, name: string, text: string, choices: [id: number, text: string][]) {
  const options = [...choices, [63, 'Other'] as const].map(([optionId, option], index) => ({
    id: optionId,
    name: `${name}${index + 1}`,
    type: 'checkBox',
    text: option,
  }));
  return question('modalCheckBoxList')(id, name, text, 0, {options});
}

const threeHours = {bundle: '3 Hour Treatment Bundle'};
const sixHours = {bundle: '6 Hour Treatment Bundle'};
const lactateBands = {yesText: '< 2', pendingText: '2-3.9', noText: '>= 4'};

export const sepsisProtocol: ProtocolDefinition = {
  custom: {
    completionCounts: [0, 0, 0, 0],
    maxCompletionCounts: [4, 1, 2, 10],
    buttonStates: [1, 1, 1, 0],
    wbcResultsPending: false,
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
  },
  steps: [
    {
      text: 'Does The Patient Have SIRS?',
      maxCompletionCount: 6,
      questions: [
        yesNo(1113, 'LarkspurInitialSepsisId', 'Sepsis initially identified by transferring facility?'),
        question('boolSelectTime')(1112, 'ArrivalTimer', 'Arrival time?', 0, {
          TimerText: 'Arrival Time Not Set',
        }),
        yesNo(1101, 'Temperature', 'Temperature', 0, {description: '36C/96.8F < T > 38.3C/100.9F'}),
        yesNo(1102, 'HeartRate', 'Heart Rate', 0, {description: 'HR > 90 BPM'}),
        yesNo(1103, 'RespirationRate', 'Respiration Rate', 0, {description: 'RR > 20 or PaCO2 < 32'}),
        threeWay(1104, 'WBCcount', 'WBC', 0, {description: '4000 < WBC > 12000'}),
        check(1105, 'CBCLab', 'CBC', 1),
        check(1106, 'CMPLab', 'CMP', 1),
        check(1107, 'CoagsLab', 'Coags', 1),
        check(1109, 'UALab', 'UA', 1),
        check(1110, 'LactateLab', 'Lactate', 1),
        check(1108, 'XRayLab', 'Chest X-Ray', 1),
        check(1111, 'NoneLab', 'Labs Unavailable', 1),
        note(1114, 'FreeTextNoteOne'),
      ],
    },
    {
      text: 'Is There An Infection?',
      maxCompletionCount: 1,
      questions: [
        signs(2101, 'SkinInfectionPresent', 'SKIN / MUSCULOSKELETAL', [
          [1001, 'Wounds'],
          [1002, 'Cellulitis'],
        ]),
        signs(2102, 'RespiratoryInfectionPresent', 'RESPIRATORY / CV', [
          [1004, 'Productive Cough'],
          [1005, 'Pneumonia'],
        ]),
        signs(2103, 'GIInfectionPresent', 'GASTROINTESTINAL', [
          [1009, 'Abdominal Pain'],
          [1010, 'Diarrhea'],
        ]),
        signs(2104, 'GUInfectionPresent', 'GENITOURINARY', [[1017, 'Painful Urination / UTI']]),
        signs(2106, 'CNSInfectionPresent', 'CNS (NEUROLOGIC)', [
          [2014, 'Confusion'],
          [1026, 'Neck Pain'],
        ]),
        check(2162, 'NoneOfThesePresent', 'None of these are present'),
        check(2163, 'DrawSTATLactate', 'Draw a STAT Lactate', 1),
        check(2166, 'LacLevelUnavailable', 'Lactate level unavailable', 1),
        question('boolTimer')(2164, 'TimeZeroTimer', 'Time Zero', 1),
        note(2165, 'FreeTextNoteTwo'),
        question('freeTextString')(2167, 'ProviderNotified', 'Provider Notified', 1, {firstOne: true}),
        question('freeTextString')(2168, 'ProviderNotified2', 'Provider Notified', 1, {firstOne: false}),
      ],
    },
    {
      text: 'Evaluate Sepsis Severity',
      maxCompletionCount: 3,
      questions: [
        check(3106, 'CreatinineSevere', 'Creatinine > 2.0mg/dl'),
        check(3107, 'BilirubinSevere', 'Bilirubin > 2.0mg/dl'),
        check(3108, 'PlateletSevere', 'Platelet Count < 100'),
        check(3101, 'MentalSevere', 'Acute Altered Mental Status'),
        check(3118, 'NonePresentSevere', 'None of these are present'),
        yesNo(3102, 'HypotensionSevere', 'SBP <= 90', 0, {description: 'or MAP <= 65'}),
        threeWay(3103, 'LactateSevere', 'Lactate level >= 2', 0, lactateBands),
        check(3115, 'ObtainCultures', 'Obtain blood cultures', 1),
        check(3116, 'AntobioticTherapy', 'Start appropriate antibiotic therapy within one hour', 1),
        note(3217, 'FreeTextNoteThree'),
      ],
    },
    {
      text: 'Treatment Bundle Compliance',
      maxCompletionCount: 10,
      questions: [
        check(4103, 'BloodCulturesTreatment', 'Obtain blood cultures', 0, threeHours),
        check(4104, 'AdministerAntibioticsTreatment', 'Administer broad spectrum antibiotics', 0, threeHours),
        check(4101, 'IVFluidsInitiated', 'IV Fluids Initiated', 0, threeHours),
        question('freeTextNumber')(4121, 'PatientWeight', 'Patient Weight in Kg', [0, 1], threeHours),
        question('calculatedNumber')(4122, 'FluidCalculation', 'IV Fluid', [0, 1], threeHours),
        check(4102, 'FluidInitiated', 'Fluid resuscitation 30 ml/kg initiated', [0, 1], threeHours),
        {...note(4127, 'FreeTextNoteFour'), pageIndex: 0, ...threeHours},
        question('booleanWithModal')(4115, 'IVFluidsCompleted', 'IV Fluids Completed', 1, {
          ...sixHours,
          options: [
            {id: 1037, name: 'FluidIncompleteReasonOne', type: 'checkBox', text: 'Acute CHF', ...sixHours},
            {
              id: 1039,
              name: 'FluidIncompleteReasonThree',
              type: 'checkBox',
              text: 'Renal Failure',
              ...sixHours,
            },
          ],
        }),
        yesNo(
          4105,
          'HypotensionDespiteTreatment',
          'Persistent hypotension after initial fluids?',
          1,
          sixHours,
        ),
        check(4106, 'FirstLineTreatment', 'Norepinephrine is first line', 1, sixHours),
        check(4107, 'SecondLineTreatment', 'Epinephrine or Vasopressin is second line', 1, sixHours),
        check(4108, 'ThirdLineTreatment', 'Dopamine is third line', 1, sixHours),
        threeWay(4114, 'RemeasureLactateShockTreatment', 'Remeasure lactate if initial was elevated', 1, {
          ...lactateBands,
          ...sixHours,
        }),
        check(4109, 'RepeatExamTreatment', 'Repeat focused exam', 2, {part: 1, ...sixHours}),
        check(4110, 'MeasureCVPTreatment', 'Measure CVP', 2, {part: 2, ...sixHours}),
        check(4111, 'MeasureSCVTreatment', 'Measure Scv02', 2, {part: 2, ...sixHours}),
        check(4112, 'UltraSoundTreatment', 'Bedside Cardiovascular Ultrasound', 2, {part: 2, ...sixHours}),
        check(4113, 'FluidResponsivenessTreatment', 'Passive leg raise or fluid challenge', 2, {
          part: 2,
          ...sixHours,
        }),
        {...note(4128, 'FreeTextNoteFive'), pageIndex: 1, part: 1, ...sixHours},
      ],
    },
  ],
};
