/*
 * Strikes out one row of an airway or line answer by its id and checks what answersThatStand
 * leaves of it.
 */
import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import {answersThatStand} from './standing';

const time = at('10:02:00');
const tube = {0: {value: 3, time}};

// An emptied place stays as an empty object, so that places keep their numbers. The old single
// airway has no list, so its whole record drops out.
test.each<[what: string, type: string, subAnswers: unknown, row: string, left: unknown]>([
  [
    'the one airway of an old event',
    'airwayAccess',
    {time, 0: 3},
    '401-Airway: Endotracheal Tube',
    undefined,
  ],
  ['an airway after an empty place', 'airwayAccess', [null, tube], '401-1-2', [null, {}]],
  [
    'what older phones showed as one entry',
    'airwayAccess',
    [{...tube, 3: {value: 1, time: at('10:02:50'), user: bob}}],
    '401-0-2',
    [{}],
  ],
  ['a line after an empty place', 'ivaccess', {0: [null, tube]}, '400-0-1-2', {0: [null, {}]}],
])('%s can be struck out', (_what, type, subAnswers, row, left) => {
  // In 400-0-1-2 the question is 400, then come kind 0 and site 1.
  const id = Number(row.split('-')[0]);
  const answers = {...twoCycles, [id]: record(id, type, {answer: true, subAnswers})};
  const code = codeBlue({...answers, EVENT_DOC_DELETED_ENTRIES: {[row]: {user: ann}}});
  expect(answersThatStand(code)[id]?.subAnswers).toEqual(left);
});
