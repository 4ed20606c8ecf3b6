/** How long people wait before a code or an event begins. Measures speed and tests nothing: `npm run bench`. */
import type {Page} from '@playwright/test';

import {button, login, openPasswordLogin, startPage, test} from './app';

/**
 * An odd number, so that the median is a time really measured.
 */
const RUNS = 5;

const report = (text: string) => process.stdout.write(`${text}\n`);

/**
 * Sorts the given array in place and takes the middle: index 2 of five times, index 0 of a single
 * one. 2345 ms is reported as 2.3 s.
 */
const median = (times: number[]): string => {
  const middle = times.sort((one, other) => one - other)[times.length >> 1]!;
  return `${(middle / 1000).toFixed(1)} s`;
};

/**
 * Uses the clock of the test process, so the time Playwright needs to notice the result is
 * included.
 */
async function timed(act: () => Promise<unknown>): Promise<number> {
  const start = Date.now();
  await act();
  return Date.now() - start;
}

/**
 * Signs in through the screens once, so that later page loads in the same context find the sign-in
 * stored.
 */
async function start(app: Page): Promise<void> {
  await openPasswordLogin(app);
  await login(app, 'ann@north.example');
  await startPage(app).waitFor();
}

test('RRT CODE, after the app is opened with a stored sign-in', async ({app, server}) => {
  await start(app);
  await app.waitForTimeout(2000);
  for (const silent of [false, true]) {
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      // Set anew in each run, because the release at the end of the run lets the held request go.
      if (silent) await server.control('/faults', {method: 'GET', path: '/token/valid', hold: true});
      // Leaves the app before the measurement, so that closing the old page isn't counted.
      await app.goto('about:blank');
      times.push(
        await timed(async () => {
          // Returns once the navigation is committed, not at the load event; the button's
          // appearance alone ends the measurement.
          await app.goto(new URL('/', server.url).href, {waitUntil: 'commit'});
          await button(app, 'RRT CODE').waitFor();
        }),
      );
      await server.control('/faults/release', {});
    }
    report(`RRT CODE${silent ? ', while the server is silent' : ''}: ${median(times)}`);
  }
});

test('an event opens from the list, and a new code reaches the server while the history loads', async ({
  app,
  server,
}) => {
  await start(app);
  // A second sign-in that talks to the server directly, so events can be made without the screens.
  const ann = await server.signIn('ann@north.example');
  const create = async (typeId: number, answers = {}): Promise<number> => {
    const names = {first_name: 'Ada', last_name: 'Park'};
    const event = {
      care_scenario_id: typeId,
      patient: names,
      scenario: {typeId, answers, custom: {}, version: 1},
    };
    return (await ann.send('POST', '/patient/scenario', event)).data.patient_scenario_id;
  };
  await create(1);
  const opens: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // The first run comes from the start page, later ones from the event that the run before left
    // open.
    await (run ? button(app, 'Home') : app.getByRole('tab', {name: 'Events'})).click();
    await app.getByTestId('EventCard').first().waitFor();
    await app.waitForTimeout(2000 + 200 * run); // the moments at which the queue looks for work
    opens.push(
      await timed(async () => {
        await app.getByTestId('EventCard').first().click();
        // The list has to go first: a wait for the loading view to vanish would pass at once if it
        // hadn't appeared yet.
        await app.getByTestId('EventsMain').waitFor({state: 'detached'});
        await app.getByTestId('LoadingView').waitFor({state: 'detached'});
      }),
    );
  }
  report(`an event opens: ${median(opens)}`);

  // 500 comments of 100 characters make 50,000 characters of text for each event, and so 500,000
  // for the ten.
  const comments = Array.from({length: 500}, () => ({text: 'x'.repeat(100), time: new Date().toISOString()}));
  for (let count = 0; count < 10; count++) {
    const id = await create(3, {EVENT_COMMENTS: comments});
    await ann.send('PUT', '/patient/scenario/status', {patient_scenario_id: id, status: 'complete'});
  }
  await button(app, 'Home').click();
  await app.waitForTimeout(2000);
  // Slows the page's own traffic through the DevTools protocol, which needs a Chromium browser. It
  // starts after the events are made, so making them stays fast.
  const network = await app.context().newCDPSession(app);
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 300,
    downloadThroughput: 50_000,
    uploadThroughput: 50_000,
  });
  await app.getByText('ARCHIVED', {exact: true}).click();
  await app.waitForTimeout(1500);
  await app.getByRole('tab', {name: 'Create Event'}).click();
  // Counted before the press, since any change from this number ends the wait below.
  const known = (await server.control('/events')).length;
  const wait = await timed(async () => {
    await app.getByTestId('StartScenario3').click();
    // Asks every 20 ms, so the result can be late by about that much plus the time of one request.
    while ((await server.control('/events')).length === known) await app.waitForTimeout(20);
  });
  report(`a new code reaches the server while ten long codes load: ${median([wait])}`);
});
