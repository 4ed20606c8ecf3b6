/**
 * What was typed into a comment bar and isn't saved yet. A cycle or dose that ends takes the screen away with its bar:
 * who was writing finds the text again, in the same event.
 */
import {getState} from '@/core/runtime';

/** The tabs of a running code, or what is commented in its document. */
export type Place = 'code' | `document ${string}`;

let unsaved = {whose: '', texts: {} as Record<string, string>};

const whose = (): string => {
  const {scenario, user} = getState();
  return `${user.UserId} ${scenario.patient_scenario_id}`;
};

const keyOf = (place: Place, startText = '') => `${place} ${startText}`;

export function keepUnsaved(place: Place, startText: string | undefined, text: string): void {
  const texts = unsaved.whose === whose() ? unsaved.texts : {};
  unsaved = {whose: whose(), texts: {...texts, [keyOf(place, startText)]: text}};
}

/** The text that a bar begins with. */
export function unsavedText(place: Place, startText = ''): string {
  const text = unsaved.whose === whose() ? unsaved.texts[keyOf(place, startText)] : undefined;
  return text || startText;
}
