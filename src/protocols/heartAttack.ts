/**
 * The protocol of the heart-attack pathway. Screens and rules find steps, and options, by their place: the order is
 * part of what is stored.
 */
import type {ProtocolDefinition, QuestionDefinition} from '@/scenariomodel/types';

import {freeze} from './freeze';

type More = Partial<QuestionDefinition>;
/**
 * The third part holds further fields of one option, such as RequiredAnswer or description;
 * optionsOf spreads it into the option.
 */
type Choice = readonly [id: number, text: string, more?: object];

/**
 * Fixes the type first and returns a maker for questions of that type, so the tables below need
 * only number, name and text. `more` is spread last: a field in it replaces one of the same name,
 * and leaving it out adds nothing.
 */
const asked =
  (type: string) =>
  (id: number, name: string, text: string, more?: More): QuestionDefinition => ({
    id,
    name,
    type,
    text,
    ...more,
  });

const yesNo = asked('boolean');
/**
 * Passes further fields through, which a warningText needs. The makers from orderFor give it
 * `drug` as the only further field, so an order with a warning is built with this one.
 */
const order = asked('LabOrder');
/** The same drug stands on several pages, and is given once. */
const orderFor =
  (drug: string): typeof order =>
  (id, name, text) =>
    order(id, name, text, {drug});
/**
 * Ties orders with different numbers together: 52020, 54210, 54510 and 54530 all carry the drug
 * 'aspirin'. The value has to be spelled the same in each, which one shared maker takes care of.
 */
const aspirin = orderFor('aspirin');
const antiplatelet = orderFor('P2Y12 inhibitor');
/**
 * Also used where the text offers other anticoagulants: 54520 lists UFH, Enoxaparin and
 * Fondaparinux, and has the same drug as the bolus 54230.
 */
const heparin = orderFor('heparin');
const statin = orderFor('statin');
const betaBlocker = orderFor('beta blocker');
/**
 * Doesn't go through `asked`, which demands a text. A note gets a page only when it stands inside
 * onPage, as 53150 does; the others have no pageIndex.
 */
const note = (id: number, name: string): QuestionDefinition => ({id, name, type: 'FreeText'});

/**
 * Keeps the order of the choices, and that matters: `scored` takes the points from an option's
 * place, and `criteria` treats the last one differently.
 */
const optionsOf = (choices: readonly Choice[]) => choices.map(([id, text, more]) => ({id, text, ...more}));

/** Several may apply. The required answer, if there is one, says that none of the others does. */
const list = (id: number, name: string, text: string, choices: readonly Choice[]) =>
  asked('modalCheckBoxList')(id, name, text, {options: optionsOf(choices)});

/** Met when all criteria with `isRequired` are ticked and no others. The last one says that none of them is there. */
const criteria = (
  id: number,
  name: string,
  text: string,
  ModalTitle: string,
  isRequired: boolean,
  choices: readonly Choice[],
) =>
  asked('criteriaModal')(id, name, text, {
    pageIndex: 2,
    // to meet criteria for exclusion would read as being excluded
    MeetText: isRequired ? 'Meets' : 'None Present',
    NoMeetText: isRequired ? "Doesn't Meet" : 'Exclusions Present',
    ModalTitle,
    options: optionsOf(choices).map((option, place) => ({
      ...option,
      RequiredAnswer: place < choices.length - 1 === isRequired,
    })),
  });

/** The options give 0, 1 and 2 points. */
const scored = (id: number, name: string, text: string, description: string | undefined, choices: Choice[]) =>
  asked('dropDownCounter')(id, name, text, {
    ...(description && {description}),
    options: optionsOf(choices).map((option, score) => ({...option, score})),
  });

/**
 * The page is set last and replaces one that is already there, so the questions made by
 * `criteria`, which set page 2 themselves, are listed without this. The result is an array and has
 * to be spread into the list of its step.
 */
const onPage = (pageIndex: number, ...questions: QuestionDefinition[]) =>
  questions.map((question) => ({...question, pageIndex}));

/**
 * None of these questions has a pageIndex. An option's number is unique only within its question:
 * 2096 is the required 'None of the above' in 51030 and comes again in 54330.
 */
const symptoms = [
  yesNo(51010, 'CardiacChestPain', 'Is this cardiac chest pain?'),
  list(51020, 'TypicalSymptoms', 'Typical Cardiac Chest Pain Symptoms', [
    [5001, 'Substernal chest discomfort'],
    [5002, 'Pressure, fullness, tightness, squeezing or pain at center of chest'],
    [5003, 'Radiates to back, neck, arms, jaw, or shoulders'],
    [5004, 'Provoked by exertion'],
  ]),
  list(51030, 'OtherSymptoms', 'Other symptoms of possible MI:', [
    [5005, 'Light-headedness/dizziness/fainting'],
    [5006, 'Sweating/diaphoresis'],
    [5007, 'Nausea/vomiting'],
    [5008, 'Unexplained sudden SOA, provoked by exertion'],
    [5009, 'Pain/tightness in jaw, neck, shoulders, arm'],
    [5010, 'Relieved by nitro'],
    [63, 'Other'],
    [2096, 'None of the above', {RequiredAnswer: true}],
  ]),
  asked('boolSelectTimeWithOption')(51040, 'OnsetTime', 'Onset time of symptoms', {
    TimerText: 'Onset time not Set',
    SecondaryQuestionText: 'Chest Pain Started',
    options: optionsOf([
      [5011, 'Exact onset unknown but less than 12 hours'],
      [5012, 'Exact onset unknown but greater than 12 hours'],
      [2015, 'Onset Unknown'],
    ]),
  }),
  asked('boolSelectTime')(51050, 'ArrivalTime', 'Arrival time?', {TimerText: 'Arrival Time Not Set'}),
  note(51060, 'FreeTextNoteOne'),
];

/**
 * The pages lie one after the other in a single flat list, where pageIndex tells them apart.
 * Places run through both: page 1 takes 0 to 5, so 52071 is at place 6 and the note at 11. Another
 * order on page 1 would move everything after it.
 */
const orders = [
  ...onPage(
    1,
    order(52010, 'STATECG', 'STAT ECG', {warningText: 'Run within 10 minutes of arrival'}),
    aspirin(52020, 'Aspirin', 'Aspirin (162-342mg)'),
    order(52030, 'Oxygen', 'Oxygen if sat < 90%'),
    order(52040, 'NitroSublingual', 'Nitro sublingual or spray', {
      warningText: 'Caution if sbp less than 90, HR less than 50 or greater than 100',
    }),
    order(52050, 'Morphine', 'Morphine if discomfort not relieved by Nitro'),
    yesNo(52060, 'LabRadiologyAvailable', 'Labs/Radiology available?'),
  ),
  ...onPage(
    2,
    order(52071, 'Troponin', 'Troponin', {warningText: 'Run within 10 minutes of arrival'}),
    order(52072, 'Coags', 'Coags'),
    order(52073, 'CMP', 'CMP'),
    order(52074, 'ChestXRay', 'Chest XRay', {warningText: 'Run within 30 minutes of arrival'}),
    order(52075, 'Telemetry', 'Telemetry'),
  ),
  note(52080, 'FreeTextNoteTwo'),
];

/**
 * The page here is 0, not absent as in the symptoms. A test for truth can't tell the two apart, so
 * compare with undefined where the difference matters.
 */
const findings = [
  ...onPage(
    0,
    yesNo(
      53110,
      'ECGSTElevation',
      'ECG show ST elevevation of 1mm or greater in 2 or more contiguous leads or new LBBB?',
    ),
    yesNo(53120, 'STDepression', 'St depression 0.5mm or greater or dynamic T-wave inversion?'),
    yesNo(53130, 'TroponinElevated', 'Troponin Elevated?'),
    list(53140, 'Step3Checklist', 'Does the patient have signs of instability?', [
      [5018, 'Refractory ischemic chest discomfort'],
      [5019, 'Recurrent/persistent ST deviation'],
      [5020, 'Ventricular tachycardia'],
      [5021, 'Hemodynamic instability'],
      [5022, 'Signs of heart failure'],
      [5023, 'None are present', {RequiredAnswer: true}],
    ]),
    note(53150, 'FreeTextNoteThree'),
  ),
];

/**
 * The pages used are 0 to 4, 6 and 7. A number isn't unique here: 54011 stands on pages 3 and 4
 * under different names, so finding one question takes its page as well. The criteria depend on
 * their last option. Inclusion has four: places 0 to 2 are below 3, which gives RequiredAnswer
 * true, and place 3 gives false. The first exclusion list has eight: places 0 to 6 give false, and
 * place 7, 'None of the above are present', gives true. So a new criterion goes before the last
 * entry.
 */
const treatment = [
  ...onPage(
    0,
    yesNo(
      54110,
      'PCI Capable',
      'PCI capable facility or ability to transfer to one within 120 minutes of FMC?',
    ),
  ),
  ...onPage(
    1,
    aspirin(54210, 'ASA', 'ASA if not already given'),
    antiplatelet(54220, 'PY2Y12', 'PY2Y12 inhibitor (plavix or brilinta)'),
    heparin(54230, 'UFHeparin', 'UF heparin IV bolus'),
  ),
  criteria(
    54310,
    'InclusionCriteria',
    'Inclusion Criteria',
    'Consider thrombolyic therapy if these present:',
    true,
    [
      [5024, 'Transportation to PCI capable hospital is likely more than one hour'],
      [5025, 'Clear ST elevation in 2 or more contiguous leads >1mm or new LBBB'],
      [5026, 'Patient is stable w/o signs of cardiogenic shock (for shock, PCI is preferred)'],
      [2084, 'None of the above are present'],
    ],
  ),
  criteria(54320, 'ExclusionCriteria', 'Exclusion Criteria', 'Absolute contraindications:', false, [
    [5027, 'Any prior intracranial hemorrhage (ICH)'],
    [5028, 'Known structural cerebral vascular lesion (i.e. AVM)'],
    [5029, 'Know malignant intracranial neoplasm (primary or metastatic)'],
    [5030, 'Ischemic stroke within 3 months', {description: '(except acute ischemic stroke within 3 hrs.)'}],
    [5031, 'Suspected aortic dissection'],
    [5032, 'Active bleeding or bleeding diatheses (excluding menses)'],
    [5033, 'Significant closed head or facial trauma within 3 months'],
    [2084, 'None of the above are present'],
  ]),
  criteria(
    54330,
    'RealtiveExclusionCriteria',
    'Relative Exclusion Criteria',
    'Relative contraindications. Benefit of PCI may be > thrombolytics, particularly if multiple factors are present. Reasonably assess combined factors',
    false,
    [
      [5034, 'Symptoms onset greater than 6 hours prior to presentation (consult cardiology)'],
      [5035, 'History of chronic severe poorly controlled hypertension'],
      [5036, 'Severe hypertension on presentation (SBP >180mm Hg or DBP >110 mm Hg)'],
      [5037, 'History of prior ischemic stroke > 3 months'],
      [5038, 'Dementia'],
      [5039, 'Known intracranial pathology not covered in absolute contraindications'],
      [5040, 'Traumatic or prolonged (>10 min) CPR'],
      [5041, 'Recent (within 2-4 weeks) internal bleeding'],
      [5042, 'Internal bleeding within 2-4 weeks but not currently'],
      [5043, 'Noncompressible vascular punctures'],
      [2091, 'Pregnancy'],
      [5044, 'Active peptic ulcer'],
      [5045, 'Oral anticoagulant therapy (coumadin, Pradaxa, Xarelto, Eliquis)'],
      [5046, 'Major surgery (w/in last 3 weeks)'],
      [2096, 'None of the Above'],
    ],
  ),
  // The first four orders have the same numbers on both ways: whatever was given counts on either.
  ...onPage(
    3,
    aspirin(54011, 'ASA', 'ASA if not already given'),
    antiplatelet(54012, 'P2Y12', 'P2Y12 inhibitor (Clopidogrel. Brilinta(preferred))'),
    heparin(54013, 'UFHepLovenox', 'UF heparin or lovenox'),
    statin(54014, 'Statin', 'Statin'),
    betaBlocker(54015, 'BetaBlocker', 'Beta Blocker'),
    yesNo(54016, 'PCITransfer', 'PCI Transfer Initiated'),
    yesNo(54017, 'PCIInitiated', 'PCI Initiated'),
  ),
  ...onPage(
    4,
    aspirin(54011, 'ASAIfNotAlreadyGiven', 'ASA If Not Already Given'),
    antiplatelet(54012, 'Clopidogrel', 'Clopidogrel (plavix 300mg po, if 75 or older give 75mg)'),
    heparin(54013, 'UFHeparin', 'UF Heparin IV bolus then gtt optional'),
    heparin(54014, 'Lovenox', 'Lovenox instead of Heparin'),
    yesNo(54020, 'FibrInitiated', 'Fibrinolytic Therapy Initiated'),
    yesNo(54021, 'PCITransfer', 'PCI Transfer Initiated'),
    yesNo(54022, 'PCIInitiated', 'PCI Initiated'),
  ),
  ...onPage(
    6,
    aspirin(54510, 'ASANonStemi', 'Give ASA'),
    antiplatelet(54515, 'P2Y12NonStemi', 'Give P2Y12 inhibitors (clopidogrel or Ticagrelor)'),
    heparin(54520, 'AntiCoagNonStemi', 'Give Anticoagulants (UFH, Enoxaparin, or Fondaparinux)'),
    statin(54525, 'StatinNonStemi', 'Give Statin'),
    betaBlocker(54527, 'BetaNonStemi', 'Give Beta Blocker'),
  ),
  ...onPage(
    7,
    aspirin(54530, 'ASANonStemi2', 'Give ASA'),
    antiplatelet(54531, 'P2Y12NonStemi2', 'Give P2Y12 inhibitors (clopidogrel or Ticagrelor)'),
    heparin(
      54532,
      'P2Y12NonStemi2',
      'Give Anticoagulants (UFH or Enoxaparin or Fondaparinux or Bivalirudin)',
    ),
    order(
      54533,
      'GPINonStemi2',
      'Consider: GPI in addition to ASA and P2Y12 inhibitor in high risk pts. (Eptifibatide, Tirofiban)',
    ),
    statin(54534, 'StatinNonStemi2', 'Statin'),
    betaBlocker(54535, 'BetaNonStemi2', 'Beta Blocker'),
    order(54536, 'AngoigraphyNonStemi2', 'Angoigraphy / cardiac cath'),
  ),
  note(54340, 'FreeTextNoteFour'),
];

/** Each factor adds its points. */
const RISK_FACTORS: readonly (readonly [text: string, score: number])[] = [
  ['Hypercholesterolemia', 1],
  ['Hypertension', 1],
  ['Diabetes Mellitus', 1],
  ['Cigarette Smoke', 1],
  ['Positive Family History', 1],
  ['Obesity', 1],
  ['History of Artherosclerosis', 2],
  ['None of the above', 0],
];

/**
 * Points come from the place, so the choices must stay sorted from least to most: for Age, 5060
 * gets 0, 5061 gets 1 and 5062 gets 2. A choice put in between would raise the points of those
 * after it. The risk factors state their points instead, as 'History of Artherosclerosis' gives 2;
 * their options have no id, and the one with 0 points is the required answer.
 */
const heartScore = [
  scored(55110, 'History', 'History', 'History', [
    [5055, 'Slightly Suspicious'],
    [5056, 'Moderately Suspcious'],
    [5057, 'Highly Suspicious'],
  ]),
  scored(55120, 'ECG', 'ECG', 'History description', [
    [2031, 'Normal'],
    [5058, 'Nonspecific Depolarization'],
    [5059, 'Significant ST-Depolarization'],
  ]),
  scored(55130, 'Age', 'Age', 'Age description', [
    [5060, '45 years old or less'],
    [5061, '46-64 years old'],
    [5062, '65 years and older'],
  ]),
  scored(55135, 'InitialTropninLevel', 'Initial Troponin Level', undefined, [
    [5063, 'Less than or equal to Normal Limit'],
    [5064, '1-3x Normal Limit'],
    [5065, 'Greater than 3x'],
  ]),
  asked('MultiSelectDropDownModal')(55141, 'RiskFactorsModal', 'Risk Factors', {
    CompleteText: 'Evaluation Completed',
    ModalTitle: '',
    options: RISK_FACTORS.map(([text, score]) => ({text, score, RequiredAnswer: score === 0})),
  }),
  note(55150, 'FreeTextNoteFive'),
];

/**
 * `freeze` goes down through objects and arrays, so the step lists above are frozen along with
 * this object, and writing to them throws in a module. A shallow copy isn't enough to count in:
 * {...custom} still holds the frozen completionCounts, which needs a copy of its own.
 * completionCounts and buttonStates have five entries, as many as there are steps.
 * maxCompletionCount is written by hand and isn't the number of questions: the first step has six
 * and a maximum of 4.
 */
export const HeartAttackProtocol: ProtocolDefinition = freeze({
  custom: {
    completionCounts: [0, 0, 0, 0, 0],
    buttonStates: [1, 1, 1, 0, 1],
    haNoteOne: '',
    haNoteTwo: '',
    haNoteThree: '',
    haNoteFour: '',
    haNoteFive: '',
    heart_score: '0',
  },
  steps: [
    {text: 'Heart Attack Symptoms', maxCompletionCount: 4, questions: symptoms},
    {text: 'Orders', maxCompletionCount: 11, questions: orders},
    {text: 'STEMI vs Non-STEMI', maxCompletionCount: 1, questions: findings},
    {text: 'Treatment Options', maxCompletionCount: 20, questions: treatment},
    {text: 'Heart Score', maxCompletionCount: 4, questions: heartScore},
  ],
});
