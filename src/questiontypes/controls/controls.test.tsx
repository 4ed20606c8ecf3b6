/*
 * Tests two controls through what a user does: presses by test id, and then the calls and the
 * visible text. The stepper must ignore a minus at zero, except beside an AED. The table of
 * readings must open, pass on the pressed reading and close.
 */
import {pageText, pressTestId, show} from '@/ui/testPage';

import {DoseStepper} from './DoseStepper';
import {EarlierReadings} from './EarlierReadings';

// The icons draw nothing, so they add nothing to the page's text.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

// Both buttons are pressed in each case. The expected list holds the presses that got through.
test.each([
  [0, false, ['plus']],
  [1, false, ['minus', 'plus']],
  [0, true, ['minus', 'plus']],
])('a count of %i, beside an AED: %s', async (doseCount, isAED, expected) => {
  const pressed: string[] = [];
  show(
    <DoseStepper
      textName="Shocks"
      testID="shocks"
      doseCount={doseCount}
      isAED={isAED}
      minusFunc={() => pressed.push('minus')}
      plusFunc={() => pressed.push('plus')}
    />,
  );
  await pressTestId('shocks-minus');
  await pressTestId('shocks-plus');
  expect(pressed).toEqual(expected);
});

test('another reading is chosen out of a table, newest first, which closes', async () => {
  // Given oldest first. The table turns them round, so row 0 is `readings[1]`.
  const readings = [
    {at: '2024-12-17T21:35:00Z', value: 13.1},
    {at: '2024-12-18T15:05:00Z', value: 8},
  ];
  const onChoose = jest.fn();
  show(
    <EarlierReadings
      question={{id: 7, name: '', type: 'triQuestionPending', text: 'WBC'}}
      readings={readings}
      chosen={readings[0]}
      placeholder="No Lab Selected"
      timeOf={({at}) => at}
      linesOf={({value}) => [String(value)]}
      isWorrying={({value}) => value > 12}
      isChosen={(reading) => reading === readings[0]}
      onChoose={onChoose}
    />,
  );
  expect(pageText()).toBe('Dec 17, 2024 15:35');
  await pressTestId('question-7-readings');
  // The texts follow each other without spaces: "Dec 18, 2024 9:05" and its value "8", then "Dec
  // 17, 2024 15:35" and "13.1". The times are six hours behind the stored UTC.
  expect(pageText()).toBe('Dec 17, 2024 15:35TimeValueDec 18, 2024 9:058Dec 17, 2024 15:3513.1');
  await pressTestId('question-7-reading-0');
  expect(onChoose).toHaveBeenCalledWith(readings[1]);
  expect(pageText()).toBe('Dec 17, 2024 15:35');
});
