/**
 * Says by which protocol an entry of a code was made. Hospitals differ in drugs, units and choices, and a code may move
 * from one to another. So each entry notes its protocol, and is always read by that one.
 */
import {weakMapMemoize} from 'reselect';

import {isRecord} from '@/core/fromOutside';
import type {ProtocolStep, QuestionDefinition, ScenarioAnswers} from '@/scenariomodel/types';

import {protocolCalled, protocolNameOf, protocolNames} from './definitions';
import {isPALSCB} from './patient';

type Steps = readonly ProtocolStep[];
type Fields = Record<string, any>;

/** The fields of an answer that hold its entries; the sites of a vascular access stand under the number of their kind. */
const holdsEntries = (name: string) => /^(history|answer|subAnswers|\d+)$/.test(name);

/** Changes the entries of an answer: those of its lists, or all of it where it has none. */
function changeEntries(record: Fields, change: (entry: Fields) => Fields | null): Fields | null {
  let hasList = false;
  const changed = (value: unknown): unknown => {
    if (Array.isArray(value) && value.some(isRecord)) {
      hasList = true;
      return value.map((entry) => (isRecord(entry) ? change(entry) : entry));
    }
    if (!isRecord(value)) return value;
    return Object.fromEntries(
      Object.entries(value).map(([name, inner]) => [name, holdsEntries(name) ? changed(inner) : inner]),
    );
  };
  const whole = changed(record) as Fields;
  return hasList ? whole : change(record);
}

function entriesIn(record: Fields): Fields[] {
  const entries: Fields[] = [];
  changeEntries(record, (entry) => (entries.push(entry), entry));
  return entries;
}

/** The answer with a note in each entry that is new since `before`. */
export function withOrigin<Answer extends object>(
  record: Answer,
  before: object | null | undefined,
  question: object,
  steps: Steps,
): Answer {
  const protocol = protocolNameOf(question) ?? protocolNameOf(steps);
  if (!protocol) return record;
  const known = new Set(before ? entriesIn(before) : []);
  const note = (entry: Fields) => (known.has(entry) || entry.protocol ? entry : {...entry, protocol});
  return changeEntries(record, note) as Answer;
}

const questionsById = weakMapMemoize(
  (steps: Steps) =>
    new Map(
      steps.flatMap(({questions}, step) => questions.map((question) => [question.id, {question, step}])),
    ),
);

const placeIn = (protocol: unknown, id: number) => {
  const steps = typeof protocol === 'string' && protocolCalled(protocol)?.steps;
  return steps ? questionsById(steps).get(id) : undefined;
};

/** The question as it was when the entry was made: the loaded protocol may be another hospital's. */
export const questionOfEntry = (question: QuestionDefinition, entry: object | null | undefined) =>
  placeIn((entry as Fields | undefined)?.protocol, question.id)?.question ?? question;

interface Reading<Answer> {
  question: QuestionDefinition;
  record: Answer;
}

const readsAs = weakMapMemoize((question: QuestionDefinition) => JSON.stringify(question));

/** An answer by the protocols of its entries. Each part has all places of the lists, and only its own entries there. */
export const readingsOf = weakMapMemoize(
  <Answer extends object>(question: QuestionDefinition, record: Answer): Reading<Answer>[] => {
    const own = new Map(entriesIn(record).map((entry) => [entry, questionOfEntry(question, entry)]));
    const questions = [...new Set(own.values())];
    // most hospitals have most questions in common
    const different = new Map(questions.map((one) => [questions.length > 1 ? readsAs(one) : '', one]));
    if (different.size === 1) return [...different.values()].map((one) => ({question: one, record}));
    return [...different].map(([text, one]) => ({
      question: one,
      record: changeEntries(record, (entry) => (readsAs(own.get(entry)!) === text ? entry : null)) as Answer,
    }));
  },
);

/** The steps with the questions that a code has answers to, and that only other protocols know. */
export function stepsWithAllAnswers(steps: Steps, answers: ScenarioAnswers): Steps {
  if (!steps.length) return steps; // the protocol is still on its way
  const known = questionsById(steps);
  const missing = Object.keys(answers).filter(
    (id) => /^\d+$/.test(id) && answers[Number(id)] && !known.has(Number(id)),
  );
  if (!missing.length) return steps;
  const names = protocolNames(isPALSCB(answers));
  const found = missing.flatMap((id) => {
    const noted = entriesIn(answers[Number(id)]).flatMap(({protocol}) => protocol ?? []);
    return [...noted, ...names].find((name) => placeIn(name, Number(id)))?.concat(`/${id}`) ?? [];
  });
  return found.length ? withQuestions(steps, found.join()) : steps;
}

/** `added` lists the questions as "pediatric/40427": the same ones always give the same steps. */
const withQuestions = weakMapMemoize((steps: Steps, added: string): Steps => {
  const places = added.split(',').map((each) => {
    const [name, id] = each.split('/');
    return placeIn(name, Number(id))!;
  });
  return steps.map((step, position) => {
    const more = places.filter((place) => place.step === position).map(({question}) => question);
    return more.length ? {...step, questions: [...step.questions, ...more]} : step;
  });
});
