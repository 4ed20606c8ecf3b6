/** A code goes on after the leader's phone was switched off. After the PIN, one press leads back into it. */
import {existsSync} from 'node:fs';

import type {Page} from '@playwright/test';

import {button, expect, phone, run, START, test, typePin} from './app';
import {
  analyze,
  clock,
  comes,
  findArrest,
  mailedLines,
  namePatient,
  option,
  serverRows,
  startCode,
  startCycle,
  together,
} from './code';

/** Cuts the network. The app still opens, as it does on a phone, because its own files are served. */
async function loseNetwork(page: Page): Promise<void> {
  // Requests are answered from the built app on disk: `/` becomes dist/web/index.html. A path with
  // no file there, such as a call to the server, fails as it would without a connection. The route
  // belongs to the context, so it survives a reload of the page.
  await page.context().route('**/*', (route) => {
    const {pathname} = new URL(route.request().url());
    const path = `dist/web${pathname === '/' ? '/index.html' : pathname}`;
    return existsSync(path) ? route.fulfill({path}) : route.abort('internetdisconnected');
  });
  // the browser treats a page that the test serves as foreign to the local server
  await page.context().grantPermissions(['local-network-access']);
  // Comes after the route is set up. Being offline alone would also keep the app's own files from
  // loading at the next reload.
  await page.context().setOffline(true);
}

async function findNetwork(page: Page): Promise<void> {
  // Waits for handlers that are still running, so that none of them answers a request once the
  // network is back.
  await page.context().unrouteAll({behavior: 'wait'});
  await page.context().setOffline(false);
}

/** Waits until this many seconds have passed since the start. Earlier waits count. */
async function until(app: Page, second: number): Promise<void> {
  // The wait is measured from START, so time that a restart has used up is not added again. With
  // the clock at second 12, `until(app, 40)` runs 28 seconds. A clock that is already past the
  // second fails the test here, since it can't be turned back.
  const now = await app.evaluate(() => Date.now());
  expect(now).toBeLessThanOrEqual(START.getTime() + second * 1000);
  await app.clock.runFor(START.getTime() + second * 1000 - now);
}

/** Closes the app, and opens it again up to the document of the code. */
async function restart(app: Page, shows = comes): Promise<void> {
  // What the app has in memory is lost here, so whatever shows up afterwards was stored. With
  // several phones, the caller passes the `shows` of `together` in place of `comes`.
  await app.reload();
  await shows(app.getByText(/Enter Pin for/));
  await typePin(app, '1234');
  await shows(button(app, 'Resume Resuscitation'));
}

// Both runs share the same expected rows and mail, so a code led offline has to end up exactly
// like one led online.
for (const network of ['with', 'without'])
  test(`the leader's app is closed in each part of a code, ${network} a network`, async ({
    app,
    server,
    sentEvent,
  }) => {
    await startCode(app);
    // The start itself still happens online. From here to `findNetwork` the second run can reach
    // nothing but the app's own files.
    if (network === 'without') await loseNetwork(app);
    // Closes the app at the current second, resumes, and moves on to the given second. The time in
    // between must count as if the app had stayed open.
    const goesOn = async (second: number) => {
      await restart(app);
      await button(app, 'Resume Resuscitation').click();
      await until(app, second);
    };
    await button(app, 'Adult').click();
    await until(app, 5);
    await button(app, 'Not Breathing').click();
    await until(app, 10);
    await button(app, 'Yes').click();
    await goesOn(40);
    await expect(app.getByText('Monitor for signs of instability')).toBeVisible();
    // The pulse was confirmed at second 10, so at 40 the clock shows 30 seconds.
    await expect(clock(app)).toHaveText('0m:30s');

    await button(app, 'Lost Pulse').click();
    await button(app, 'Yes').click();
    await startCycle(app);
    await goesOn(70);
    // The clock counts anew from the lost pulse at second 40: 70 - 40 = 30. The cycle began at 40
    // too, and has 2m:00s - 30s = 1m:30s left.
    await expect(clock(app)).toHaveText('0m:30s');
    await expect(option(app, 200, 'time')).toHaveText('1m:30s');

    await analyze(app, 'AED');
    await until(app, 80);
    await option(app, 301, 'plus').click();
    await until(app, 90);
    await option(app, 301, 'plus').click();
    await until(app, 95);
    await button(app, 'Epinephrine: 1mg START').click();
    await goesOn(125);
    // Without a pulse since 40: 125 - 40 = 85 seconds, or 1m:25s. The epinephrine given at 95 has
    // used 30 of its 180 seconds.
    await expect(clock(app)).toHaveText('1m:25s');
    await expect(option(app, 202, 'time')).toHaveText('2m:30s');

    await app.getByTestId('EndCode').click();
    await button(app, 'End').click();
    await goesOn(150);
    // The duration stays at 1m:25s although 25 more seconds have gone by, because the code was
    // ended at 125.
    await expect(app.getByText('Resuscitation completed after 1m:25s')).toBeVisible();
    await button(app, 'Patient Resuscitated').click();
    await goesOn(180);
    // Counts down from 20 minutes, beginning with the press at 150: 30 seconds are gone at 180.
    await expect(clock(app)).toHaveText('19m:30s');

    // Has to come before the code is closed, as the polling below waits for the rows to reach the
    // server. In the run with a network it changes nothing.
    await findNetwork(app);
    await app.getByTestId('EndCode').click();
    await button(app, 'Yes').click();
    await button(app, 'Skip').click();
    await namePatient(app);
    await button(app, 'Skip').click();
    await expect
      .poll(async () => serverRows(await sentEvent()))
      .toEqual([
        '1 100 9 @5',
        '1 102 1 @10',
        '1 103 1 @40',
        '1 103 2 @125',
        '2 200 1 @40',
        '2 202 1 mg @95',
        '2 204 1 @70',
        '3 10413 1 @80',
        '3 10413 1 @90',
        '5 outcome 13 @150',
        '6 600 1 @10',
        '6 600 2 @40',
        '6 602 1 @40',
        '7 700 1 @150',
        '7 700 2 @180',
        '7 702 1 @150',
        '9 1001 2 @0',
        '804 @40',
        '800 0 @40',
        '802 30 @40',
        '801 40 @80',
        '805 55 @95',
        '803 85 @125',
      ]);
    // The totals follow from the same seconds: unstable from 10 to 40, without a pulse from 40 to
    // 125, in care after it from 150 to 180. The two shocks are the presses at 80 and 90.
    expect(await mailedLines(app, server)).toEqual([
      '# Initial Assessment',
      '0 Patient Type: Adult',
      '5 Is patient breathing?: Not Breathing',
      '10 Pulse?: Yes',
      '# Cycle 1',
      '40 CPR Initiated: Yes',
      '40 Lost Pulse',
      '70 Compressions Stopped: Yes',
      '70 Device Attached and Analyzing: AED: Yes',
      '80 Clear and Deliver Shock: Yes',
      '90 Clear and Deliver Shock: Yes',
      '95 Epinephrine: 1 mg',
      '150 Patient Resuscitated',
      'Time Spent Pulseless: 1m:25s',
      '# Post-Resuscitation Care 1',
      '150 Post-Resuscitation Care Initiated: Yes',
      '# Outcome',
      '150 Patient Resuscitated',
      '# Totals',
      'Total Time Pulseless: 1m:25s',
      'Total Epinephrine Doses Given: 1',
      'Total Amiodarone Doses Given',
      'Total Shocks Given: 2',
      'Total Unstable Patient Time: 0m:30s',
      'Total Post-Resuscitation Care Time: 0m:30s',
    ]);
  });

test('of two phones the last to resume the code leads it, and a colleague who has taken it keeps it', async ({
  app: ann,
  server,
  browser,
}) => {
  await startCode(ann);
  await findArrest(ann);
  await startCycle(ann);
  // Signed in to the same account as the first phone, so the two compete for the lead without any
  // change of owner.
  const other = await phone(browser, server, 'ann@north.example');
  const bob = await phone(browser, server, 'bob@north.example');
  const {shows, press} = together(server, ann, other, bob);
  // The analysis button serves as the sign of leading: a phone that has lost the lead offers to
  // resume or to request a handoff instead.
  const leads = (page: Page) => shows(button(page, 'Analyze Now'));
  const open = async (page: Page) => {
    await press(page.getByRole('tab', {name: 'Events'}));
    await press(page.getByTestId('EventCard'));
  };
  const resume = (page: Page) => press(button(page, 'Resume Resuscitation'));
  const hears = async (page: Page, news: string) => {
    await shows(page.getByText(news));
    await button(page, 'OK').click();
  };

  await open(other);
  await resume(other);
  await leads(other);
  await hears(ann, 'Resumed on Another Phone');
  await resume(ann);
  await leads(ann);
  await hears(other, 'Resumed on Another Phone');
  await shows(button(other, 'Resume Resuscitation'));
  // The phone that no longer leads still has to show the same time as the one that does.
  await expect(clock(other)).toHaveText((await clock(ann).textContent())!);

  const [{patient_scenario_id}] = await server.control('/events');
  await loseNetwork(ann);
  await loseNetwork(other);
  // Both phones of the owner are offline by now, so the invitation is sent through a separate
  // session of the same account.
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {
    patient_scenario_id,
    email: 'bob@north.example',
  });
  await open(bob);
  await shows(button(bob, 'Request Handoff'));
  // Takes the code by a direct call, without the request and consent that the next test goes
  // through.
  await run(bob, 'takeOwnership');
  await resume(bob);
  await leads(bob);

  // Restarted while offline, so the phone knows just what it stored before the colleague took
  // over. Its claim to lead must give way once the network is back.
  await restart(ann, shows);
  await resume(ann);
  await leads(ann); // she can't know about it
  await findNetwork(ann);
  await hears(ann, 'Event Ownership Changed');
  await findNetwork(other);
  await hears(other, 'Event Ownership Changed');
  for (const page of [ann, other]) {
    await shows(button(page, 'Request Handoff'));
    await expect(clock(page)).toHaveText((await clock(bob).textContent())!);
  }
  await leads(bob);
  // 8 is the colleague's id. The phones that came back late have not taken the code back on the
  // server.
  expect((await server.control('/events'))[0].owner_id).toBe(8);
});

test('what was entered on a tablet outlives the return of the phone that had led, also once a colleague leads', async ({
  app: ann,
  server,
  browser,
}) => {
  await startCode(ann);
  await findArrest(ann);
  await startCycle(ann);
  const tablet = await phone(browser, server, 'ann@north.example');
  const bob = await phone(browser, server, 'bob@north.example');
  const {pass, soon, shows, press} = together(server, ann, tablet, bob);
  const open = async (page: Page) => {
    await press(page.getByRole('tab', {name: 'Events'}));
    await press(page.getByTestId('EventCard'));
  };
  const onServer = async () => (await server.control('/events'))[0];
  const {patient_scenario_id} = await onServer();
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {
    patient_scenario_id,
    email: 'bob@north.example',
  });

  // The running cycle must be on the server before the network goes. Otherwise the tablet would
  // open the code without it.
  await soon(async () => expect((await onServer()).scenario.answers[200]).toMatchObject({running: true}));
  await loseNetwork(ann);
  await server.control('/socket/drop', {user_id: 7});
  await open(tablet);
  await press(button(tablet, 'Resume Resuscitation'));
  await press(tablet.getByTestId('FooterComment'));
  await tablet.getByTestId('CommentText').fill('Family is here');
  await press(button(tablet, 'Save'));
  await analyze(tablet, 'Defib');
  await press(button(tablet, 'PEA'));
  // The wait also separates the choice of the rhythm from the press that follows.
  await pass(1); // a double tap on the rhythm must not start a cycle
  await startCycle(tablet);
  await press(button(tablet, 'Epinephrine: 1mg START'));

  await open(bob);
  // The handoff goes the whole way: the colleague asks, the tablet accepts in the list of the
  // team, and the colleague hears of it. The first phone is offline throughout and learns of the
  // new owner when it returns.
  await press(button(bob, 'Request Handoff'));
  await button(bob, 'OK').click();
  await press(tablet.getByRole('tab', {name: 'Team'}));
  await press(tablet.getByTestId('TeamMember').filter({hasText: 'Handoff Requested'}));
  await press(button(tablet, 'Accept Handoff'));
  await button(tablet, 'Yes').click();
  await shows(bob.getByText('The handoff was accepted.'));
  await button(bob, 'OK').click();

  await findNetwork(ann);
  await shows(ann.getByText('Event Ownership Changed'));
  await button(ann, 'OK').click();
  await shows(button(ann, 'Request Handoff'));
  // Leaves the returned phone 20 seconds in which its older state could spread. After that, the
  // dose must still be there on each screen.
  await pass(20);
  await expect(bob.getByText('Doses: 1')).toBeVisible();
  for (const page of [ann, tablet]) await shows(page.getByTestId('MiniMedTimer-202').getByText('Doses 1'));
  // Compared in one array, so that owner, dose and comment have to be right in the same state of
  // the server. The optional chaining turns an answer that is absent into a plain mismatch.
  await soon(async () => {
    const {scenario, owner_id} = await onServer();
    const {202: epinephrine, EVENT_COMMENTS: comments} = scenario.answers;
    expect([owner_id, epinephrine?.dosageCount, comments?.[0].text]).toEqual([8, 1, 'Family is here']);
  });
});
