/**
 * Two copies of one event become one. What only one of them has changed since `before` holds, removals too. Where
 * both have changed the same:
 *
 * | comments, notes, sites and other entries        | those of both, each once: the server's, then this phone's |
 * | cycles, rhythms, shocks, doses;                 | the same, in order of time, numbered anew; a span that    |
 * | spans of the code and of its care               | both have begun or ended counts from the first time       |
 * | counts and dose numbers                         | from the joined entries                                   |
 * | strike-outs and comments of rows                | row by row; they move with their entry                    |
 * | photos; staff                                   | number by number; role by role                            |
 * | ticked options                                  | one by one; "none of the above" gives way to any other    |
 * | any other answer                                | the later; an entry beats a clearing                      |
 * | a drug or answer that is the same in a pathway  | the first: that is when it was ordered                    |
 * | who the patient is; where the patient lies      | each whole from the copy with the latest entry            |
 * | flags of a code, with its spans, its outcome    | from whoever has begun to lead it last, see `goneOn`      |
 * | and the running cycle                           |                                                           |
 * | flags of a pathway, which follow its answers    | one by one, as the answers                                |
 * | the end of a code                               | holds, whatever the clock of the other phone says         |
 * | what was read of another patient's record       | goes, as soon as one copy has the right patient           |
 */
import {isRecord} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {readTime} from '@/core/time';
import {joinedChoices} from '@/questiontypes/operations/joinedChoices';
import {listOf} from '@/questiontypes/operations/options';

import {afterJoining} from '../code/drugRules';
import {weightThatCounts} from '../code/weight';
import {CareScenarioIds} from '../constants';
import {transform} from '../document';
import {entryName, questionIdOf} from '../document/marks';
import {CodeBlueModes, DRUGS, Questions, ScenarioKeys} from '../keys';
import {withProgress} from '../progress';
import type {NoteKey, QuestionDefinition, Scenario, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf, isTotalTimeEnded} from '../utils';
import {counted, entriesOnlyIn, isSame, joined, joinedFields, latestTime} from './joining';
import {withOnePatient} from './otherPatient';
import {patientAt, placeIn, whoIn} from './patient';

const {EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES, EVENT_RESUMPTIONS} = ScenarioKeys;
const {PALS_TAPE_COLOR, PALS_WEIGHT_ESTIMATED, PALS_WEIGHT_IN_RECORD, PALS_WEIGHT_RANGE} = ScenarioKeys;

const IN_ORDER_OF_TIME: readonly number[] = [
  Questions.TIME_PULSELESS,
  Questions.COMPRESSIONS,
  Questions.EPINEPHRINE,
  Questions.AMIODARONE,
  Questions.RHYTHM, // the last one says whether a shock is due
  Questions.SHOCKS,
  Questions.CARE_TIME,
];
/** The questions that record a start and an end. */
export const SPANS = [Questions.TIME_PULSELESS, Questions.UNSTABLE_TIME, Questions.CARE_TIME] as const;
const COURSE: readonly number[] = [
  ...SPANS,
  ...DRUGS,
  Questions.DEVICE,
  Questions.COMPRESSIONS,
  Questions.COMPRESSIONS_STOPPED,
  Questions.RHYTHM,
  Questions.SHOCKS,
];
const ROW_MARKS = [EVENT_DOC_DELETED_ENTRIES, EVENT_DOC_COMMENTS];
const WEIGHT_BAND = [PALS_TAPE_COLOR, PALS_WEIGHT_ESTIMATED, PALS_WEIGHT_IN_RECORD, PALS_WEIGHT_RANGE];

type Part = (copy: Partial<Scenario>) => unknown;

/** The event as the server last accepted it. If it is empty, everything counts as changed. */
export type Before = Partial<Scenario>;

/** Adds the changes of the other copy to this phone's copy. Ids and owner stay as they are here. */
export const merge = (before: Before, here: Scenario, there: Scenario): Scenario =>
  joinedCopies(...withOnePatient(before, here, there));

function joinedCopies(before: Before, here: Scenario, there: Scenario): Scenario {
  const isHereLater = latestTime(here.answers) >= latestTime(there.answers);
  const changedBy = (part: Part) => {
    if (isSame(part(there), part(before))) return here;
    return isSame(part(here), part(before)) || !isHereLater ? there : here;
  };
  const ended = endedSince(before, [here, there]);
  const other = <Name extends keyof Scenario>(name: Name) =>
    joined(before[name], here[name], there[name], isHereLater);
  // With steps, the rows for the server are made anew. Without them, the older copy's rows would be uploaded.
  const steps = here.steps?.length ? here.steps : (there.steps ?? []);
  const isCode = here.typeId === CareScenarioIds.CODEBLUEID;
  const led = isCode && !ended ? goneOn(before, here, there) : undefined;
  const shown = ended ?? led ?? changedBy(({custom}) => custom);
  const answers = joinedAnswers(before, {...here, steps}, there, isHereLater, ended);
  const event: Scenario = {
    ...here,
    ...patientAt(changedBy(whoIn), changedBy(placeIn)),
    steps,
    answers: {...answers, ...(led && stageOf(led, answers))},
    custom: isCode ? {...shown.custom} : joinedFields(before.custom, here.custom, there.custom, isHereLater),
    status: other('status'),
    endCodeDispostion: other('endCodeDispostion') ?? {},
    transferHistory: other('transferHistory') ?? [],
    isDebriefFinalized: other('isDebriefFinalized'),
    preChargeDefib: other('preChargeDefib'),
  };
  try {
    const withMarks = {...event, answers: {...event.answers, ...joinedMarks(before, here, there, event)}};
    const isTold = [Questions.SHOCKS, ...DRUGS].every((id) => isSame(event.answers[id], shown.answers[id]));
    const unlocked = isCode && !ended && !isTold ? afterJoining(withMarks) : {};
    const custom = {...event.custom, ...unlocked, ...weightBand(event, here, there)};
    return withProgress({...withMarks, custom});
  } catch (error) {
    // All entries are joined by now. Odd data in one of them must not keep the event from opening.
    logFailure('Could not tell what follows from the entries of two copies', error);
    return event;
  }
}

/** Finds the copy in which a running code was ended. */
function endedSince(before: Before, copies: readonly Scenario[]): Scenario | undefined {
  const modeOf = ({custom}: Before) => custom?.[ScenarioKeys.CB_MODE];
  const isOver = (copy: Before) => modeOf(copy) === CodeBlueModes.MODE_FINALIZED;
  return modeOf(before) == null || isOver(before) ? undefined : copies.find(isOver);
}

export const runningSpans = ({answers}: Scenario) =>
  SPANS.filter((id) => answerOf(answers, id) && !isTotalTimeEnded(answerOf(answers, id)));

/** What goes with the mode of a code: its spans, outcome and running cycle. `all` has the cycles of both copies. */
export function stageOf({answers}: Scenario, all: ScenarioAnswers): ScenarioAnswers {
  const cycles = answerOf(all, Questions.COMPRESSIONS);
  const {startTime, running} = answerOf(answers, Questions.COMPRESSIONS) ?? {};
  return {
    ...Object.fromEntries([...SPANS, Questions.OUTCOME].map((id) => [id, answers[id]])),
    ...(cycles && {[Questions.COMPRESSIONS]: {...cycles, startTime, running}}),
  };
}

/**
 * Finds the copy with which a code goes on: that of whoever has begun to lead it last. Only if they have done nothing
 * since, the code is where the other one has brought it, unless that is its end.
 */
function goneOn(before: Before, here: Scenario, there: Scenario): Scenario | undefined {
  const ledSince = ({answers}: Scenario) =>
    Math.max(0, ...listOf<{since: number}>(answers[EVENT_RESUMPTIONS]).map(({since}) => since));
  if (ledSince(here) === ledSince(there)) return undefined;
  const [leading, other] = ledSince(here) > ledSince(there) ? [here, there] : [there, here];
  const courseOf = ({answers}: Before) => COURSE.map((id) => answers?.[id]);
  const isAhead = (one: Scenario, another: Scenario) =>
    entriesOnlyIn(courseOf(one), [courseOf(before), courseOf(another)]).length > 0;
  const isLeft = isAhead(other, leading) && !isAhead(leading, other);
  return isLeft && runningSpans(other).length ? other : leading;
}

function joinedAnswers(
  before: Before,
  here: Scenario,
  there: Scenario,
  isHereLater: boolean,
  ended?: Scenario,
): ScenarioAnswers {
  const answers = joinedFields(before.answers, here.answers, there.answers, isHereLater);
  const questions = here.steps.flatMap((step) => listOf<QuestionDefinition>(step.questions));
  for (const id of Object.keys(answers) as (keyof ScenarioAnswers)[]) {
    const [then, own, other] = [before, here, there].map((copy) => answerOf(copy.answers, id));
    if (isSame(own, then) || isSame(other, then) || isSame(own, other)) continue;
    const question = questions.find((one) => String(one.id) === id);
    if (here.typeId !== CareScenarioIds.CODEBLUEID && isSame(unstamped(own), unstamped(other)))
      Object.assign(answers, {[id]: latestTime(own) < latestTime(other) ? own : other});
    else if (question)
      Object.assign(answers, {[id]: joinedChoices(question, then, [other, own], answers[id])});
  }
  for (const id of IN_ORDER_OF_TIME) {
    const history = answerOf(answers, id)?.history;
    const isJoined = answers[id] !== here.answers[id] && answers[id] !== there.answers[id];
    if (isJoined && Array.isArray(history)) answers[id] = counted({...answers[id], history: byTime(history)});
    const own = ended?.answers[id];
    if (isTotalTimeEnded(own) && !isTotalTimeEnded(answers[id])) answers[id] = own;
  }
  return answers;
}

const unstamped = (answer: unknown) => (isRecord(answer) ? {...answer, time: null, user: null} : answer);

interface Mark {
  time?: string;
  startTime?: string;
  answer?: unknown;
}

const millisecondsOf = ({time, startTime}: Mark) => readTime(startTime ?? time)?.getTime() ?? 0;

const byTime = (marks: Mark[]) =>
  [...marks]
    .sort((one, other) => millisecondsOf(one) - millisecondsOf(other))
    .filter(
      ({answer}, place, all) => (answer !== 'start' && answer !== 'end') || answer !== all[place - 1]?.answer,
    );

/**
 * Joins strike-outs and comments of rows. They name their row by number or place, and both change when the entries of
 * two copies are joined.
 */
function joinedMarks(before: Before, here: Scenario, there: Scenario, event: Scenario): ScenarioAnswers {
  const names = ROW_MARKS.filter((name) => here.answers[name] ?? there.answers[name]);
  const hasNews = (name: NoteKey) =>
    ![before.answers, here.answers].some((known) => isSame(there.answers[name], known?.[name]));
  // Usually the other copy brings nothing new, and every row keeps its place.
  if (!names.some(hasNews) && isSame(event.answers, here.answers)) return {};
  // Nobody removes the marks that keep the row of a replaced entry.
  const [own, others] = [here, there].map(({answers}) => answers[EVENT_DOC_DELETED_ENTRIES]);
  const replaced = Object.fromEntries(Object.entries({...own, ...others}).filter(([, {row}]) => row));
  const marks = {...event.answers[EVENT_DOC_DELETED_ENTRIES], ...replaced};
  const rowsNow = rowsOf({...event, answers: {...event.answers, [EVENT_DOC_DELETED_ENTRIES]: marks}});
  const ids = new Map([...rowsNow].map(([id, {text}]) => [text, id]));
  const copies = [{...here, answers: {}, ...before}, here, there].map((copy) => {
    const rows = rowsOf({...copy, steps: event.steps});
    return (name: NoteKey) =>
      Object.fromEntries(
        Object.entries(copy.answers[name] ?? {}).flatMap(([id, mark]) => {
          const row = rows.get(id);
          const place = ids.get(row?.text ?? '') ?? id;
          const isOfAnother = row && (!row.struckOut || row.entry !== rowsNow.get(place)?.entry);
          return isOfAnother && name === EVENT_DOC_DELETED_ENTRIES ? [] : [[place, mark]];
        }),
      );
  });
  return Object.fromEntries(
    names.map((name) => {
      const [then, own, other] = copies.map((marksOf) => marksOf(name));
      return [name, {...joinedFields(then, own, other), ...(name === EVENT_DOC_DELETED_ENTRIES && replaced)}];
    }),
  );
}

interface MarkedRow {
  /** Tells the row from all others, whatever its number or place. */
  text: string;
  /** Tells the row's entry from another one with the same id. */
  entry?: string;
  struckOut: boolean;
}

function rowsOf(event: Scenario): Map<string, MarkedRow> {
  const rows = new Map<string, MarkedRow>();
  const met = new Map<string, number>();
  const questions = new Map(event.steps.flatMap((step) => step.questions).map((each) => [each.id, each]));
  for (const row of transform(event, {now: new Date(0), features: []}).flatMap(({data}) => data)) {
    const {id, time, user, answer, text, deleted} = row;
    if (id == null || !time || rows.has(String(id))) continue;
    const says = String(answer ?? text).split('\n')[0]; // a counter's total follows on the next line
    const told = [String(id).split('-')[0], time, user?.id, says].join('|');
    met.set(told, (met.get(told) ?? 0) + 1);
    const question = questions.get(questionIdOf(id));
    rows.set(String(id), {
      text: `${told}|${met.get(told)}`,
      entry: question && entryName(question, row),
      struckOut: !!deleted,
    });
  }
  return rows;
}

/** Takes the weight band from the copy whose weight holds. */
function weightBand({answers}: Scenario, here: Scenario, there: Scenario): ScenarioCustom {
  const weight = (copy: Pick<Scenario, 'answers'>) => weightThatCounts(copy.answers)?.answer;
  const {custom} = isSame(weight({answers}), weight(here)) ? here : there;
  return Object.fromEntries(WEIGHT_BAND.filter((name) => name in custom).map((name) => [name, custom[name]]));
}
