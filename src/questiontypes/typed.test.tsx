import {pressTestId, show, type} from '@/ui/testPage';

import {Question} from './Question';

const onAnswer = jest.fn();
const reported = () => onAnswer.mock.calls.map(([, value]) => value);
beforeEach(() => onAnswer.mockClear());

describe("a child's weight", () => {
  const question = {id: 1000, name: 'PALSWeight', type: 'weightAndType', text: 'Weight'};

  test('is reported by "Continue" as it was typed, once it is a weight', async () => {
    show(<Question question={question} answer={null} onAnswer={onAnswer} />);
    for (const text of ['', '0', '1 25', '12.5']) {
      await type('question-1000-weight', text);
      await pressTestId('question-1000-continue');
    }
    await pressTestId('question-1000-0');
    await pressTestId('question-1000-continue');
    expect(reported()).toEqual([
      {answer: '12.5', estimatedWeight: false},
      {answer: '12.5', estimatedWeight: true},
    ]);
  });

  test('that is stored can be confirmed without typing it again', async () => {
    show(<Question question={question} answer={{answer: '12.50'}} estimated onAnswer={onAnswer} />);
    await pressTestId('question-1000-continue');
    expect(reported()).toEqual([{answer: '12.50', estimatedWeight: true}]);
  });
});
