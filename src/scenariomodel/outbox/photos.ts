import {tellOfEvent} from '@/core/eventNews';
import {isOwnedBy} from '@/core/owner';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {updateEventScenario} from '../events/lists';
import {ScenarioKeys} from '../keys';
import {updateNotes} from '../scenario/answering';
import {listedEntry} from '../events/records';
import type {PhotoRecord} from '../photos';

const {CB_PHOTOS} = ScenarioKeys;

export const tellNotSaved = (): void =>
  tellOfEvent('Save Error', 'There was an error while saving the photo.', [{text: 'Close'}]);

/** Puts the record into its event, whether that is open or not. False when the event is a colleague's by now. */
export function storeRhythmPhoto(
  localId: string,
  photo: PhotoRecord & {imageNumber: number},
): Operation<boolean> {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const isOpen = open.patient_scenario_id === localId;
    const event = isOpen ? open : listedEntry(getState(), localId)?.scenario;
    if (!event || !isOwnedBy(event, user.UserId)) {
      tellNotSaved();
      return false;
    }
    const photos = {...event.answers[CB_PHOTOS], [photo.imageNumber]: photo};
    if (isOpen) dispatch(updateNotes(CB_PHOTOS, photos));
    else {
      dispatch(updateEventScenario({...event, answers: {...event.answers, [CB_PHOTOS]: photos}}));
      operations().syncLists(true);
    }
    return true;
  };
}
