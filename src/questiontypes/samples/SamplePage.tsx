/*
 * Draws each question type that has a view three times: empty, answered, and with its longest
 * content. `questionsOf` finds the two questions for a type, and each `Sample` holds its own
 * answer in state. The first answer and later presses both go through `stored`, so a sample has
 * the same form of answer whether it was given or pressed.
 */
import {useCallback, useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {initialCB} from '@/protocols';
import {PREDOC_QUESTION_SHORT_LABELS} from '@/scenariomodel/keys';
import type {AnswerUser, QuestionDefinition} from '@/scenariomodel/types';
import {Page} from '@/ui/Page';
import {Text} from '@/ui/Text';
import {Card, Colors, Space, Type} from '@/ui/theme';

import type {AnyInputs} from '../contract';
import {getQuestionComponentAnswer, questionTypeKeys, withEntry} from '../operations';
import {Question, viewOf} from '../Question';
import {samples} from './samples';

const user: AnswerUser = {id: 1, email: '', name: 'Ann Bell', title: 'RN'};

/**
 * The questions of both protocols are collected once, when the module loads. They serve the types
 * that have no questions in `samples`.
 */
const inCodes = [true, false].flatMap((isPALS) =>
  initialCB(isPALS).steps.flatMap(({questions}) => questions),
);
/**
 * The longest single text counts, not the sum: "Airway" with the options "Open" and "Obstructed"
 * gives 10. Missing texts count as 0.
 */
const lengthOf = ({text, options = []}: Partial<QuestionDefinition>) =>
  Math.max(...[text, ...options.map((option) => option?.text)].map((each) => String(each ?? '').length));

/**
 * Questions in `samples` win over those from the protocols. If neither has one, the name of the
 * type serves as the text of both questions. Of two equally long questions, the earlier one stays.
 */
function questionsOf(type: string): [typical: QuestionDefinition, longest: QuestionDefinition] {
  const given = samples[type as keyof typeof samples]?.questions;
  const found = inCodes.filter((question) => question.type === type);
  const first: Partial<QuestionDefinition> = found[0] ?? {text: type};
  const [typical, longest] = given ?? [
    first,
    found.reduce((one, other) => (lengthOf(other) > lengthOf(one) ? other : one), first),
  ];
  // The id and the name are only defaults, so a sample with the id 901 keeps it, and `isEarlier`
  // can recognise it. The type stands last and can't be replaced.
  const complete = (question: object, id: number) => ({id, name: type, ...question, type});
  return [complete(typical, 1), complete(longest, 2)];
}

const isEarlier = ({id}: QuestionDefinition) => id in PREDOC_QUESTION_SHORT_LABELS;

/** Stores a value in the same way as the event's `answer` operation, or for questions 900 to 909 as their editor. */
function stored(question: QuestionDefinition, record: object | null | undefined, value: unknown) {
  // for this type, the screen stores another question
  if (question.type === 'dropDownSelectModal') return {selectedIndex: value};
  const time = new Date();
  // An earlier question reports one entry, which must be worked into the record first. Other types
  // hand over the reported value as it is.
  const input = isEarlier(question)
    ? withEntry(question, record, value as object, {editIndex: -1, time, user})
    : value;
  return getQuestionComponentAnswer(question, input, user);
}

const titles = ['Empty', 'Answered', 'Longest'] as const;

interface SampleProps {
  title: (typeof titles)[number];
  question: QuestionDefinition;
  answered: boolean;
}

function Sample({title, question, answered}: SampleProps) {
  const sample = samples[question.type as keyof typeof samples];
  // The initial answer is made in a function, so it is stored once and not at each drawing. A type
  // without a row in `samples` starts with null, even under "Answered".
  const [answer, setAnswer] = useState(() =>
    answered && sample ? stored(question, null, sample.answered) : null,
  );
  // The new answer is built on `before`, the latest one, so earlier entries of a record aren't
  // lost.
  const onAnswer = useCallback(
    (_: QuestionDefinition, value: unknown) => setAnswer((before) => stored(question, before, value)),
    [question],
  );
  const edited = answered && isEarlier(question) ? {edited: sample?.answered} : {};
  // A list of inputs follows the order of `titles`, so "Longest" takes the one at position 2. A
  // single object goes to all three samples.
  const given = Array.isArray(sample?.inputs) ? sample.inputs[titles.indexOf(title)] : sample?.inputs;
  const inputs = {...given, ...edited} as AnyInputs;
  return (
    <View style={styles.sample}>
      <Text style={styles.title}>{title}</Text>
      <Question question={question} answer={answer} onAnswer={onAnswer} {...inputs} />
    </View>
  );
}

/** Shows all views of questions with little, typical and much content. They can be answered, but nothing is stored. */
export const SamplePage = () => (
  <Page strip={null} scrolls style={styles.page}>
    {questionTypeKeys
      .filter((type) => viewOf(type))
      .map((type) => {
        const [typical, longest] = questionsOf(type);
        return (
          <View key={type} testID={`sample-${type}`}>
            <Text style={styles.type}>{type}</Text>
            <View style={styles.row}>
              <Sample title="Empty" question={typical} answered={false} />
              <Sample title="Answered" question={typical} answered />
              <Sample title="Longest" question={longest} answered />
            </View>
          </View>
        );
      })}
  </Page>
);

const styles = createStyles({
  page: {maxWidth: '100%', gap: Space.xl},
  type: {...Type.heading, color: Colors.navigationBackground},
  row: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.m},
  sample: {
    ...Card,
    flexGrow: 1,
    flexBasis: 320,
    maxWidth: '100%',
    gap: Space.s,
    padding: Space.l,
  },
  title: {...Type.label, color: Colors.mediumGrey},
});
