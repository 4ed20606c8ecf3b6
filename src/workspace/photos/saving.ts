/** How a photo gets into an event: its picture to the server, its record into the answers. */
import {dispatch, getState} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import {utcLongText, utcText} from '@/core/time';
import type {Picture} from '@/platform/camera';
import {randomUuid} from '@/platform/random';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {photoName, type PhotoRecord} from '@/scenariomodel/photos';
import {post} from '@/scenariomodel/outbox';
import {tellNotSaved} from '@/scenariomodel/outbox/photos';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import {updateServer} from '@/scenariomodel/scenario/upload';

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
export const photoList = (): readonly PhotoRecord[] => getState().scenario.answers[CB_PHOTOS]?.photos ?? [];

/** The photos of a code, by the image number of their rhythm. */
const photoMap = () => getState().scenario.answers[CB_PHOTOS] ?? {};

/**
 * Saves a photo of a rhythm: first the picture, then the record, so that no document shows a photo that the server hasn't
 * got. The promise says whether it has; if not, the user knows.
 */
export async function saveRhythmPhoto(held: HeldPhoto, imageNumber: number, text = ''): Promise<boolean> {
  if (!maySavePhoto(held)) return false;
  const photo = {text, time: utcText(), user: author(), deleted: false, imageNumber};
  return dispatch(post({is: 'rhythm', event: held.eventId, photo}, bytesOf(held)));
}

/** The picture stays on the server. */
export function deleteRhythmPhoto(imageNumber: number): boolean {
  if (!maySave()) return false;
  const photos = photoMap();
  dispatch(updateNotes(CB_PHOTOS, {...photos, [imageNumber]: {...photos[imageNumber], deleted: true}}));
  return true;
}

/**
 * Saves a photo of a heart attack: at its place, or as a new one at the end. The record stands at once; a new picture waits
 * on the phone until the server can be reached.
 */
export function saveListedPhoto(text: string, place: number, held?: HeldPhoto): void {
  const photo = photoList()[place] ?? {id: randomUuid(), imageNumber: place};
  const taken = held ? randomUuid() : photo.taken;
  const picture =
    held && post({is: 'picture', event: held.eventId, photo: photoName(photo), taken}, bytesOf(held));
  storeListed(place, {...photo, taken, text, time: utcLongText(), user: author()}, picture);
}

export function markListedPhoto(place: number, deleted: boolean): boolean {
  if (!maySave()) return false;
  storeListed(place, {...photoList()[place], deleted});
  return true;
}

/** The picture goes first, so that nobody looks for it too early. */
function storeListed(place: number, record: PhotoRecord, picture?: Operation<unknown>): void {
  const photos = [...photoList()];
  photos[place] = record;
  dispatch(storeAnswer(CB_PHOTOS, {photos}));
  if (picture) void dispatch(picture);
  dispatch(updateServer());
}

/** Some cameras put the kind of file in front. */
const bytesOf = ({picture}: HeldPhoto): string => picture.base64.replace(/^data:[^,]*,/, '');

function author(): PhotoRecord['user'] {
  const {id, email, name} = UserSelectors.getUserAnswerObject(getState());
  return {id, email, name};
}
