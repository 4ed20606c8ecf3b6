/*
 * Drives the socket client with a fake connection and fake timers, so that the test plays the
 * server, the network and the clock. `setUp` records the connections the client asks for, and
 * `last()` gives the newest. Texts that wait go out only when the five-second timer runs, and it
 * starts once the server accepts the token or by `startTimer`; so many tests call `accept()` and
 * then `tick()`. Some ping tests also move the system time, to part the clock from the timers.
 */
import {createSocketClient, type Connection, type SocketHandlers} from './client';

/** A connection whose server is the test. */
class FakeConnection implements Connection {
  readyState = 0;
  sent: string[] = [];
  failing = false;
  onopen: Connection['onopen'] = null;
  onmessage: Connection['onmessage'] = null;
  onclose: Connection['onclose'] = null;
  onerror: Connection['onerror'] = null;

  send(text: string) {
    if (this.failing) throw new Error('broken pipe');
    this.sent.push(text);
  }
  /**
   * Reports no end by itself. `onclose` comes only with `drop()`, so a test can let it arrive
   * late, after a new connection has taken over.
   */
  close() {
    this.readyState = 2;
  }
  open() {
    this.readyState = 1;
    this.onopen?.({});
  }
  accept() {
    this.open();
    this.onmessage?.({data: '{"type":"AUTH_OK"}'});
  }
  drop() {
    this.readyState = 3;
    this.onclose?.({code: 1006});
  }
}

function setUp(handlers: SocketHandlers = {}) {
  const connections: FakeConnection[] = [];
  const client = createSocketClient(() => {
    const connection = new FakeConnection();
    connections.push(connection);
    return connection;
  });
  const connect = (token = 'first') => client.sockConnect('ws://host/morsock', token, handlers);
  return {client, connections, connect, last: () => connections[connections.length - 1]!};
}

const tick = () => jest.advanceTimersByTime(5000);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the token goes first, and what waited follows in order once the server has accepted it', () => {
  const {client, connect, last} = setUp();
  client.sockSend('one');
  connect();
  last().open();
  client.sockSend('at once');
  // Sends nothing yet: connecting stopped the timer until the token is accepted. 'at once' got
  // through because sending directly needs an open connection, not an accepted one.
  tick();
  expect(client.isAuthorized()).toBe(false);
  expect(last().sent).toEqual(['{"token":"first"}', 'at once']);

  last().onmessage?.({data: '{"type":"AUTH_OK"}'});
  expect(client.isAuthorized()).toBe(true);
  tick();
  expect(last().sent.slice(2)).toEqual(['one']);
});

test('a lost connection comes back by itself with the newest token', () => {
  const onAuthorized = jest.fn();
  const {client, connections, connect, last} = setUp({onAuthorized});
  connect();
  last().accept();
  connect('second'); // keeps the open connection
  expect(connections).toHaveLength(1);

  // The timer keeps running after this loss, so the next tick connects with the token remembered
  // from the second call.
  last().drop();
  client.sockSend('written while away');
  tick();
  expect(connections).toHaveLength(2);
  last().accept();
  tick();
  expect(last().sent).toEqual(['{"token":"second"}', 'written while away']);
  expect(onAuthorized).toHaveBeenCalledTimes(2);
});

test('an attempt that fails before the token is accepted is not repeated until the timer starts anew', () => {
  const {client, connections, connect, last} = setUp();
  connect();
  // No timer runs at this point: `connect` stopped it, and the token was never accepted.
  last().drop();
  tick();
  expect(connections).toHaveLength(1);
  client.startTimer();
  tick();
  expect(connections).toHaveLength(2);
});

test.each([
  ['is never made', () => undefined],
  ['is made, but not accepted', (connection: FakeConnection) => connection.open()],
])('a connection that %s counts as lost after half a minute', (_what, becomes) => {
  const onClose = jest.fn();
  const {connect, last} = setUp({onClose});
  connect();
  becomes(last());
  jest.advanceTimersByTime(25_000);
  expect(onClose).not.toHaveBeenCalled();
  // At 30 seconds the client gives up and reports the end itself. Nothing tries again afterwards,
  // so one report is all that comes.
  jest.advanceTimersByTime(300_000);
  expect(last().readyState).toBe(2);
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('what fails to go out keeps its place', () => {
  const {client, connect, last} = setUp();
  ['one', 'two', 'three'].forEach((text) => client.sockSend(text));
  connect();
  last().accept();
  // Only 'two' can fail. It must go back to the head of the queue and hold up 'three', or the
  // order would break.
  last().send = function (this: FakeConnection, text) {
    if (text === 'two' && this.failing) throw new Error('broken pipe');
    this.sent.push(text);
  };
  last().failing = true;
  tick();
  expect(last().sent.slice(1)).toEqual(['one']);
  last().failing = false;
  tick();
  expect(last().sent.slice(1)).toEqual(['one', 'two', 'three']);
});

test('an older text on the same topic never follows a newer one', () => {
  const {client, connect, last} = setUp();
  client.sockSend('event 7, first dose', 'update 7');
  client.sockSend('event 8', 'update 8');
  connect();
  last().accept();
  // Goes out at once and removes the waiting text on the same topic. Otherwise the next tick would
  // send the first dose after the second.
  client.sockSend('event 7, second dose', 'update 7');
  tick();
  expect(last().sent.slice(1)).toEqual(['event 7, second dose', 'event 8']);
});

test('a replaced connection is closed, and its end says nothing about the new one', () => {
  const onClose = jest.fn();
  const {client, connections, connect, last} = setUp({onClose});
  connect();
  connect('second');
  expect(connections[0]!.readyState).toBe(2);
  last().accept();
  connections[0]!.drop();
  expect(onClose).not.toHaveBeenCalled();
  expect(client.isAuthorized()).toBe(true);
  last().drop();
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('a connection from before a loss of the network counts as lost, though it looks open', () => {
  const onClose = jest.fn();
  const {client, connections, connect, last} = setUp({onClose});
  client.sockRenew();
  connect();
  client.sockRenew(); // still connecting: it is new enough
  expect(connections).toHaveLength(1);
  last().accept();
  client.sockRenew();
  expect(connections).toHaveLength(2);
  // The end was already reported when the client gave this connection up; its own late report must
  // not count again.
  connections[0]!.drop();
  expect(onClose).toHaveBeenCalledTimes(1);
  last().accept();
  expect(client.isAuthorized()).toBe(true);
});

describe('a server that pings no more has lost this phone', () => {
  const PING = {data: '{"type":"PING"}'};
  const MINUTE = 60_000;
  function pinged() {
    const phone = setUp();
    phone.connect();
    phone.last().accept();
    // Pings 30 seconds apart teach a pace of six ticks, 30,000 ms. Three missed ones make a limit
    // of 90 seconds, above the least of 60. On return the last ping is already 30 seconds old.
    for (let ping = 0; ping < 4; ping++) {
      phone.last().onmessage?.(PING);
      jest.advanceTimersByTime(MINUTE / 2);
    }
    return phone;
  }

  test('after three pings have stayed away, also on a connection that never had any', () => {
    const {connections, last} = pinged();
    jest.advanceTimersByTime(55_000);
    expect(connections).toHaveLength(1);
    jest.advanceTimersByTime(10_000);
    expect(connections).toHaveLength(2);
    last().accept();
    // Without a ping on the new connection, its silence counts from its start, against the pace
    // learned before.
    jest.advanceTimersByTime(80_000);
    expect(connections).toHaveLength(2);
    jest.advanceTimersByTime(20_000);
    expect(connections).toHaveLength(3);
  });

  test('also when the phone has slept in between', () => {
    const {connections, last} = pinged();
    jest.setSystemTime(Date.now() + 14 * MINUTE);
    // By the clock this gap is over 14 minutes and would raise the limit to more than 40. Counted
    // in ticks it is still 30 seconds, so the limit stays at 90.
    last().onmessage?.(PING); // had waited
    jest.advanceTimersByTime(MINUTE);
    expect(connections).toHaveLength(1);
    jest.advanceTimersByTime(40_000);
    expect(connections).toHaveLength(2);
  });

  test('also when the clock was set back', () => {
    const {connections} = pinged();
    // The last ping now lies almost an hour ahead. The distance counts without its sign, so the
    // first tick already takes the connection for lost.
    jest.setSystemTime(Date.now() - 60 * MINUTE);
    jest.advanceTimersByTime(100_000);
    expect(connections).toHaveLength(2);
  });

  test('and a connection that ended while the phone slept comes back', () => {
    const {connections, last} = pinged();
    jest.setSystemTime(Date.now() + 14 * MINUTE);
    // The silence is too long by the clock as well, but only an open connection can be renewed, so
    // the tick must go on to connect.
    last().drop();
    tick();
    expect(connections).toHaveLength(2);
  });

  test('but not where it pings all phones at once and rarely, soon after this one came', () => {
    const {connections, connect, last} = setUp();
    connect();
    last().accept();
    // These ten seconds before the first ping must not count as a pace: the limit would be 60
    // seconds, and the gaps of 90 would look like a loss.
    jest.advanceTimersByTime(10_000);
    for (let ping = 0; ping < 4; ping++) {
      last().onmessage?.(PING);
      jest.advanceTimersByTime(1.5 * MINUTE);
    }
    expect(connections).toHaveLength(1);
  });

  test('but not where it has never pinged', () => {
    const {connections, connect, last} = setUp();
    connect();
    last().accept();
    jest.advanceTimersByTime(10 * MINUTE);
    expect(connections).toHaveLength(1);
  });
});

test('texts that are no authorisation reply are handed on, unreadable ones too', () => {
  const onMessage = jest.fn();
  const {connect, last} = setUp({onMessage});
  connect();
  last().open();
  last().onmessage?.({data: 'no json'});
  last().onmessage?.({data: '{"type":"PING"}'});
  expect(onMessage.mock.calls.map(([event]) => event.data)).toEqual(['no json', '{"type":"PING"}']);
});

test('a closed client stays closed, also when it was still connecting', () => {
  const {client, connections, connect, last} = setUp();
  connect();
  client.sockClose();
  expect(last().readyState).toBe(2);
  connect();
  last().accept();
  client.sockClose();
  tick();
  expect(connections).toHaveLength(2);
});

test('a phone that opens a connection after it was closed leaves it at once, without a token', () => {
  const onOpen = jest.fn();
  const {client, connections, connect, last} = setUp({onOpen});
  connect();
  client.sockClose();
  // `sockClose` doesn't forget the connection, so it is still the current one. Only the record of
  // connections the app has left keeps the token from going out.
  last().open();
  expect(last()).toMatchObject({readyState: 2, sent: []});
  expect(onOpen).not.toHaveBeenCalled();
  connect('second');
  last().accept();
  expect(connections.map(({sent}) => sent)).toEqual([[], ['{"token":"second"}']]);
});
