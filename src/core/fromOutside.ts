/** Answers and protocols from a server, from another phone or from an older version. */
import type {
  ProtocolDefinition,
  ProtocolStep,
  QuestionDefinition,
  ScenarioAnswers,
} from '@/scenariomodel/types';

type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A list of people or patients. Some servers leave an empty place in it, or send nothing for nobody. */
export const recordsOf = <Item extends object>(list: unknown): Item[] =>
  (Array.isArray(list) ? list : []).filter(isRecord) as Item[];

/** Whatever counts entries or goes through them relies on a list of records. */
function checkedRecord(record: unknown): unknown {
  if (!isRecord(record)) return record;
  const checked = {...record}; // with its fields in their order: copies are compared as texts
  if (isRecord(record.answer)) checked.answer = checkedRecord(record.answer);
  if (Array.isArray(record.history)) checked.history = record.history.filter((entry) => entry != null);
  else delete checked.history;
  return checked;
}

export function checkedAnswers(answers: unknown): ScenarioAnswers {
  if (!isRecord(answers)) return {};
  const checked = Object.fromEntries(
    Object.entries(answers).map(([key, record]) => [key, checkedRecord(record)]),
  );
  const moved = movedRows(answers);
  for (const name of ROW_MARKS.filter((mark) => answers[mark] != null))
    checked[name] = Object.fromEntries(
      Object.entries(isRecord(answers[name]) ? answers[name] : {})
        .filter(([, mark]) => mark != null)
        .map(([row, mark]) => [moved.get(row) ?? row, mark]),
    );
  return checked;
}

/** Strike-outs and comments of rows. */
const ROW_MARKS = ['EVENT_DOC_DELETED_ENTRIES', 'EVENT_DOC_COMMENTS'];

/** Rows are named by their entry's place, which changes where one before it is missing. Doses and cycles have numbers. */
function movedRows(answers: Fields): Map<string, string> {
  const histories = Object.entries(answers).map(([id, record]) => ({
    id,
    history: isRecord(record) && Array.isArray(record.history) ? (record.history as (Fields | null)[]) : [],
  }));
  const gaps = histories.filter(
    ({history}) => history.includes(null) && !history.some((entry) => entry?.startTime),
  );
  return new Map(
    gaps.flatMap(({id, history}) => {
      let place = 0;
      return history.flatMap((entry, before): [string, string][] => {
        if (entry == null) return [[`${id}-${before}`, `${id}-missing`]];
        const now = place++;
        return [
          [`${id}-${before}`, `${id}-${now}`],
          [`${id}-${entry.value}-${before}`, `${id}-${entry.value}-${now}`],
        ];
      });
    }),
  );
}

/** Steps, questions and options are found by their place, so an empty one stands for what is missing. */
const withoutGaps = <Item>(list: unknown, empty: Item): Item[] =>
  Array.isArray(list) ? list.map((item) => item ?? empty) : [];

const NO_STEP: ProtocolStep = {text: '', questions: []};
const NO_QUESTION: QuestionDefinition = {id: 0, name: '', type: ''};

export function checkedProtocol<P extends Partial<ProtocolDefinition>>(protocol: P): P {
  if (!protocol.steps) return protocol;
  const steps = withoutGaps(protocol.steps, NO_STEP).map((step) => ({
    ...step,
    questions: withoutGaps(step.questions, NO_QUESTION).map((question) =>
      question.options ? {...question, options: withoutGaps(question.options, {})} : question,
    ),
  }));
  return {...protocol, steps};
}
