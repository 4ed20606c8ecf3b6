/*
 * Checks the table of actions against short sentences, which a helper turns into views by looking
 * for certain words.
 */
import {teamActions, type TeamView} from './actions';

/**
 * A leader has no word of their own: without 'watcher' the user leads. The owner counts as a
 * member too.
 */
const view = (words: string): TeamView => ({
  isCode: words.includes('code'),
  isWatched: words.includes('watcher'),
  isOwner: words.includes('the owner'),
  isMember: /the owner|a member/.test(words),
  isAsking: words.includes('asks'),
});

test.each([
  ['watcher sees the owner', ['take']],
  ['watcher sees a member', ['remove']],
  ['watcher sees somebody', ['add']],
  ['watcher sees the owner of a code', []],
  ['watcher sees a member of a code who asks', []],
  ['watcher sees somebody beside a code', ['add']],
  ['leader sees a member', ['ask', 'remove']],
  ['leader sees somebody', ['add', 'addAndAsk']],
  ['leader sees a member of a code', ['remove']],
  ['leader sees a member of a code who asks', ['handoff', 'remove']],
  ['leader sees somebody beside a code', ['add']],
  ['leader is the owner of a code', []],
])('a %s: %j', (words, actions) => {
  // isOff is expected only along with 'ask'; in the other cases the spread of false adds nothing.
  expect(teamActions(view(words))).toEqual({actions, ...(actions.includes('ask') && {isOff: false})});
});

test('the owner sees what can be done with others, but not with oneself', () => {
  expect(teamActions(view('leader is the owner'))).toEqual({actions: ['ask', 'remove'], isOff: true});
});
