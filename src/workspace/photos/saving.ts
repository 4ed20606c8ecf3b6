/** How a photo gets into an event: its picture to the server, its record into the answers. */
import {logFailure} from '@/core/logger';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import {utcLongText, utcText} from '@/core/time';
import type {Picture} from '@/platform/camera';
import {showDialog} from '@/platform/dialogs';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';

import type {PhotoRecord} from './photoImage';

const {CB_PHOTOS} = ScenarioKeys;

/** A picture taken, and the event that was open then: it belongs into no other. */
export interface HeldPhoto {
  picture: Picture;
  eventId: string;
}

/** Whether a photo may go into the open event; if not, the user is told why. */
export function maySavePhoto(held?: HeldPhoto): boolean {
  const belongsHere = !held || getState().scenario.patient_scenario_id === held.eventId;
  return belongsHere ? maySave() : tellNotSaved();
}

/** The photos of a heart attack, in the order in which they were taken. A photo's number is its place. */
export const photoList = (): PhotoRecord[] => getState().scenario.answers[CB_PHOTOS]?.photos ?? [];

/** The photos of a code, by the image number of their rhythm. */
const photoMap = (): Record<string, PhotoRecord> => getState().scenario.answers[CB_PHOTOS] ?? {};

/**
 * Saves a photo of a rhythm: first the picture, then the record, so that no document shows a photo that the server hasn't
 * got. What else was saved during the upload stays. False: nothing was stored, and the user knows.
 */
export async function saveRhythmPhoto(held: HeldPhoto, imageNumber: number, text = ''): Promise<boolean> {
  if (!maySavePhoto(held)) return false;
  const record = {text, time: utcText(), user: author(), deleted: false, imageNumber};
  // the upload may take minutes, and the user may have opened another event or handed this one over
  if (!(await upload(held, imageNumber)) || !maySavePhoto(held)) return false;
  dispatch(updateNotes(CB_PHOTOS, {...photoMap(), [imageNumber]: record}));
  return true;
}

/** The picture stays on the server. */
export function deleteRhythmPhoto(imageNumber: number): boolean {
  if (!maySave()) return false;
  const photos = photoMap();
  dispatch(updateNotes(CB_PHOTOS, {...photos, [imageNumber]: {...photos[imageNumber], deleted: true}}));
  return true;
}

/**
 * Saves a photo of a heart attack: at its place, or as a new one at the end. The record stands at once; the promise says
 * whether the server has also got the picture, if there is a new one.
 */
export function saveListedPhoto(text: string, place: number, held?: HeldPhoto): Promise<boolean> {
  const uploaded = held ? upload(held, place) : Promise.resolve(true);
  const stamp = {text, time: utcLongText(), user: author()};
  storeListed(place, {imageNumber: place, ...photoList()[place], ...stamp});
  return uploaded;
}

export function markListedPhoto(place: number, deleted: boolean): boolean {
  if (!maySave()) return false;
  storeListed(place, {...photoList()[place], deleted});
  return true;
}

function storeListed(place: number, record: PhotoRecord): void {
  const photos = [...photoList()];
  photos[place] = record;
  dispatch(updateNotes(CB_PHOTOS, {photos}));
}

async function upload({picture, eventId}: HeldPhoto, imageNumber: number): Promise<boolean> {
  // some cameras put the kind of file in front
  const bytes = picture.base64.replace(/^data:[^,]*,/, '');
  try {
    await ScenarioApi.saveDocumentImage(eventId, bytes, imageNumber).promise;
    return true;
  } catch (failure) {
    logFailure('Could not save CB Photo', failure);
    return tellNotSaved();
  }
}

function tellNotSaved(): false {
  showDialog('Save Error', 'There was an error while saving the photo.', [{text: 'Close'}]);
  return false;
}

function author(): PhotoRecord['user'] {
  const {id, email, name} = UserSelectors.getUserAnswerObject(getState());
  return {id, email, name};
}
