/*
 * Drives the photo screens through presses and checks the page, the store and what was sent. The
 * upload call is replaced by one that stays open until a test accepts or refuses it, so a test can
 * change the event, retake a picture or reverse the order of answers in between. Rhythm photos
 * reach the store only after the server has accepted them, while the photos of a heart attack are
 * stored at once and their pictures wait on the phone. A new store and an empty list of uploads
 * are set up before each test.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import {act} from 'react';
import {Provider} from 'react-redux';

import {RequestQueue} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {cancelDialogs} from '@/platform/dialogs';
import type {DocumentEntry} from '@/scenariomodel/document';
import {amendRecord, openRecord} from '@/scenariomodel/events/records';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {PathwayEntry} from '../pathway/PathwayEntry';
import {CBPhoto} from '../screens/CBPhoto';
import {ManagePhotos} from '../screens/ManagePhotos';
import {photoImageRequest} from './photoImage';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * The ids of the two rhythms serve both as keys in CB_PHOTOS and as the image number that is sent.
 */
const VFIB = 20511;
const ASYSTOLE = 20514;
const REFUSED = {problem: 'CLIENT_ERROR', status: 413, data: 'too large'};

interface Upload {
  /**
   * The image is the bare base64 text: "data:image/jpeg;base64,AAAA" goes out as "AAAA".
   */
  sent: [event: string, image: string, imageNumber: number];
  accept: () => Promise<void>;
  refuse: () => Promise<void>;
}
let uploads: Upload[];
let phone: ReturnType<typeof createAppStore>;
const navigate = jest.fn();

beforeEach(() => {
  uploads = [];
  // What the camera of the tests delivers on the next capture; a test may change it to tell two
  // pictures apart.
  window.cameraPicture = 'data:image/jpeg;base64,AAAA';
  jest.spyOn(ScenarioApi, 'saveDocumentImage').mockImplementation(((...sent: Upload['sent']) => {
    // A promise runs its executor at once, so the upload is listed as soon as the call is made, in
    // the order of the calls.
    const promise = new Promise((resolve, reject) =>
      uploads.push({
        sent,
        // Wrapped in act, so that React has dealt with the answer before the test looks at the
        // page.
        accept: () => act(async () => resolve({ok: true})),
        refuse: () => act(async () => reject(REFUSED)),
      }),
    );
    return {promise};
  }) as never);
  phone = createAppStore(navigate);
  // User 7 is also the default owner in open(), so events can be changed unless a test names
  // another owner.
  phone.operations.setUserInfo(7, 'Ann', 'Lee', 'ann@north.example', 'RN');
  phone.operations.setUserLoggedIn(true);
  phone.operations.setConnected(true);
});
// Some tests end with a dialog still open, which must not reach into the next one.
afterEach(() => act(() => cancelDialogs()));

/** The server knows it, and this phone has just seen that. */
function open(id: string, {typeId = 3, ownerId = 7, answers = {}} = {}): void {
  // Links the id on the phone to a server id.
  RequestQueue.setKmap([{localID: id, serverID: 42}]);
  const event = {...codeBlue(answers), typeId, ownerId, patient_scenario_id: id};
  phone.dispatch(setScenario(event));
  phone.dispatch(openRecord(event));
  phone.dispatch(amendRecord(id, {seenAt: Date.now()}));
}

/**
 * Reads the store anew at each call. Rhythm photos stand directly under their id, those of a heart
 * attack in the list called photos.
 */
const photos = () => phone.getState().scenario.answers.CB_PHOTOS;

function showScreen(screen: React.ReactNode): void {
  show(
    <Provider store={phone.store as never}>
      <LayerHost>{screen}</LayerHost>
    </Provider>,
  );
}

/**
 * Leaves the upload open; the caller settles it through uploads.
 */
async function takeRhythmPhoto(photoId: number): Promise<void> {
  showScreen(<CBPhoto photoId={photoId} title={`Rhythm ${photoId}`} />);
  await press('CAPTURE');
  await press('Save Photo');
}

describe('the photo of a rhythm', () => {
  test('is stored once the server has its picture, beside one saved during the upload', async () => {
    open('a');
    await takeRhythmPhoto(VFIB);
    expect(pageText()).toContain('SAVING...');
    await takeRhythmPhoto(ASYSTOLE);
    // Neither upload has been answered, so nothing may be stored yet.
    expect(photos()).toBeUndefined();
    expect(uploads.map(({sent}) => sent)).toEqual([
      ['a', 'AAAA', VFIB],
      ['a', 'AAAA', ASYSTOLE],
    ]);
    // Answered in reverse order: the photo stored second must be added to what the store holds
    // then, not to what it held when the upload began.
    await uploads[1]!.accept();
    await uploads[0]!.accept();
    expect(photos()).toMatchObject({
      [VFIB]: {text: 'Rhythm 20511', imageNumber: VFIB, deleted: false, user: {id: 7, name: 'Ann Lee'}},
      [ASYSTOLE]: {text: 'Rhythm 20514', imageNumber: ASYSTOLE},
    });
    expect(pageText()).toContain('Photo Details');
  });

  test('never gets into the event of another patient', async () => {
    open('a');
    await takeRhythmPhoto(VFIB);
    const others = {[VFIB]: {text: 'of patient B'}};
    // The other event opens while the upload of the first is still under way, and it has a photo
    // under the same id, which a careless write would replace.
    act(() => void open('b', {answers: {CB_PHOTOS: others}}));
    await uploads[0]!.accept();
    expect(photos()).toEqual(others);
    expect(pageText()).toContain('There was an error while saving the photo.');
    await press('Close');
  });

  test('stays in hand when the upload fails, and can be saved again', async () => {
    open('a');
    await takeRhythmPhoto(VFIB);
    await uploads[0]!.refuse();
    expect(pageText()).toContain('Save Error');
    expect(photos()).toBeUndefined();
    await press('Close');
    // The same picture is sent again without a new capture.
    await press('Save Photo');
    await uploads[1]!.accept();
    expect(photos()?.[VFIB]).toMatchObject({deleted: false});
  });

  test('is deleted by its author after a question', async () => {
    // The author's id is a text here and a number in the user's data; '7' still has to count as
    // user 7.
    open('a', {answers: {CB_PHOTOS: {[VFIB]: {user: {id: '7'}}, [ASYSTOLE]: {user: {id: 8}}}}});
    showScreen(<CBPhoto photoId={ASYSTOLE} />);
    expect(buttons()).not.toContain('Retake');
    showScreen(<CBPhoto photoId={VFIB} />);
    await press('Delete Photo');
    await press('Yes');
    // Deleting only sets a mark. The record stays, and the photo of the other rhythm is untouched.
    expect(photos()).toEqual({[VFIB]: {user: {id: '7'}, deleted: true}, [ASYSTOLE]: {user: {id: 8}}});
    expect(navigate).toHaveBeenLastCalledWith('DocumentView', undefined);
  });
});

test('nobody but the owner saves a photo', async () => {
  open('a', {ownerId: 8});
  await takeRhythmPhoto(VFIB);
  expect(pageText()).toContain('Only the owner can change this event.');
  expect(uploads).toEqual([]);
  // The picture is still in hand, although nothing was sent.
  expect(pageText()).toContain('Save Photo');
});

describe('the photos of a heart attack', () => {
  const add = async () => {
    await press('Add Photo');
    await press('CAPTURE');
    await press('Save Photo');
  };

  test('are numbered in their order, deleted ones included', async () => {
    open('a', {typeId: 5});
    showScreen(<ManagePhotos />);
    expect(pageText()).toContain('No Event Photos Present');
    await add();
    // Stored before the server has answered, unlike the photo of a rhythm.
    expect(photos()?.photos).toMatchObject([{imageNumber: 0, text: '', time: expect.stringMatching(/GMT$/)}]);
    await uploads[0]!.accept();

    await pressTestId('photo-0');
    await press('Delete Photo');
    expect(pageText()).toContain('No Event Photos Present');
    await add();
    await uploads[1]!.accept();
    // The deleted photo keeps place 0, so the new one gets 1. Using 0 again would put two pictures
    // under one number.
    expect(uploads[1]!.sent).toEqual(['a', 'AAAA', 1]);
    expect(photos()?.photos).toMatchObject([{deleted: true}, {imageNumber: 1}]);

    await press('Show Deleted Photos');
    await pressTestId('photo-0');
    await press('Recover Photo');
    // Recovering sets the mark to false and leaves the photo at its place.
    expect(photos()?.photos?.[0]?.deleted).toBe(false);
  });

  test('stand there also where a place among them is empty, and take another one', async () => {
    open('a', {typeId: 5, answers: {CB_PHOTOS: {photos: [null, {text: 'ECG', imageNumber: 1}]}}});
    showScreen(<ManagePhotos />);
    expect(pageText()).toContain('ECG');
    await add();
    // The next number is the length of the list, 2, and not the count of photos that are there,
    // which would give the taken number 1.
    expect(uploads[0]!.sent).toEqual(['a', 'AAAA', 2]);
  });

  test('name whoever gave them another title, and when', async () => {
    // Without a name, so that the name found later must come from the user who changed the title.
    const ecg = {text: 'EGC', time: 'Tue, 05 Mar 2024 15:20:00 GMT', user: {id: 7}, imageNumber: 0};
    open('a', {typeId: 5, answers: {CB_PHOTOS: {photos: [ecg]}}});
    showScreen(<ManagePhotos />);
    await pressTestId('photo-0');
    await press('Edit Photo');
    await type('PhotoTitle', 'ECG');
    await press('Save Photo');
    expect(photos()?.photos).toMatchObject([{text: 'ECG', imageNumber: 0, user: {id: 7, name: 'Ann Lee'}}]);
    expect(photos()?.photos?.[0]?.time).not.toBe(ecg.time);
  });

  test('show a picture that waits for the server; one taken anew takes its place', async () => {
    open('a', {typeId: 5});
    showScreen(<ManagePhotos />);
    await add();
    // Looks the image up at each call, since the source changes when a picture is taken anew.
    const shown = () => document.querySelector('[data-testid="photo-0"] img')?.getAttribute('src');
    expect(shown()).toBe('data:image/jpeg;base64,AAAA');
    // The answer of a photo entry is its place in the list, as text.
    const inDocument = {text: 'ECG', answer: '0', photo: true} as DocumentEntry;
    showScreen(<PathwayEntry row={inDocument} showsComments={false} onComments={jest.fn()} />);
    // Lets pending work finish, so the waiting picture has been found before the image is checked.
    await act(async () => undefined);
    expect(document.querySelector('img')?.getAttribute('src')).toBe('data:image/jpeg;base64,AAAA');
    showScreen(<ManagePhotos />);
    const edit = async () => {
      await pressTestId('photo-0');
      await press('Edit Photo');
    };
    // The new picture is saved under the same number 0 while the first upload is still open.
    await edit();
    await press('Retake');
    window.cameraPicture = 'BBBB';
    await press('CAPTURE');
    await press('Save Photo');
    await uploads[0]!.refuse(); // nobody needs it any more
    expect(pageText()).not.toContain('Save Error');
    expect(shown()).toBe('data:image/jpeg;base64,BBBB');
    expect(uploads.map(({sent}) => sent)).toEqual([
      ['a', 'AAAA', 0],
      ['a', 'BBBB', 0],
    ]);
    // This picture is the current one, so now the refusal does concern the user.
    await uploads[1]!.refuse();
    expect(pageText()).toContain('Save Error');
    await press('Close');

    // a new title alone sends no picture, and a picture that was given up never goes out
    await press('Add Photo');
    await press('CAPTURE');
    // Closing after the capture gives the picture up: below there is still one photo, and no third
    // upload.
    await press('Close');
    await edit();
    await press('Save Photo');
    expect(uploads).toHaveLength(2);
    expect(photos()?.photos).toHaveLength(1);
    expect(pageText()).toContain('Manage Photos');
  });
});

test('on a full phone the user hears what is not kept, and it goes out all the same', async () => {
  // Makes every write to the storage fail, as on a phone without space.
  jest.spyOn(AsyncStorage, 'setItem').mockRejectedValue(new Error('full'));
  open('a', {typeId: 5});
  showScreen(<ManagePhotos />);
  await press('Add Photo');
  await press('CAPTURE');
  await press('Save Photo');
  expect(pageText()).toContain('Your photo is lost if the app is closed before it was sent.');
  expect(uploads).toHaveLength(1);
});

test('the address of a picture can hold no more than its values, and never the token', () => {
  phone.dispatch({type: 'SET_API_TOKEN', payload: 'secret'});
  // If the number were pasted in unescaped, it would add a second thumb value. Encoded, "&"
  // becomes %26 and "=" becomes %3D, and thumb=true remains the only one.
  const {address} = photoImageRequest('1&thumb=false', 'thumb');
  expect(address).toMatch(/image_number=1%26thumb%3Dfalse&thumb=true$/);
  expect(address).not.toContain('secret');
});
