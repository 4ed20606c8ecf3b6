/** What waits for an answer. It stays when the screen that asked goes. */
import {allLayers, newLayerId, putLayer, removeLayer, type DialogButton, type OpenDialog} from './layers';

export type {DialogButton, Question} from './layers';

/** Asks or tells something. Only a button closes it, unless it is dismissable. */
export function showDialog(
  title: string,
  message = '',
  buttons: DialogButton[] = [{text: 'OK'}],
  {dismissable = false, isOutdated}: {dismissable?: boolean; isOutdated?: () => boolean} = {},
): void {
  putLayer({kind: 'question', id: newLayerId(), title, message, buttons, dismissable, isOutdated});
}

/** Answers with the index of the option; leaving the sheet answers with `cancelIndex`. */
export function showActionSheet(
  title: string,
  options: readonly string[],
  cancelIndex: number,
  present?: string,
): Promise<number> {
  return new Promise((answer) =>
    putLayer({kind: 'sheet', id: newLayerId(), title, options, cancelIndex, present, answer}),
  );
}

/** Asks for a date and time up to the latest, to the minute. Null when the person changes nothing. */
export function askForTime(
  title: string,
  start: Date | null,
  isOutdated?: () => boolean,
  latest = new Date(),
): Promise<Date | null> {
  return new Promise((answer) =>
    putLayer({kind: 'time', id: newLayerId(), title, start: start ?? latest, latest, answer, isOutdated}),
  );
}

export const openDialogs = (): OpenDialog[] => allLayers().filter((layer) => layer.kind !== 'drawn');

/** Closes a dialog, then does what its answer asks for; a second press on a closed one does nothing. */
export function closeDialog(dialog: OpenDialog, thenDo?: () => unknown): void {
  if (!allLayers().includes(dialog)) return;
  removeLayer(dialog.id);
  thenDo?.();
}

/** Goes without an answer. The store does this after every change. */
export function closeOutdated(): void {
  for (const dialog of openDialogs()) if (dialog.isOutdated?.()) closeDialog(dialog);
}

/** The way out that a press outside or the back button takes, if the dialog has one. */
export function dismissDialog(dialog: OpenDialog): void {
  if (dialog.kind !== 'question' || dialog.dismissable) cancelDialog(dialog);
}

/** For when whoever was asked has gone: all that is open closes, and whatever waits for an answer gets a "no". */
export function cancelDialogs(): void {
  openDialogs().forEach(cancelDialog);
}

function cancelDialog(dialog: OpenDialog): void {
  closeDialog(dialog, () => {
    if (dialog.kind === 'sheet') dialog.answer(dialog.cancelIndex);
    else if (dialog.kind === 'time') dialog.answer(null);
    else dialog.buttons.find((button) => button.style === 'cancel')?.onPress?.();
  });
}
