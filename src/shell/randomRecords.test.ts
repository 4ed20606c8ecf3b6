/**
 * Random entries in the record of a code, which are struck out and restored. The test keeps its own list. The document on
 * the screen and the mailed one must have each entry once, in its phase and under its author. More codes:
 * `SEED=100 CODES=500 npx jest randomRecords`.
 */
import {press} from '@/codeblue/interventions/entries';
import {UserSelectors} from '@/core/selectors';
import {wholeSeconds} from '@/core/time';
import {getInitialCB} from '@/protocols';
import {ADDED} from '@/questiontypes/operations/access';
import {
  airwayAdded,
  airwayChoice,
  chosenDose,
  chosenValue,
  counterStep,
  countShock,
  earlierRhythm,
  earlierValue,
  onTeamArrivalButtonPress,
  siteAdded,
  siteChoice,
  valueTyped,
} from '@/questiontypes/operations';
import {
  EventDocumentSelectors,
  transform,
  type DocumentEntry,
  type DocSections,
} from '@/scenariomodel/document';
import {answersThatStand} from '@/scenariomodel/document/standing';
import {addComments, updateNotes} from '@/scenariomodel/scenario/answering';
import {startScenario} from '@/scenariomodel/scenario/state';
import {questionOf} from '@/scenariomodel/utils';
import {saveEntry} from '@/workspace/beforeCode/saving';
import {written} from '@/workspace/document/writing';

import {randomNumbers} from './randomNumbers';
import {createAppStore} from './testing';

const FIRST_SEED = Number(process.env.SEED ?? 1);
const CODES = Number(process.env.CODES ?? 10);
const PRESSES = 60;

const [ATROPINE, HEART_RATE, SALINE, ABG, ICU_TEAM] = [41501, 41100, 40200, 40300, 41152];
const [SEDATION, LINES, AIRWAYS, SHOCKS] = [41150, 400, 401, 301];
const [EARLIER_RHYTHM, EARLIER_SHOCK, EARLIER_AMIODARONE] = [904, 905, 907];
const EARLIER = [EARLIER_RHYTHM, EARLIER_SHOCK, EARLIER_AMIODARONE];
/**
 * Rows of other questions are left out of the comparison. The numbers are made into text because
 * isPlayed compares them with the part of a row's id before the first dash.
 */
const PLAYED = [
  'comment',
  ATROPINE,
  HEART_RATE,
  SALINE,
  ...EARLIER,
  SHOCKS,
  ABG,
  ICU_TEAM,
  SEDATION,
  LINES,
  AIRWAYS,
].map(String);

/**
 * What the test expects of one row in the document. Rows of lines and airways are worked out from
 * their choices instead, and get here only when a later choice has replaced them.
 */
interface Entry {
  id: number | 'comment';
  phase: string;
  text: string;
  time: string;
  user: number;
  isStruckOut: boolean;
  comments?: number;
  isEdited?: boolean;
  /** Another one was made in its place, so it can't be restored. */
  isReplaced?: boolean;
  /** Of a counter. */
  step?: number;
  /** The line or airway that it belongs to, with what was chosen there. */
  place?: Place;
  chosen?: Choice[];
}

/**
 * One choice for a line or airway. The group and option are the numbers that the press carries,
 * except for the group ADDED, which stands for the adding itself.
 */
interface Choice {
  isStruckOut?: boolean;
  group: number;
  option: number;
  phase: string;
  time: string;
  user: number;
}

/** A line or an airway, with its choices. */
interface Place {
  id: typeof LINES | typeof AIRWAYS;
  /**
   * Counts from 0 among places of the same kind, as the press expects it. Names show it plus 1.
   */
  number: number;
  choices: Choice[];
  /** How many an entry has, by its time. */
  comments: Record<string, number>;
}

beforeEach(() => jest.useFakeTimers({now: new Date('2024-03-05T10:00:00Z')}));
afterEach(() => jest.useRealTimers());

/**
 * Makes random presses on a real store and repeats each in the test's own list, then compares the
 * two. All chance comes from the seed and the time is fake, so a failing seed fails again in the
 * same way.
 */
function playCode(seed: number): void {
  const random = randomNumbers(seed);
  // Gives undefined for an empty list, whatever its type says, because a remainder by 0 is NaN.
  // Callers whose list may be empty check for that.
  const oneOf = <T>(list: readonly T[]): T => list[random(list.length)]!;
  const {operations, dispatch, getState} = createAppStore();
  const event = () => getState().scenario;
  const question = (id: number) => questionOf(event(), id)!;
  const shown = (id: number) => answersThatStand(event())[id];
  const time = () => new Date().toISOString();

  let entries: Entry[] = [];
  let user = 7;
  let cycle = 1;
  let phase = 'Cycle 1';
  // What is in more wins over the present phase, user and time. Entries from before the code rely
  // on this.
  const add = (id: Entry['id'], text: string, more: Partial<Entry> = {}) =>
    entries.push({id, text, phase, user, time: time(), isStruckOut: false, ...more});
  const enter = (id: number, value: unknown) => press('', question(id), value);

  function type(id: number, unit: string): void {
    enter(id, valueTyped(question(id), shown(id), ['.5'], new Date()));
    add(id, `${question(id).text}: 0.5 ${unit}`);
  }
  function count(): void {
    const step = oneOf([1, 1, -1] as const);
    // No value means that the step changes nothing, so the test's list must stay as it is too. The
    // text is left empty, because textOf works it out from the step.
    const value = counterStep(question(SALINE), shown(SALINE), step, new Date());
    if (!value) return;
    enter(SALINE, value);
    add(SALINE, '', {step});
  }
  /** What its author takes back within a minute leaves nothing. */
  const isSlip = (entry: Pick<Entry, 'user' | 'time'>) =>
    entry.user === user && wholeSeconds(new Date()) - wholeSeconds(new Date(entry.time)) < 60;
  /** Beside an AED, minus takes the last shock back. */
  function countShocks(): void {
    const step = oneOf([1, 1, -1] as const);
    const value = countShock(question(SHOCKS), shown(SHOCKS), step, new Date());
    if (!value) return;
    operations.countAedShock(value);
    if (step > 0) return void add(SHOCKS, 'Clear and Deliver Shock: Yes');
    const last = entries.findLast((entry) => entry.id === SHOCKS && !entry.isStruckOut)!;
    // The last standing shock disappears only if it is a slip without comments. Otherwise it stays
    // as a struck-out row that can't be restored.
    if (last.comments || !isSlip(last)) Object.assign(last, {isStruckOut: true, isReplaced: true});
    else entries = entries.filter((entry) => entry !== last);
  }
  /** A new answer replaces the one before, which stays readable, as does what was struck out until then. */
  function replace(id: number, text: string, value: unknown): void {
    enter(id, value);
    const old = entries.find((entry) => entry.id === id && !entry.isStruckOut);
    // An old answer stays if it is no slip, or if it has comments and nothing takes its place. If
    // "Yes" with two comments becomes "No" after 10 seconds, one row "No" with both comments is
    // left. After 70 seconds "Yes" is struck out with its comments, and "No" has none.
    const isKept = old && (!isSlip(old) || (old.comments && !text));
    if (isKept) old.isStruckOut = true;
    entries = entries.filter((entry) => entry.id !== id || entry.isStruckOut);
    // Applies also to rows that were struck out by hand earlier: after a new answer none of them
    // can be restored.
    entries.filter((entry) => entry.id === id).forEach((entry) => (entry.isReplaced = true));
    if (text) add(id, text, {comments: isKept ? 0 : old?.comments});
  }
  function toggle(id: number, text: string, value: unknown): void {
    // Pressing what is already set takes it back. The empty text tells replace to add no new row.
    const isSet = entries.some((entry) => entry.id === id && !entry.isStruckOut);
    replace(id, isSet ? '' : text, value);
  }
  const tick = () => toggle(ABG, 'ABG: Drawn', !shown(ABG));
  function page(): void {
    const value = onTeamArrivalButtonPress(question(ICU_TEAM), shown(ICU_TEAM), 'Paged', new Date());
    toggle(ICU_TEAM, 'ICU team Paged: ', value);
  }
  function sedate(): void {
    const option = random(2);
    const value = chosenValue(question(SEDATION), shown(SEDATION), option, new Date());
    if (value) replace(SEDATION, `${question(SEDATION).text}: ${['Yes', 'No'][option]}`, value);
  }

  const places: Place[] = [];
  function addPlace(id: Place['id']): void {
    const rule = id === LINES ? siteAdded : airwayAdded;
    enter(id, rule(question(id), shown(id), {kind: 0} as never, new Date()));
    // The adding counts as a choice, so a place has a row, with a name only, before anything is
    // chosen for it.
    const added = {group: ADDED, option: 0, phase, time: time(), user};
    places.push({
      id,
      number: places.filter((place) => place.id === id).length,
      choices: [added],
      comments: {},
    });
  }
  function choose(): void {
    const place = oneOf(places);
    if (!place) return;
    const {id, number} = place;
    const rule = id === LINES ? siteChoice : airwayChoice;
    // For a line, group 0 is the site and group 1 the side. For an airway, group 0 is the type,
    // with options 3 and 4, and group 3 the status.
    const [group, option] =
      id === LINES
        ? [random(2), random(2)]
        : oneOf([
            [0, 3],
            [0, 4],
            [3, 0],
            [3, 1],
          ]);
    const press = {kind: 0, place: number, group: group, option: option, weight: 0};
    const value = rule(question(id), shown(id), press, new Date());
    if (!value) return;
    // Copied with their full names before the press, since the new choice can change names and the
    // way choices are grouped into rows.
    const before = entriesOf(place).map((entry) => ({...entry, text: textOf(entry)}));
    enter(id, value);
    const lost = place.choices.find((choice) => choice.group === group && !choice.isStruckOut);
    // The new choice goes last, which keeps the list in order of time, as entriesOf needs it.
    // Choices that were struck out leave the place here, and the loop below keeps their rows.
    place.choices = [
      ...place.choices.filter((choice) => !choice.isStruckOut && choice !== lost),
      {group: group, option: option, phase, time: time(), user},
    ];
    const now = entriesOf(place).map((entry) => entry.time);
    const isLost = lost && !isSlip(lost);
    for (const entry of before) {
      const isReplaced = {isStruckOut: true, isReplaced: true};
      const isGone = !now.includes(entry.time);
      // The replaced choice gets a struck-out row of its own, with its own time and user. If AC is
      // replaced by FA two minutes later, a row with AC alone stays. Comments hang on the time of
      // a row, so they go along only if this choice was the row's first.
      if (isLost && entry.chosen!.includes(lost)) {
        const text = `${nameBefore(entry)}: ${entryOf(place, [lost]).text}`;
        const {time, user} = lost;
        const comments = entry.time === time ? entry.comments : 0;
        entries.push({...entry, ...isReplaced, text, time, user, comments});
        if (entry.time === time) continue;
      }
      // Keeps rows that the place no longer yields: those struck out before, and those with
      // comments whose time is gone.
      if (entry.isStruckOut || (entry.comments && isGone)) entries.push({...entry, ...isReplaced});
    }
  }
  const nameBefore = ({text}: Entry) => text.split(':')[0];
  const AIRWAY_TEXTS = {
    '0-3': 'Endotracheal Tube',
    '0-4': 'LMA',
    '3-0': 'Pre-Existing',
    '3-1': 'New',
  } as const;
  const airwayText = ({group, option}: Choice) =>
    AIRWAY_TEXTS[`${group}-${option}` as keyof typeof AIRWAY_TEXTS];
  // Lines keep their number, but airways are counted by type among the earlier ones that stand.
  // After a tube and an LMA, a second tube is "Endotracheal Tube #2". If the first tube is struck
  // out, it becomes #1.
  function nameOf({id, number, choices}: Place, chosen: Choice[]): string {
    if (id === LINES) return `PIV #${number + 1}`;
    const typeOf = (list: Choice[]) => list.find(({group}) => group === 0);
    const standing = (list: Choice[]) => list.filter(({isStruckOut}) => !isStruckOut);
    const type = typeOf(chosen) ?? typeOf(standing(choices));
    if (!type) return `Airway Access #${number + 1}`;
    const before = places.filter((place) => place.id === AIRWAYS && place.number < number);
    const same = before.filter((place) => typeOf(standing(place.choices))?.option === type.option);
    return `${airwayText(type)} #${same.length + 1}`;
  }
  // Phase, time, user and state come from the first choice, but the text follows the order of the
  // groups. So a site chosen after the side is still written before it.
  function entryOf(place: Place, chosen: Choice[]): Entry {
    const inOrder = [...chosen].sort((one, other) => one.group - other.group);
    const lineOf = (choice: Choice) => {
      if (choice.group === ADDED) return '';
      if (place.id === AIRWAYS) return `${choice.group ? 'Status' : 'Airway'}: ${airwayText(choice)}\n`;
      const options = choice.group ? ['Left', 'Right'] : ['AC', 'FA'];
      return `${choice.group ? 'Side' : 'Site'} : ${options[choice.option]} \n `;
    };
    return {
      id: place.id,
      phase: chosen[0]!.phase,
      text: inOrder.map(lineOf).join(''),
      time: chosen[0]!.time,
      user: chosen[0]!.user,
      isStruckOut: !!chosen[0]!.isStruckOut,
      comments: place.comments[chosen[0]!.time],
      place,
      chosen,
    };
  }
  /** What one user chose for a line or airway within half a minute makes one entry. */
  function entriesOf(place: Place): Entry[] {
    const all: Choice[][] = [];
    for (const choice of place.choices) {
      const [first] = all.at(-1) ?? [];
      // Measured from the first choice of the row, not from the last. Choices at 0, 20 and 35
      // seconds make two rows, though the last two are only 15 seconds apart.
      const isLate = !first || Date.parse(choice.time) - Date.parse(first.time) >= 30_000;
      if (isLate || first.user !== choice.user || first.phase !== choice.phase) all.push([choice]);
      else all.at(-1)!.push(choice);
    }
    return all.map((chosen) => entryOf(place, chosen));
  }
  // Built anew at each call, so a change to one of these entries is lost. Lasting changes must go
  // into the place or its choices.
  const placeEntries = () => places.flatMap(entriesOf);

  function comment(): void {
    dispatch(
      addComments({text: 'Backboard', time: time(), user: UserSelectors.getUserAnswerObject(getState())}),
    );
    add('comment', 'Backboard: ');
  }
  function editComment(): void {
    // The target is the position among all comments, including those struck out. The 1 keeps the
    // limit above 0 when there are none, and the next check then ends the press.
    const target = random(entries.filter(({id}) => id === 'comment').length || 1);
    const entry = entries.filter(({id}) => id === 'comment')[target];
    if (!entry) return;
    write('EDIT_QUICK_COMMENT', target, 'On the floor');
    Object.assign(entry, {text: 'On the floor: ', isEdited: true});
  }
  function write(kind: 'ADD_COMMENT' | 'EDIT_QUICK_COMMENT', target: string | number, text: string): void {
    const by = UserSelectors.getUserAnswerObject(getState());
    const {key, value} = written(event().answers, kind, target, {text, time: new Date(), user: by})!;
    dispatch(updateNotes(key, value));
  }
  function commentRow(): void {
    const {section, row} = oneOf(rowsOnScreen()) ?? {};
    const entry = row && entryOfRow(section, row);
    if (!entry || entry.id === 'comment') return;
    write('ADD_COMMENT', row.id!, 'Sure');
    entry.comments = (entry.comments ?? 0) + 1;
    // The entry of a place is a passing copy, so the number is kept in the place, under the time
    // of the row.
    if (entry.place && !entry.isReplaced) entry.place.comments[entry.time] = entry.comments;
  }
  /** Adds what was done before the code, or corrects it. What was corrected stays readable, with its comments. */
  function enterEarlier(): void {
    const then = new Date(Date.now() - 3_600_000 - 60_000 * random(9));
    const id = oneOf(EARLIER);
    // From -1 to 2. When no entry has that position, a new one is added, for which saveEntry gets
    // -1.
    const place = random(4) - 1;
    const edited = entries.filter((entry) => entry.id === id && !entry.isReplaced)[place];
    const option = random(2);
    const [rule, value, answer] = {
      [EARLIER_RHYTHM]: [earlierRhythm, [1, 3][option], ['VFIB', 'PEA'][option]],
      [EARLIER_SHOCK]: [earlierValue, [200, 360][option], ['200 Joules', '360 Joules'][option]],
      [EARLIER_AMIODARONE]: [chosenDose, option, ['300 mg', '150 mg'][option]],
    }[id] as [typeof earlierValue, number, string];
    saveEntry(question(id), edited ? place : -1, rule(question(id), null, value, new Date()), then);
    const entry = {text: `${question(id).text}: ${answer}`, time: then.toISOString(), user};
    if (edited) {
      // The old text goes to the end as a replaced copy with its comments, while the corrected
      // entry keeps its position. That position is the place by which a later correction finds it.
      entries.push({...edited, isStruckOut: true, isReplaced: true});
      Object.assign(edited, {...entry, isStruckOut: false, comments: 0});
    } else add(id, entry.text, {phase: 'Pre-Doc Interventions', ...entry});
  }
  function nextCycle(): void {
    // Longer than both the minute of a slip and the half minute of a row, so nothing from the last
    // cycle can be merged or taken back without a trace.
    jest.advanceTimersByTime(130_000);
    operations.startCycle();
    phase = `Cycle ${++cycle}`;
  }
  function changeLeader(): void {
    // May choose the same user again. The event is handed over as a copy by way of JSON, so it
    // shares no objects with the store.
    user = 7 + random(2);
    dispatch({type: 'SET_USER_ID', payload: user});
    operations.completeHandoff(JSON.parse(JSON.stringify(event())));
  }

  /** The litres given until then, without those that were struck out. */
  const totalAt = (last = entries.length) =>
    entries
      .slice(0, last + 1)
      .filter(({isStruckOut}) => !isStruckOut)
      .reduce((sum, {step = 0}) => Math.max(0, sum + step), 0);
  // The total is worked out anew each time, so striking out one litre changes the rows after it.
  // Steps of +1, +1 and -1 show 1, 2 and 1. Without the first, the others show 1 and 0.
  const textOf = (entry: Entry): string => {
    // airways are counted anew when an earlier one is struck out
    if (entry.place && !entry.isReplaced) return `${nameOf(entry.place, entry.chosen!)}: ${entry.text}`;
    if (!entry.step) return entry.text;
    const change = entry.step > 0 ? 'Given' : 'Removed';
    return `${question(SALINE).text}: 1 L ${change}\n Total: ${totalAt(entries.indexOf(entry))}`;
  };
  // Must list the same fields in the same order as said, because rows are matched by the whole
  // text. Times are cut to the second.
  const expected = (entry: Entry) =>
    [
      ...[entry.phase, textOf(entry), entry.time.slice(0, 19), entry.user, entry.isStruckOut],
      ...[entry.comments ?? 0, !!entry.isEdited],
    ].join(' | ');
  const said = (section: string, row: DocumentEntry) =>
    [
      ...[section, `${row.text}: ${row.answer ?? ''}`, row.time?.slice(0, 19), row.user?.id, !!row.deleted],
      ...[row.comments?.length ?? 0, !!row.edited],
    ].join(' | ');
  const isPlayed = ({id}: DocumentEntry) => PLAYED.includes(String(id).split('-')[0]!);

  const entryOfRow = (section: string, row: DocumentEntry) =>
    [...entries, ...placeEntries()].find((one) => expected(one) === said(section, row));

  function rowsOnScreen(): {section: string; row: DocumentEntry}[] {
    const {sections}: DocSections = JSON.parse(EventDocumentSelectors.getDocSections(event()));
    return sections.flatMap(({text: section}) => {
      const rows: DocumentEntry[] = JSON.parse(EventDocumentSelectors.getSectionData()(event(), section)!);
      return rows.filter(isPlayed).map((row) => ({section, row}));
    });
  }
  function strikeOutOrRestore(): void {
    const found = oneOf(rowsOnScreen());
    if (!found) return;
    const {section, row} = found;
    const entry = entryOfRow(section, row)!;
    // The screen must mark as replaced just those rows that the test holds to be beyond restoring.
    expect(!!row.replaced).toBe(!!entry.isReplaced);
    if (entry.isReplaced) return;
    if (entry.isStruckOut) operations.handleRestoreEntry({id: row.id!});
    else operations.handleDeleteEntry({...row, id: row.id!});
    entry.isStruckOut = !entry.isStruckOut;
    // For a line or airway this is the change that lasts, because the entry itself is built anew
    // at the next call.
    entry.chosen?.forEach((choice) => (choice.isStruckOut = entry.isStruckOut));
  }

  const {steps, custom} = getInitialCB(undefined, false);
  const code = {...startScenario, patient_scenario_id: `code ${seed}`, typeId: 3, ownerId: 7, steps, custom};
  dispatch({type: 'SET_USER_ID', payload: 7});
  dispatch({type: 'SET_SCENARIO', payload: code});
  operations.chooseAdult();
  operations.beginArrest(true);

  const typed = [() => type(ATROPINE, 'mg'), () => type(HEART_RATE, 'bpm')];
  const often = [count, count, strikeOutOrRestore, strikeOutOrRestore];
  const access = [() => addPlace(LINES), () => addPlace(AIRWAYS), choose, choose, choose];
  // A press that is listed more often is drawn more often: choose has 3 chances in 22, and
  // striking out or restoring has 2.
  const presses = [
    ...typed,
    ...often,
    ...access,
    ...[
      tick,
      page,
      sedate,
      countShocks,
      comment,
      editComment,
      commentRow,
      enterEarlier,
      enterEarlier,
      nextCycle,
      changeLeader,
    ],
  ];
  for (let number = 0; number < PRESSES; number++) {
    // With 1.5 seconds between them, no two presses fall into the same second, so the cut times
    // still tell their rows apart.
    jest.advanceTimersByTime(1500);
    oneOf(presses)();
    const onScreen = rowsOnScreen().map(({section, row}) => said(section, row));
    expect(shown(SALINE)?.value ?? 0).toBe(totalAt());
    // Both sides are sorted, so the order of rows isn't tested, but a missing or doubled row is.
    // The number in front shows in the output which press went wrong.
    expect([number, ...onScreen.sort()]).toEqual([
      number,
      ...[...entries, ...placeEntries()].map(expected).sort(),
    ]);
  }
  const short = (section: string, {id, text, answer, deleted}: DocumentEntry) =>
    [section, id, text, answer, !!deleted].join(' | ');
  const mailed = transform(event()).flatMap(({text, data}) =>
    data.filter(isPlayed).map((row) => short(text, row)),
  );
  // The mailed document is compared with the screen, which the loop has already compared with the
  // test's list after the last press.
  expect(mailed.sort()).toEqual(
    rowsOnScreen()
      .map(({section, row}) => short(section, row))
      .sort(),
  );
  operations.resetScenario();
}

// Each seed is a test of its own, so one failing code doesn't keep the others from running, and
// its name gives the seed to repeat.
test.each(Array.from({length: CODES}, (_, place) => FIRST_SEED + place))('code %i', playCode);
