/*
 * Tests what usableProtocol makes of a hospital's protocol for sepsis or stroke. Each case copies
 * the server's usual protocol, alters the copy with a small callback and hands it over. It is then
 * refused with undefined, used although the log names a lack, or used without changes. The last
 * table is about the flags in custom, which are replaced by the usual ones where they can't serve.
 */
import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {Logger} from '@/core/logger';

import {CareScenarioIds} from './constants';
import {usableProtocol} from './pathwayProtocols';
import type {ProtocolDefinition, QuestionDefinition} from './types';

const {SEPSISID: SEPSIS, STROKEID: STROKE} = CareScenarioIds;
/**
 * Both the base of each changed copy and, for the flags, the expected result, so no case may alter
 * these objects.
 */
const protocols = {[SEPSIS]: sepsisProtocol, [STROKE]: strokeProtocol};

/**
 * Looser than the real definition, so that a case can put in options and flags of the wrong shape.
 */
type Draft = {custom: any; steps: {text: string; questions: (QuestionDefinition & {options?: any[]})[]}[]};

/** A hospital's protocol that is the usual one but for this. */
function changed(pathway: keyof typeof protocols, change: (draft: Draft) => unknown): any {
  // A deep copy, because the callbacks change nested steps and questions in place. With a shallow
  // one, a question removed in one case would be missing in the next.
  const draft = JSON.parse(JSON.stringify(protocols[pathway])) as Draft;
  // What the callback returns is ignored, so an assignment, a delete or a pop will do as a
  // one-line change.
  change(draft);
  return draft;
}

/**
 * Looks through all steps, so a case needn't know where a question stands. The name has to exist,
 * or the change fails on undefined.
 */
const find = ({steps}: Draft, name: string) =>
  steps.flatMap(({questions}) => questions).find((question) => question.name === name)!;
/**
 * Removes the question from whichever step has it. A name that no step has leaves the draft as it
 * was.
 */
const without = (name: string) => (draft: Draft) =>
  draft.steps.forEach((step) => {
    step.questions = step.questions.filter((question) => question.name !== name);
  });

type Case = [string, keyof typeof protocols, (draft: Draft) => unknown, string];
/**
 * Lacks that make a protocol unusable. The last entry of each case is the wording expected in the
 * log. Criteria for exclusion count as lacking not only when they are gone, but also when their
 * list is empty, their type only allows ticking, or their page index is [1].
 */
const REFUSED: Case[] = [
  ['no time window', STROKE, without('StrokeLastedLessThan'), 'the time window'],
  ['no criteria for inclusion', STROKE, without('InclusionCriteria'), 'the criteria for inclusion'],
  ['no criteria for exclusion', STROKE, without('ExclusionCriteria'), 'the criteria for exclusion'],
  [
    'an empty list of them',
    STROKE,
    (draft) => (find(draft, 'ExclusionCriteria').options = []),
    'the criteria for exclusion',
  ],
  [
    'such criteria that are only ticked, met or not',
    STROKE,
    (draft) => (find(draft, 'ExclusionCriteria').type = 'modalCheckBoxList'),
    'the criteria for exclusion',
  ],
  [
    'such criteria where nobody is asked for them',
    STROKE,
    (draft) => (find(draft, 'ExclusionCriteria').PageIndex = [1]),
    'the criteria for exclusion',
  ],
  ['nothing', SEPSIS, (draft) => (draft.steps = []), 'the four criteria of SIRS'],
  [
    'odd types',
    SEPSIS,
    (draft) => (draft.steps = [1, null, {questions: 'many'}, {}] as never),
    'the four criteria of SIRS',
  ],
];
/**
 * Lacks that are logged while the protocol stays in use. The difference can be one of degree:
 * without HeartRate three criteria of SIRS are left and sepsis goes on, whereas with none it is
 * refused, under the same wording.
 */
const USED: Case[] = [
  ['no later time window', STROKE, without('StrokeLastedBetween'), 'the later time window'],
  [
    'a choice without points',
    STROKE,
    (draft) => delete find(draft, 'PreGaze').options![1].score,
    'the points of the first NIH scale',
  ],
  ['no orders', STROKE, ({steps}) => (steps[2]!.questions = []), 'an order'],
  ['a step less', STROKE, ({steps}) => steps.pop(), 'the points of the second NIH scale'],
  [
    'a question that nobody can answer where treatment waits for it',
    STROKE,
    ({steps}) => steps[3]!.questions.push({id: 9, name: 'New', type: 'hologram', PageIndex: 1}),
    'an answer to each question',
  ],
  ['three criteria of SIRS', SEPSIS, without('HeartRate'), 'the four criteria of SIRS'],
  ['no time zero', SEPSIS, without('TimeZeroTimer'), 'time zero'],
  ['no lactate', SEPSIS, without('LactateSevere'), 'the lactate'],
];

test.each([
  ...REFUSED.map((one) => ['refused', ...one] as const),
  ...USED.map((one) => ['used', ...one] as const),
])('%s: a protocol with %s. The log names what it lacks', (becomes, _what, pathway, change, missing) => {
  const log = jest.spyOn(Logger, 'logError').mockImplementation(() => {});
  const given = changed(pathway, change);
  // Compared by content, so the result may be a copy, but whatever was lacking must not have been
  // filled in.
  expect(usableProtocol(pathway, given)).toEqual(becomes === 'used' ? given : undefined);
  // All logged calls are joined into one text, and the lack may stand anywhere after the word
  // lacks on its line, so further lacks may be named before it.
  expect(log.mock.calls.join()).toMatch(new RegExp(`lacks .*${missing}`));
  // Without this the next case would get the same spy, with the calls of this one still in it.
  log.mockRestore();
});

// Differences that a hospital may have: an optional question left out, one more under a new id,
// other wording, or another type that still serves. The criteria for exclusion may thus be a
// criteriaAdditionalModal, though not a modalCheckBoxList.
test.each<[string, keyof typeof protocols, (draft: Draft) => unknown]>([
  ['as usual', SEPSIS, () => undefined],
  ['as usual', STROKE, () => undefined],
  ['without what is optional', STROKE, without('NeurologistConsult')],
  ['with more to ask', STROKE, ({steps}) => steps[3]!.questions.push({...steps[0]!.questions[0]!, id: 9})],
  [
    'with further criteria',
    STROKE,
    (draft) => (find(draft, 'ExclusionCriteria').type = 'criteriaAdditionalModal'),
  ],
  [
    'that warns of the time',
    STROKE,
    (draft) => (find(draft, 'StrokeLastedLessThan').type = 'booleanWithWarn'),
  ],
  ['in other words', STROKE, (draft) => (find(draft, 'ExclusionCriteria').text = 'Bleeding?')],
])('a protocol %s is used as it is', (_what, pathway, change) => {
  const given = changed(pathway, change);
  expect(usableProtocol(pathway, given)).toEqual(given);
});

// Flags are judged by content, not just by presence: a list of one state, counts given as texts
// and five zeros are replaced just like a custom that is missing altogether.
test.each<[string, keyof typeof protocols, unknown]>([
  ['none', STROKE, undefined],
  [
    'a list that is too short, and one of texts',
    SEPSIS,
    {buttonStates: [1], completionCounts: ['0', '', '', '']},
  ],
  ['every step locked', STROKE, {buttonStates: [0, 0, 0, 0, 0], treatmentMessage: null}],
])('missing flags are filled in: %s', (_what, pathway, custom) => {
  const {custom: filled} = usableProtocol(
    pathway,
    changed(pathway, (draft) => (draft.custom = custom)),
  ) as ProtocolDefinition;
  expect(filled).toEqual(protocols[pathway].custom);
});
