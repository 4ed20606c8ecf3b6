/** Who types a value while something comes in between has entered nothing yet, and goes on where they were. */
import {act} from 'react';

import {showDialog} from '@/platform/dialogs';
import {LayerHost} from '@/ui/LayerHost';
import {leaveField, press, pressTestId, show, type} from '@/ui/testPage';

import {onAnswer, questionOf, Screen} from './testScreen';

jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const weight = {id: 4121, name: 'PatientWeight', type: 'freeTextNumber', text: 'Patient Weight in Kg'};
const provider = {id: 2168, name: '', type: 'freeTextString', text: 'Provider Notified', firstOne: true};
const otherSite = {
  start: {answer: true, subAnswers: {3: [{0: {value: 3}}]}},
  opens: ['Arterial #1: Other', 'Site: Other'],
};
const newTube = {
  start: {answer: true, subAnswers: [{0: {value: 4}, 1: {value: 7}, 2: {value: 1}, 3: {value: 1}}]},
  opens: ['LMA #1'],
  inputs: {weight: 0},
};

interface Kind {
  start?: object;
  inputs?: object;
  /** The buttons that lead to the field. */
  opens?: string[];
  /** What was typed into another field before. */
  before?: [field: string, text: string];
  /** The button that stores it; most fields only have to be left. */
  saves?: string;
}

const kinds: [string, object, string, string, Kind?][] = [
  ['a dose', questionOf(40600), 'first', '1000'],
  ['the second half of a blood pressure', questionOf(41102), 'second', '80', {before: ['first', '120']}],
  ['a pacemaker', questionOf(40905), 'tPacing-02', '80', {before: ['tPacing-01', '70']}],
  ['a note on a pupil', questionOf(41147), '', 'oval'],
  ['another site', questionOf(400), 'group-0-text', 'Foot', otherSite],
  ['a reading of an airway', questionOf(401), 'group-4-4', '35', newTube],
  ['the weight of a child', questionOf(1000, true), 'weight', '12.5', {saves: 'continue'}],
  ['the weight for a bolus', weight, '', '154'],
  ['a name', provider, '', 'Dr. Hale'],
];

const field = () => document.activeElement as HTMLInputElement;

test.each(kinds)('%s', async (_name, question, part, text, kind = {}) => {
  const {id} = question as {id: number};
  const testIdOf = (name: string) => ['question', id, name].filter((each) => each !== '').join('-');
  const open = async () => {
    show(
      <LayerHost>
        <Screen question={question as never} start={kind.start} inputs={kind.inputs as never} />
      </LayerHost>,
    );
    for (const name of kind.opens ?? []) await press(name);
  };
  const interruptions = {
    async alert() {
      act(() => showDialog('Epinephrine is due', '', [{text: 'OK'}]));
      await press('OK');
    },
    /** The end of a cycle, the lock. */
    anotherScreen: open,
    async anotherApp() {
      for (const event of ['focusout', 'focusin'])
        await act(async () => void field().dispatchEvent(new FocusEvent(event, {bubbles: true})));
    },
  };

  for (const interrupt of Object.values(interruptions)) {
    await open();
    onAnswer.mockClear();
    if (kind.before) await type(testIdOf(kind.before[0]), kind.before[1]);
    for (let length = 1; length <= text.length; length++) {
      await type(testIdOf(part), text.slice(0, length));
      await interrupt();
      expect(onAnswer).not.toHaveBeenCalled();
    }
    await act(async () => document.querySelector<HTMLElement>(`[data-testid="${testIdOf(part)}"]`)!.focus());
    expect(field().value).toBe(text);
    if (kind.saves) await pressTestId(testIdOf(kind.saves));
    else await leaveField();
    expect(onAnswer).toHaveBeenCalledTimes(1);
    expect(JSON.stringify(onAnswer.mock.lastCall)).toContain(id === 4121 ? '154' : text);
  }
});
