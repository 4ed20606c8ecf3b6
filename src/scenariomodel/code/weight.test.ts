/*
 * Plays a child's code through a test store: weights are entered, struck out and restored, and
 * `follows` takes the dosing weight, the epinephrine result and the tape colour after a step. The
 * snapshot for 12 kg is the yardstick for the later ones.
 */
import {getDosingWeight, medTimerDose} from '@/protocols';
import {createAppStore} from '@/shell/testing';

import {EventDocumentSelectors, type DocumentEntry} from '../document';
import {Questions} from '../keys';

beforeEach(() => jest.useFakeTimers({now: new Date('2024-03-05T16:00:00Z'), doNotFake: ['queueMicrotask']}));
afterEach(() => jest.useRealTimers());

test('a child is dosed by the latest weight that nobody has struck out', () => {
  const {operations, getState} = createAppStore();
  operations.create({typeId: 3, ownerId: 0});
  operations.choosePediatric();
  const code = () => getState().scenario;
  // The fake clock moves on a second first, so that the entries are made at different times.
  const enter = (answer: string) => {
    jest.advanceTimersByTime(1000);
    operations.enterWeight({answer, estimatedWeight: true});
  };
  const rows = (): DocumentEntry[] =>
    JSON.parse(EventDocumentSelectors.getSectionData()(code(), 'Initial Assessment')!).filter(
      ({id}: DocumentEntry) => String(id).startsWith('1000-'),
    );
  const strikeOut = (answer: string) =>
    operations.handleDeleteEntry(rows().find((row) => row.answer === answer) as never);
  const follows = () => [
    getDosingWeight(code().answers),
    medTimerDose(Questions.EPINEPHRINE, code()).calcResult,
    code().custom.PALS_TAPE_COLOR,
  ];

  // Taken before there is any weight. Once both are struck out, only the weight and the dose are
  // compared with it, not the colour.
  const none = follows();
  enter('12');
  const [ofTwelve, twelve] = [follows(), rows()[0]!];
  enter('21');
  expect(follows()).not.toEqual(ofTwelve);
  strikeOut('21 KG');
  expect(follows()).toEqual(ofTwelve);
  strikeOut('12 KG');
  expect(follows().slice(0, 2)).toEqual(none.slice(0, 2));
  operations.handleRestoreEntry({id: twelve.id!});
  expect(follows()).toEqual(ofTwelve);

  // Entering 12 again adds a third row; the struck-out first one stays as it is.
  strikeOut('12 KG');
  enter('12');
  expect(follows()).toEqual(ofTwelve);
  expect(rows().map(({answer, deleted}) => [answer, Boolean(deleted)])).toEqual([
    ['12 KG', true],
    ['21 KG', true],
    ['12 KG', false],
  ]);
});
