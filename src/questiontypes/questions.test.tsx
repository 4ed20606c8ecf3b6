/*
 * Checks how the shared `Question` component picks a view, marks the stored answer and reports
 * presses, for several types. Most tests pass a fixed answer and a mock, so a press is reported
 * but doesn't change what is stored. Only the last test keeps answers, in `Form`, because it needs
 * a real change to see which questions are drawn again.
 */
import {useCallback, useState} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';
import {LayerHost} from '@/ui/LayerHost';
import {pageText, pressTestId, show} from '@/ui/testPage';

import {Question} from './Question';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const onAnswer = jest.fn();
beforeEach(() => onAnswer.mockClear());

const ask = (type: string, fields: object = {}): QuestionDefinition => ({
  id: 7,
  name: '',
  type,
  text: 'Pulse?',
  ...fields,
});

/** The positions of the buttons that are drawn as chosen. */
const chosen = () =>
  [...document.querySelectorAll<HTMLElement>('[aria-checked="true"]')].map(({dataset}) => dataset.testid);

// "constructor" is a key that plain objects inherit, so a careless lookup of the type would find a
// function there. "calculatedNumber" is a known type whose view is null.
test.each(['countdownTimer', 'constructor', '', 'calculatedNumber'])(
  'a question of the type "%s" shows nothing and breaks nothing',
  (type) => {
    show(<Question question={ask(type)} answer={null} onAnswer={onAnswer} />);
    expect(pageText()).toBe('');
  },
);

// The stored answer stays the same during both presses. With a stored yes, the press on yes
// reports nothing and the press on no reports false; with null, both presses report.
test.each([
  [null, [], [true, false]],
  [{answer: true}, ['question-7-0'], [false]],
  [{answer: false}, ['question-7-1'], [true]],
])('yes or no, answered %j: the other answer is one press away', async (answer, marked, reported) => {
  const question = ask('boolean');
  show(<Question question={question} answer={answer} onAnswer={onAnswer} />);
  expect(chosen()).toEqual(marked);
  await pressTestId('question-7-0');
  await pressTestId('question-7-1');
  expect(onAnswer.mock.calls.map(([asked, value]) => [asked, value])).toEqual(
    reported.map((value) => [question, value]),
  );
});

test('the warning of a yes goes with it', () => {
  const question = ask('booleanWithWarn', {warningText: 'Call the team'});
  const shown = [null, {answer: true, warning: true}, {answer: false, warning: false}].map((answer) => {
    show(<Question question={question} answer={answer} onAnswer={onAnswer} />);
    return pageText().includes('Call the team');
  });
  expect(shown).toEqual([false, true, false]);
});

test('a no asks for its reasons, which stand under it in the order of the list', async () => {
  const question = ask('booleanWithModal', {
    noText: 'Not done',
    options: [{text: 'Acute CHF'}, {text: 'Liver Failure'}, {text: 'Renal Failure'}],
  });
  // Without indexes the answer is undefined, as for a question nobody has answered. An empty array
  // would already count as a no.
  const shown = (selectedIndexes?: number[]) => (
    <LayerHost>
      <Question
        question={question}
        answer={selectedIndexes && {answer: false, selectedIndexes}}
        onAnswer={onAnswer}
      />
    </LayerHost>
  );
  show(shown());
  await pressTestId('question-7-1');
  await pressTestId('question-7-reason-1');
  // The no alone reports an empty list of reasons. The reason then gives [1].
  expect(onAnswer.mock.calls.map(([, value]) => value)).toEqual([[], [1]]);
  show(shown([2, 0]));
  expect(pageText()).toMatch(/Acute CHF.*Renal Failure/);
});

test('an earlier choice begins with the edited entry and gives a new one', async () => {
  const question = ask('radioMultiChoice', {options: [{text: 'No'}, {text: 'Yes'}]});
  const history = [{value: 1}, {value: 0}];
  // The edited entry has the value 0 and the other one has 1, so the mark on position 0 shows
  // which entry was used. After the press the mark moves although the props stay the same: the
  // view holds this choice itself.
  show(<Question question={question} answer={{history}} edited={history[1]} onAnswer={onAnswer} />);
  expect(chosen()).toEqual(['question-7-0']);
  await pressTestId('question-7-1');
  expect(chosen()).toEqual(['question-7-1']);
  expect(onAnswer.mock.calls[0][1]).toEqual({value: 1, text: 'Pulse?', time: expect.any(String)});
});

test('an answer draws its own question again, and no other one', async () => {
  const drawn: number[] = [];
  const questions = [1, 2].map((id) => ({
    ...ask('boolean'),
    id,
    // The getter notes the id whenever a view reads the text, which shows that the question was
    // drawn. Pass these objects on as they are: a spread copy would read the text once and lose
    // the getter.
    get text() {
      drawn.push(id);
      return 'Pulse?';
    },
  }));
  show(<Form questions={questions} />);
  // The first drawing reads the texts of both questions, so the notes are emptied before the press
  // that counts.
  drawn.length = 0;
  await pressTestId('question-2-0');
  expect(chosen()).toEqual(['question-2-0']);
  expect(new Set(drawn)).toEqual(new Set([2]));
});

function Form({questions}: {questions: QuestionDefinition[]}) {
  const [answers, setAnswers] = useState<Record<number, object>>({});
  // The callback must stay the same function between drawings. A new one each time would change
  // the props of all questions, and the one without a new answer could be drawn again too. The
  // update from `before` keeps the other answers without needing them as a dependency.
  const store = useCallback(
    ({id}: QuestionDefinition, answer: unknown) => setAnswers((before) => ({...before, [id]: {answer}})),
    [],
  );
  return questions.map((question) => (
    <Question key={question.id} question={question} answer={answers[question.id]} onAnswer={store} />
  ));
}
