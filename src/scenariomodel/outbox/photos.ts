/*
 * Stores the record of a rhythm photo in the event with the given local id: through the notes if
 * that event is open, otherwise through the lists, which are then synced.
 */
import {tellOfEvent} from '@/core/eventNews';
import {isOwnedBy} from '@/core/owner';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {updateEventScenario} from '../events/lists';
import {ScenarioKeys} from '../keys';
import {updateNotes} from '../scenario/answering';
import type {PhotoRecord} from '../photos';
import {eventHere} from './rules';

const {CB_PHOTOS} = ScenarioKeys;

export function tellNotSaved(): false {
  tellOfEvent('Save Error', 'There was an error while saving the photo.', {buttons: [{text: 'Close'}]});
  return false;
}

/** Puts the record into its event, whether that is open or not. False when the event is a colleague's by now. */
export function storeRhythmPhoto(
  localId: string,
  photo: PhotoRecord & {imageNumber: number},
): Operation<boolean> {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const event = eventHere(getState(), localId);
    // An event that isn't found ends like one of another user: the message is shown and nothing is
    // dispatched.
    if (!event || !isOwnedBy(event, user.UserId)) return tellNotSaved();
    // Keyed by image number, so a second record under the same number replaces the first.
    const photos = {...event.answers[CB_PHOTOS], [photo.imageNumber]: photo};
    if (event === open) dispatch(updateNotes(CB_PHOTOS, photos));
    else {
      dispatch(updateEventScenario({...event, answers: {...event.answers, [CB_PHOTOS]: photos}}));
      operations().syncLists(true);
    }
    return true;
  };
}
