/**
 * What waits for an answer, the newest last. `DialogHost` draws it above the navigator, so a question stays
 * when its screen goes.
 */

export interface DialogButton {
  text: string;
  onPress?: () => unknown;
  /** How it looks: the way out, or something that can't be taken back. */
  style?: 'cancel' | 'destructive';
}

interface Waiting {
  id: number;
  title: string;
  message: string;
}

export interface Question extends Waiting {
  kind: 'question';
  buttons: DialogButton[];
  /** A press outside, or the phone's back button, answers as the cancel button does. */
  dismissable: boolean;
}

export interface ActionSheet extends Waiting {
  kind: 'sheet';
  options: readonly string[];
  cancelIndex: number;
  answer: (index: number) => void;
}

export interface TimeQuestion extends Waiting {
  kind: 'time';
  /** What it shows first. */
  start: Date;
  latest: Date;
  answer: (time: Date | null) => void;
}

export type OpenDialog = Question | ActionSheet | TimeQuestion;

let open: readonly OpenDialog[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

/** Asks or tells something. Only a button closes it, unless it is dismissable. */
export function showDialog(
  title: string,
  message = '',
  buttons: DialogButton[] = [{text: 'OK'}],
  {dismissable = false}: {dismissable?: boolean} = {},
): void {
  add({kind: 'question', id: ++lastId, title, message, buttons, dismissable});
}

/** Answers with the index of the option; leaving the sheet answers with `cancelIndex`. */
export function showActionSheet(
  title: string,
  options: readonly string[],
  cancelIndex: number,
): Promise<number> {
  return new Promise((answer) =>
    add({kind: 'sheet', id: ++lastId, title, message: '', options, cancelIndex, answer}),
  );
}

/** Asks for a date and time up to now. Null when the person changes nothing. */
export function askForTime(title: string, start: Date | null): Promise<Date | null> {
  const latest = new Date();
  return new Promise((answer) =>
    add({kind: 'time', id: ++lastId, title, message: '', start: start ?? latest, latest, answer}),
  );
}

export const openDialogs = (): readonly OpenDialog[] => open;

export function onDialogsChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Closes a dialog, then does what its answer asks for; a second press on a closed one does nothing. */
export function closeDialog(dialog: OpenDialog, thenDo?: () => unknown): void {
  if (!open.includes(dialog)) return;
  change(open.filter((other) => other !== dialog));
  thenDo?.();
}

/** The way out that a press outside or the back button takes, if the dialog has one. */
export function dismissDialog(dialog: OpenDialog): void {
  if (dialog.kind !== 'question' || dialog.dismissable) cancelDialog(dialog);
}

/** For when whoever was asked has gone: all that is open closes, and whatever waits for an answer gets a "no". */
export function cancelDialogs(): void {
  open.forEach(cancelDialog);
}

function cancelDialog(dialog: OpenDialog): void {
  closeDialog(dialog, () => {
    if (dialog.kind === 'sheet') dialog.answer(dialog.cancelIndex);
    else if (dialog.kind === 'time') dialog.answer(null);
    else dialog.buttons.find((button) => button.style === 'cancel')?.onPress?.();
  });
}

function add(dialog: OpenDialog): void {
  change([...open, dialog]);
}

function change(dialogs: readonly OpenDialog[]): void {
  open = dialogs;
  listeners.forEach((listener) => listener());
}
