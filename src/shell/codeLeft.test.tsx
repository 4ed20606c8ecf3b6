/*
 * Checks which duration is shown for a code whose timer was started and never stopped. Each row
 * sets who looks, who is connected and when the event was last seen, and puts the same scenario
 * into a fresh store. The duration is then read from the document, the running clock, the totals
 * and, after the event has been left, the card in the list.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {setDisableActiveTab, setEventSeenAt} from '@/core/app/setters';
import {EventCard} from '@/eventlists/screens/EventCard';
import {CodeTime} from '@/frame/CodeTime';
import {readableDocument} from '@/scenariomodel/document/sharing';
import {at, codeBlue, record} from '@/scenariomodel/testing/code';
import {pageText, show} from '@/ui/testPage';
import {SectionEntries} from '@/workspace/document/SectionEntries';

import {createAppStore} from './testing';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const [ANN, BOB] = [7, 8];

// The page is emptied while the fake clock is still in force, so that components can clear the
// timers they have set on it.
afterEach(() => {
  show(null);
  jest.useRealTimers();
});

// The column time holds for the open event, and listed for its card. They differ in the last two
// rows: the open event runs on, while the card stops at the last entry.
test.each<[who: string, user: number, connected: number[], seen: string, time: string, listed: string]>([
  ['its team once the owner is gone', BOB, [BOB], '11:59:00', '0m:10s', '0m:10s'],
  ['its team, who may lack entries', BOB, [], '10:30:00', '2h:00m', '2h:00m'],
  ['its team while the owner is connected', BOB, [ANN, BOB], '11:59:00', '2h:00m', '0m:10s'],
  ['whoever leads it', ANN, [], '11:59:00', '2h:00m', '0m:10s'],
])(
  'how long a code without further entries takes, as seen by %s',
  (_, user, connected, seen, time, listed) => {
    // The code starts at 10:00:00 and its last entry is from 10:00:10. Counted up to now that
    // makes 2h:00m, and up to the last entry 0m:10s.
    jest.useFakeTimers({now: Date.parse(at('12:00:00'))});
    const phone = createAppStore();
    phone.operations.setUserInfo(user, 'Ann', 'Lee', '', 'RN');
    phone.operations.setUserLoggedIn(true);
    const scenario = {
      ...codeBlue({
        103: record(103, 'multiTotalTimer', {history: [{answer: 'start', time: at('10:00:00')}]}),
        EVENT_COMMENTS: [{text: 'IV is in', time: at('10:00:10')}],
      }),
      ...{patient_scenario_id: 'a', serverId: 1, ownerId: ANN, custom: {CB_MODE: 2}},
    };
    const entry = {status: 'active', owner_id: ANN, created_on: at('10:00:00'), scenario, seenAt: at(seen)};
    phone.dispatch({type: 'SET_EVENT_ACTIVE', payload: [entry]});
    phone.dispatch({type: 'SET_SCENARIO', payload: scenario});
    phone.dispatch(setEventSeenAt(at(seen)));
    phone.dispatch(setDisableActiveTab(user !== ANN));
    phone.dispatch({type: 'SET_SOCKET_OPEN', payload: connected.length > 0});
    phone.dispatch({type: 'SET_SOCKET_USERS', payload: connected});
    const textOf = (element: React.ReactNode) => {
      show(<Provider store={phone.store as never}>{element}</Provider>);
      // Runs the timers that are due at once, without moving the clock, which would change the
      // durations.
      act(() => void jest.advanceTimersByTime(0));
      return pageText();
    };
    const totals = readableDocument(scenario).flatMap(({data}) => data);
    expect(totals.find(({id}) => id === 'totals103')?.answer).toBe(time);
    expect(textOf(<CodeTime />)).toContain(time);
    expect(textOf(<SectionEntries title="Totals" onAction={jest.fn()} />)).toContain(time);
    // Takes the components down before the event they show is reset.
    show(null);
    phone.operations.resetScenario(); // the list is seen by whoever has left the event
    expect(textOf(<EventCard entry={entry} />)).toContain(listed);
  },
);
