/**
 * Random codes of adults and children. The test reckons by itself which drugs the team may give, how much, and when: the
 * doses that it starts decide on that. Those from before the code only add to the total, and typed ones change nothing.
 * The app must agree after every press. More codes: `SEED=100 CODES=500 npx jest randomCodes`.
 */
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {navigate} from '@/core/runtime';
import {getInitialCB} from '@/protocols';
import {listOf} from '@/questiontypes/operations/options';
import type {EarlierDose} from '@/scenariomodel/answerForms';
import {drugTimerState} from '@/scenariomodel/code/drugTimer';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import {startScenario} from '@/scenariomodel/scenario/state';
import {questionOf} from '@/scenariomodel/utils';
import {randomNumbers} from '@/shell/randomNumbers';
import {createAppStore} from '@/shell/testing';

/**
 * Seeds run from FIRST_SEED upward, one test for each: SEED=100 with CODES=500 plays codes 100 to
 * 599, and with nothing set they are 1 to 20.
 */
const FIRST_SEED = Number(process.env.SEED ?? 1);
const CODES = Number(process.env.CODES ?? 20);
const PRESSES = 80;

const EPINEPHRINE = 202;
const AMIODARONE = 203;
const SHOCKS = 301;
const DRUGS = [EPINEPHRINE, AMIODARONE] as const;
type Drug = (typeof DRUGS)[number];
const COUNTED = [...DRUGS, SHOCKS] as const;
type Counted = (typeof COUNTED)[number];

/**
 * `at` is in milliseconds of the fake clock. `row` must equal the id that the document gives the
 * entry, because striking out and restoring find it by that id.
 */
interface Given {
  at: number;
  row: string;
  isStruckOut: boolean;
  isEarlier: boolean;
}

/** By the child's weight in kilograms. */
const CHILD_DOSES: Record<string, Record<Drug, string>> = {
  10: {[EPINEPHRINE]: '0.1mg | 1ml', [AMIODARONE]: '50mg | 1ml'},
  20: {[EPINEPHRINE]: '0.2mg | 2ml', [AMIODARONE]: '100mg | 2ml'},
  70: {[EPINEPHRINE]: '0.7mg | 7ml', [AMIODARONE]: '300mg | 6ml'},
};

// The fake clock moves Date along with the timers, so the test's own 180 seconds and the app's
// timers pass together.
beforeEach(() => jest.useFakeTimers({now: new Date('2024-03-05T10:00:00Z')}));
afterEach(() => jest.useRealTimers());

function playCode(seed: number): void {
  // The seed fixes every draw, so a failing code can be played again. Adding, removing or moving a
  // call of random changes all later presses of the same seed.
  const random = randomNumbers(seed);
  const oneOf = <T>(list: readonly T[]): T => list[random(list.length)]!;
  const {operations, dispatch, getState} = createAppStore();
  const event = () => getState().scenario;
  const historyOf = (id: number) => event().answers[id]?.history ?? [];
  const time = () => new Date().toISOString();

  const isChild = random(2) === 1;
  let weight = '10';
  /** All doses and shocks, with their times and the ids of their rows. */
  const given: Record<Counted, Given[]> = {
    [EPINEPHRINE]: [],
    [AMIODARONE]: [],
    [SHOCKS]: [],
  };
  const shown = {[EPINEPHRINE]: false, [AMIODARONE]: false};
  // These locks are remembered and not reckoned from the counts each time: striking out a shock
  // later changes the count but leaves the lock as it was.
  const locked = {[EPINEPHRINE]: true, [AMIODARONE]: true};
  let isShockable = false;

  // Struck-out entries stay in the list, so that a later draw can restore them and the number of
  // shocks keeps giving the right row id.
  const standing = (id: Counted) => given[id].filter(({isStruckOut}) => !isStruckOut);
  const inCode = (id: Counted) => standing(id).filter(({isEarlier}) => !isEarlier);
  const count = (id: Counted) => inCode(id).length;
  // With 3 shocks and 1 epinephrine it is no longer early; with 2 shocks, or 3 shocks and no
  // epinephrine, it is. A standing amiodarone dose ends the question whatever the other counts
  // are.
  const isAmiodaroneEarly = () => (count(SHOCKS) < 3 || !count(EPINEPHRINE)) && !count(AMIODARONE);
  const enter = (id: Counted, row: string, isEarlier = false) =>
    given[id].push({at: Date.now(), row, isStruckOut: false, isEarlier});

  // The order of the checks matters: a drug that is locked and used up counts as used up. Only
  // standing doses of the code start the wait: after one at 10:00:00 the drug is 'running' at
  // 10:02:59 and 'ready' at 10:03:00. Without a dose the time is reckoned from 0, which is long
  // past.
  function offered(drug: Drug): string {
    if (!shown[drug]) return 'hidden';
    if (drug === AMIODARONE && count(drug) >= (isChild ? 3 : 2)) return 'allGiven';
    if (locked[drug]) return 'locked';
    return Date.now() - (inCode(drug).at(-1)?.at ?? 0) < 180_000 ? 'running' : 'ready';
  }

  // Tells the dose that comes next, so it must be asked before the new one is entered. An adult's
  // amiodarone is 300 mg with none standing and 150 mg with one; if that one is struck out, the
  // next is 300 mg again.
  function doseOf(drug: Drug): string {
    if (isChild) return CHILD_DOSES[weight]![drug];
    if (drug === EPINEPHRINE) return '1 mg';
    return count(drug) === 1 ? '150 mg' : '300 mg';
  }

  function press(drug: Drug): void {
    // Both are read before the press, since the press changes the counts that they rest on.
    const [state, dose] = [offered(drug), doseOf(drug)];
    if (state !== 'locked' && state !== 'ready') return;
    operations.pressDrug(drug);
    locked[drug] = false; // a locked drug is not given yet
    if (state === 'locked') return;
    expect(historyOf(drug).at(-1).dosage).toBe(dose);
    if (drug === EPINEPHRINE) {
      // Only the first standing epinephrine can unlock amiodarone: with 3 shocks the lock opens,
      // with 2 it stays. `&&=` never closes a lock that is already open.
      if (!count(drug)) locked[AMIODARONE] &&= count(SHOCKS) < 3;
      shown[AMIODARONE] ||= isShockable;
    }
    // The history already holds the new dose here, so its length counts that dose too. Rows of
    // shocks and earlier doses are numbered from 0 instead.
    enter(drug, `${drug}-${historyOf(drug).length}`);
  }

  // Nothing is entered in `given`, so the comparison after this press fails if a typed dose moves
  // a timer or a total.
  function typeDose(): void {
    const id = oneOf([41502, ...(isChild ? [41703, 41704] : [40435])]);
    const value = oneOf(['0.1', '1', '150', '300']);
    const history = [...historyOf(id), {value, time: time()}];
    operations.answer(questionOf(event(), id)!, {answer: value, history});
  }

  function enterEarlierDose(): void {
    // The dose lies one hour back, before the code began or at least apart from its presses, and
    // `isEarlier` keeps it out of the counts that decide on the timers.
    const entry = {dosage: '1 mg', value: '1 mg', time: new Date(Date.now() - 3_600_000).toISOString()};
    const earlier = event().answers[906];
    const before = listOf<EarlierDose>(earlier?.history ?? earlier?.answer);
    operations.answer(questionOf(event(), 906)!, [...before, entry]);
    enter(EPINEPHRINE, `906-${isChild ? 'Epinephrine-' : ''}${before.length}`, true);
  }

  function checkRhythm(): void {
    const value = 1 + random(4);
    // Values 1 and 2 are shockable, 3 and 4 are not. A rhythm that isn't shockable hides
    // amiodarone again, even if it was shown before.
    isShockable = value < 3;
    Object.assign(shown, {[EPINEPHRINE]: true, [AMIODARONE]: isShockable && count(EPINEPHRINE) > 0});
    // Reckoned before this check's shock is entered, and once more after it. At the first shock
    // epinephrine stays locked (1 < 2); at the second it opens (2 < 2 is false).
    locked[EPINEPHRINE] = isShockable && count(SHOCKS) < 2 && !count(EPINEPHRINE);
    navigate('RhythmAndShockCB');
    operations.chooseRhythm({history: [...historyOf(300), {value, time: time()}]});
    if (isShockable) {
      enter(SHOCKS, `${SHOCKS}-${given[SHOCKS].length}`);
      locked[EPINEPHRINE] &&= count(SHOCKS) < 2;
      locked[AMIODARONE] = isAmiodaroneEarly();
      const history = [...historyOf(SHOCKS), {text: 'Clear and Deliver Shock', time: time()}];
      operations.takeShockStep({answer: history.length, history});
    }
    operations.startCycle();
  }

  function strikeOutOrRestore(): void {
    const id = oneOf(COUNTED);
    // `|| 1` keeps the draw valid for an empty list; the entry is then undefined and nothing
    // happens.
    const place = random(given[id].length || 1);
    const entry = given[id][place];
    if (!entry) return;
    entry.isStruckOut = !entry.isStruckOut;
    if (entry.isStruckOut) operations.handleDeleteEntry({id: entry.row});
    else operations.handleRestoreEntry({id: entry.row});
  }

  function loseThePulseAgain(): void {
    operations.endCode();
    operations.chooseOutcome(0);
    // After 10 seconds an earlier drug timer may still be running; after 1500 seconds it has run
    // out. Epinephrine keeps its lock as it was, while amiodarone is locked anew.
    jest.advanceTimersByTime(oneOf([10, 1500]) * 1000);
    operations.roscLostPulse();
    Object.assign(shown, {[EPINEPHRINE]: true, [AMIODARONE]: true});
    locked[AMIODARONE] = true;
    operations.startCycle();
    const analyze = time();
    operations.analyzeNow({answer: 1, analyze, history: [{answer: 1, analyze}]});
  }

  function weigh(): void {
    if (!isChild) return;
    weight = oneOf(Object.keys(CHILD_DOSES));
    operations.enterWeight({answer: weight, estimatedWeight: false});
  }

  function changeLeader(): void {
    dispatch({type: 'SET_USER_ID', payload: 7 + random(2)});
    // The round trip through JSON hands over a copy that shares no objects with the store. The
    // expected state is left alone, so a change of leader must not alter timers or totals.
    operations.completeHandoff(JSON.parse(JSON.stringify(event())));
  }

  function answerQuestions(): void {
    for (const question of openDialogs() as Question[])
      closeDialog(question, question.buttons.at(-1)?.onPress);
  }

  const {steps, custom} = getInitialCB(undefined, isChild);
  const code = {...startScenario, patient_scenario_id: `code ${seed}`, typeId: 3, ownerId: 7, steps, custom};
  dispatch({type: 'SET_USER_ID', payload: 7});
  dispatch({type: 'SET_SCENARIO', payload: code});
  if (isChild) operations.choosePediatric();
  else operations.chooseAdult();
  operations.beginArrest(true);
  weigh();
  const analyze = time();
  operations.analyzeNow({answer: 1, analyze, history: [{answer: 1, analyze}]});

  const often = [() => press(EPINEPHRINE), () => press(AMIODARONE), checkRhythm, strikeOutOrRestore];
  // The four in `often` stand twice in this list of 13, so each is drawn about twice as often as
  // any of the others.
  const presses = [...often, ...often, typeDose, enterEarlierDose, loseThePulseAgain, weigh, changeLeader];
  for (let number = 0; number < PRESSES; number++) {
    oneOf(presses)();
    answerQuestions();
    // Questions are answered before and after the wait, because both a press and the passing time
    // may open one. A wait of 200 seconds outlasts a drug's 180.
    jest.advanceTimersByTime(oneOf([1, 1, 30, 100, 200]) * 1000);
    answerQuestions();
    const states = DRUGS.map((drug) => drugTimerState(drug, event(), new Date()));
    // The number of the press is compared with itself only so that a failure shows it. The totals
    // below count earlier doses too, which these states leave out.
    expect([number, ...states]).toEqual([number, ...DRUGS.map(offered)]);
    const totals: DocumentEntry[] = JSON.parse(EventDocumentSelectors.getSectionData()(event(), 'Totals')!);
    const totalOf = (id: number) => Number(totals.find((row) => row.id === `totals${id}`)!.answer);
    expect(COUNTED.map(totalOf)).toEqual(COUNTED.map((id) => standing(id).length));
  }
  operations.resetScenario();
}

test.each(Array.from({length: CODES}, (_, place) => FIRST_SEED + place))('code %i', playCode);
