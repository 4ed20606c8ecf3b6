/** Answers and protocols from a server, from another phone or from an older version. */
import type {
  ProtocolDefinition,
  ProtocolStep,
  QuestionDefinition,
  ScenarioAnswers,
} from '@/scenariomodel/types';

type Fields = Record<string, any>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Whatever counts entries or goes through them relies on a list of records. */
function checkedRecord(record: unknown): unknown {
  if (!isRecord(record)) return record;
  const checked = {...record}; // with its fields in their order: copies are compared as texts
  if (isRecord(record.answer)) checked.answer = checkedRecord(record.answer);
  if (Array.isArray(record.history)) checked.history = record.history.filter((entry) => entry != null);
  else delete checked.history;
  return checked;
}

export const checkedAnswers = (answers: unknown): ScenarioAnswers =>
  isRecord(answers)
    ? Object.fromEntries(Object.entries(answers).map(([key, record]) => [key, checkedRecord(record)]))
    : {};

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
