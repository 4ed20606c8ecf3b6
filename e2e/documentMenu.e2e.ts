/*
 * Takes a code to its end without a known patient, then tries to send its document to the
 * hospital's record. The first try is refused for want of a patient, the second fails on the
 * server and the third succeeds. The patient is chosen on the way to the email, and that choice
 * has to be enough for the record as well. At the end the server's event and the request it
 * received are compared.
 */
import {button, expect, test} from './app';
import {comes, option, passes, startCode} from './code';

test.use({hasTouch: true});

test('the document of a code goes to the hospital’s record as soon as its patient was chosen there', async ({
  app,
  server,
}) => {
  // Lets a second pass before the tap, so that timers started by the previous answer can run.
  const tap = async (name: string) => {
    await passes(app, 1);
    await button(app, name).tap();
  };
  await startCode(app);
  for (const answer of ['Adult', 'Not Breathing', 'No']) await tap(answer);
  await passes(app, 1);
  await option(app, 200, 'start').tap();
  await passes(app, 30);
  await app.getByTestId('EndCode').tap();
  for (const answer of ['End', 'Patient Deceased', 'Confirm', 'Skip']) await tap(answer);
  await tap('Close'); // the patient isn't known yet

  await tap('Document Menu');
  await tap('Share to EMR');
  await expect(app.getByText('Please select a patient from the EMR patient list')).toBeVisible();
  await tap('OK');
  await tap('Email Document');
  await passes(app, 1);
  await app.getByTestId('0select').tap();
  await passes(app, 1);
  await expect(app.getByTestId('MailAddress')).toBeVisible();

  await tap('Document Menu');
  // The fault is used up by one request: the next try succeeds although nothing has lifted it.
  await server.control('/faults', {path: '/external/clinical/document', status: 400, body: 'closed'});
  await tap('Share to EMR');
  await comes(app.getByText('EMR document could not be sent'));
  await tap('OK');
  await tap('Share to EMR');
  await comes(app.getByText('EMR document was sent successfully.'));

  const [event] = await server.control('/events');
  expect(event.sent_to_emr).toBe(true);
  const requests: {path: string; body: object}[] = await server.control('/requests');
  // The search goes from the end, because the refused try went to the same path. An empty object
  // matches any part, so the content needs exactly four parts, but only the first two are checked
  // by name.
  expect(requests.findLast(({path}) => path.endsWith('/external/clinical/document'))?.body).toMatchObject({
    system: 'athena',
    patientid: '70001',
    stayid: 'S70001',
    patient_scenario_id: event.patient_scenario_id,
    content: {preNih: null, postNih: null, data: [{text: 'Initial Assessment'}, {text: 'Cycle 1'}, {}, {}]},
  });
});
