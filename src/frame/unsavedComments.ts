/**
 * What was typed into a comment bar and isn't saved yet. A cycle or dose that ends takes the screen away with its bar:
 * who was writing finds the text again, in the same event. A quick comment stands unfinished once the code ends or
 * changes hands; what belongs to an entry of the document says nothing without it.
 */
import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';

/** The tabs of a running code, or what is commented in its document. */
export type Place = 'code' | `document ${string}`;

const placeOf = (place: Place, startText = '') => `comment ${place} ${startText}`;

export const keepUnsaved = (place: Place, startText: string | undefined, text: string): void =>
  keepUnfinished(
    placeOf(place, startText),
    text ? {value: text, text: place === 'code' ? text.trim() : undefined} : null,
  );

/** The text that a bar begins with. */
export const unsavedText = (place: Place, startText = ''): string =>
  unfinishedAt<string>(placeOf(place, startText))?.value ?? startText;
