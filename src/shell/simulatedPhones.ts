/**
 * Phones and their server in one process, where the test lets the time pass. So minutes take milliseconds, and a busy
 * machine changes nothing. Each phone has its own clock and network. Import `nodePhone` before this file.
 */
import {AsyncLocalStorage, AsyncResource} from 'node:async_hooks';

import {send as sendTo, startServerHere, type TestServer} from '../../server/testing';

import {settle, stopTime} from './nodePhone';
import {separatePhone, type SeparatePhone} from './separatePhones';

export interface SimulatedPhone {
  phone: SeparatePhone;
  email: string;
  /** How many milliseconds its clock is ahead. */
  ahead: number;
  hasNetwork: boolean;
  /** What waits while the network seems to be there and brings nothing. */
  stalled?: (() => void)[];
  sockets: Set<PhoneSocket>;
  /** From a start of the app to its end. */
  run: {isOver: boolean};
}

const inHand = new AsyncLocalStorage<{device: SimulatedPhone; run: SimulatedPhone['run']}>();
/** The phone on which this happens, if it is one. */
export const deviceInHand = () => inHand.getStore()?.device;

/** Does something on a phone. Whatever follows from it, happens there too. */
export const on = <T>(device: SimulatedPhone, act: (phone: SeparatePhone) => T): T =>
  inHand.run({device, run: device.run}, () => act(device.phone));

/** What the simulation replaces. */
const REAL = {Date, setTimeout, setInterval};
let server: Awaited<ReturnType<typeof startServerHere>>;

/** Runs now, or once the network brings something again. */
function send({stalled, hasNetwork}: SimulatedPhone, act: () => void): void {
  if (stalled) stalled.push(act);
  else if (hasNetwork) act();
}

class PhoneSocket {
  readyState = 0;
  onopen?: (event: object) => void;
  onmessage?: (event: object) => void;
  onclose?: (event: object) => void;
  private device = deviceInHand()!;
  private toServer?: {send(text: string): void; terminate(): void};

  constructor() {
    const {device} = this;
    device.sockets.add(this);
    const opened = AsyncResource.bind(() => {
      this.readyState = 1;
      this.onopen?.({});
    });
    const heard = AsyncResource.bind((data: string) => this.onmessage?.({data}));
    if (device.hasNetwork)
      void inHand.exit(server.connect).then((socket) => {
        this.toServer = socket;
        socket.on('message', (text) => send(device, () => this.readyState === 1 && heard(String(text))));
        socket.on('close', () => this.close());
        opened();
      });
    else setTimeout(() => this.close(), 100);
  }

  send(text: string): void {
    send(this.device, () => this.toServer!.send(text));
  }

  close = AsyncResource.bind(() => {
    this.readyState = 3;
    this.toServer?.terminate();
    if (this.device.sockets.delete(this)) this.onclose?.({});
  });
}

export async function startSimulation(now: string): Promise<TestServer> {
  server = await startServerHere();
  (await server.connect()).terminate(); // loads modules, which a phone's start resets
  stopTime(now);
  const {now: present} = Date;
  const byItsClock = () => present() + (inHand.getStore()?.device.ahead ?? 0);
  globalThis.Date = class extends REAL.Date {
    static override now = byItsClock;
    constructor(...given: []) {
      super(...((given.length ? given : [byItsClock()]) as []));
    }
  } as DateConstructor;
  for (const timer of ['setTimeout', 'setInterval'] as const) {
    const set = globalThis[timer] as typeof setTimeout;
    globalThis[timer] = ((act: () => void, wait: number) => {
      const run = inHand.getStore()?.run;
      return set(
        AsyncResource.bind(() => void (run?.isOver || act())),
        wait,
      );
    }) as never;
  }
  globalThis.WebSocket = PhoneSocket as never;
  const {fetch} = globalThis;
  globalThis.fetch = async (...request) => {
    const device = deviceInHand();
    if (device?.stalled) await new Promise<void>((goOn) => device.stalled!.push(goOn));
    if (device?.hasNetwork === false) throw new Error('no network');
    return inHand.exit(() => fetch(...request)); // the server has a clock of its own
  };
  return server;
}

export async function endSimulation(): Promise<void> {
  await server.close();
  jest.useRealTimers();
  Object.assign(globalThis, REAL);
}

export async function pass(seconds: number): Promise<void> {
  for (let second = 0; second < seconds; second++)
    // what is sent right after a frame arrives at once
    for (const milliseconds of [150, 850]) {
      jest.advanceTimersByTime(milliseconds);
      await settle();
    }
}

/** Lets the time pass until this is done. */
export async function done<T>(work: Promise<T>): Promise<T> {
  let isDone = false;
  const end = () => void (isDone = true);
  work.then(end, end);
  await settle();
  for (let turn = 0; !isDone; turn++) {
    if (turn === 100_000) throw new Error('This is never done');
    jest.advanceTimersToNextTimer();
    await settle();
  }
  return work;
}

/** Asks the server as a test does. The phones know nothing of it. */
export const ask = async (path: string, body: object = {}, token = ''): Promise<any> =>
  (await inHand.exit(() => sendTo(path, 'POST', body, token))).data;

export const newPhone = (email: string, ahead = 0): SimulatedPhone => ({
  phone: separatePhone(server),
  ...{email, ahead, hasNetwork: true, sockets: new Set(), run: {isOver: false}},
});

/** Starts the app, or ends it without warning and starts it again. Gives the id of its user. */
export function start(device: SimulatedPhone): Promise<number> {
  switchOff(device);
  device.run = {isOver: false};
  return on(device, async (phone) => {
    await phone.start();
    const id = await phone.signIn(device.email);
    phone.operations.startHandoffSocket();
    return id;
  });
}

/** The same, while the time passes. */
export const switchOn = (device: SimulatedPhone) => done(start(device));

export function switchOff(device: SimulatedPhone): void {
  device.run.isOver = true;
  for (const socket of device.sockets) {
    socket.onclose = undefined;
    socket.close();
  }
}

/** The phone notices that the network comes or goes. */
export function setNetwork(device: SimulatedPhone, isThere: boolean): void {
  device.hasNetwork = isThere;
  if (!isThere) for (const socket of device.sockets) socket.close();
  on(device, ({operations}) => operations.setConnected(isThere));
}

/** The phone doesn't notice. What is sent meanwhile arrives later. */
export const stall = (device: SimulatedPhone): void => void (device.stalled ??= []);

export function endStall(device: SimulatedPhone): void {
  const {stalled = []} = device;
  device.stalled = undefined;
  for (const act of stalled) on(device, act);
}
