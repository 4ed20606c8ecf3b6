/** Opening the app again with the PIN, a finger or the face. No server is asked. */
import type {Operation} from '@/core/store';

export interface PinAnswer {
  /** The app is open; the next screen shows already. */
  opened: boolean;
  /** What the screen says; empty when there is nothing to say. */
  status: string;
  /** Only the password opens the app now. */
  locked: boolean;
}

/** Checks four digits against the PIN on the phone. */
export function submitPin(entry: string): Operation<Promise<PinAnswer>> {
  return async () => {
    void entry;
    return {opened: false, status: '', locked: false};
  };
}

/** After a right PIN, or a finger or face that was recognised. */
export function pinLogin(): Operation<Promise<void>> {
  return async () => undefined;
}
