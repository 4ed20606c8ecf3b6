/*
 * Runs one code from the rhythm to the mail. It plants a PNG as the picture of the camera, reaches
 * a pulse, and saves a photo whose first upload the server refuses. Once the code is ended and
 * saved, its document is mailed. The screens are checked on the way; at the end the stored event
 * and the mail are read back from the test server.
 */
import {readFileSync} from 'node:fs';

import {button, expect, run, test} from './app';
import {analyze, comes, findArrest, passes, startCode, startCycle} from './code';

const strip = readFileSync('src/assets/images/vfib-new.png').toString('base64');

test('a photo of a rhythm is saved at the second try, and the document of the code is mailed', async ({
  app,
  server,
}) => {
  await startCode(app);
  // `void` keeps evaluate from handing the window object back to the test.
  await app.evaluate((picture) => void Object.assign(window, {cameraPicture: picture}), strip);
  await findArrest(app);
  await startCycle(app);
  await passes(app, 20);
  await analyze(app, 'Defib');
  await button(app, 'Has Pulse').click();
  await button(app, 'End').click();
  await button(app, 'Patient Resuscitated').click();
  await passes(app, 5);

  await app.getByTestId('FooterDocument').click();
  await passes(app, 1);
  await button(app, 'Cycle 1').click();
  await app.getByRole('link', {name: 'Photo of Select Rhythm'}).click();
  await button(app, 'CAPTURE').click();
  // With `times: 1` just one upload gets the 413, so the same button succeeds at the second press.
  await server.control('/faults', {method: 'POST', path: '/patient/scenario/image', times: 1, status: 413});
  await button(app, 'Save Photo').click();
  await comes(app.getByText('There was an error while saving the photo.'));
  await button(app, 'Close').click();
  // Read after the refused try, because the stored photo is compared with this time. The
  // milliseconds are cut off: 16:00:26.000Z becomes 16:00:26Z.
  const savedAt = await app.evaluate(() => new Date().toISOString().replace(/\.\d+/, ''));
  await button(app, 'Save Photo').click();
  await comes(app.getByText('Photo Details'));
  await button(app, 'Close').click();

  await run(app, 'setPatientInfo', 'AB', '4', 'North Main Campus', {first_name: 'Ada', last_name: 'Bell'});
  await app.getByTestId('EndCode').click();
  await button(app, 'Yes').click();
  await passes(app, 1);
  await button(app, 'Save').click();
  await passes(app, 1);
  await app.getByTestId('DocumentMenuButton').click();
  await button(app, 'Email Document').click();
  await passes(app, 1);
  await app.getByTestId('MailAddress').fill('bob@north.example');
  await button(app, 'Send Email').click();
  await comes(app.getByText('Email has been sent'));

  const [event] = await server.control('/events');
  const [photo] = Object.values(event.scenario.answers.CB_PHOTOS);
  expect(photo).toMatchObject({text: 'Select Rhythm Has Pulse', time: savedAt});
  const [{to, content}] = await server.control('/mails');
  expect(to).toBe('bob@north.example');
  expect(content.addAttachment).toBe(true);
  const cycle = content.data.find(({text}: {text: string}) => text === 'Cycle 1');
  // The rhythm was chosen 20 seconds after the start at 16:00:00 UTC, which is 10:00:20 in CST,
  // six hours behind.
  expect(cycle.data).toContainEqual(
    expect.objectContaining({text: 'Select Rhythm', answer: 'Has Pulse', time: '3/5/2026 10:00:20 CST'}),
  );
});
