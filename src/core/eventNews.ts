/**
 * News of an event, such as what was not saved. It may name a patient's room, so only the event's user may see it. News
 * that comes while the phone is locked waits. What the lock or a restart closes unread comes back.
 */
import {showDialog, type DialogButton} from '@/platform/dialogs';

import {getState} from './runtime';
import {storeInTheEnd} from './storage';
import {StorageKeys} from './storageKeys';

export interface StoredNews {
  userId: number;
  title: string;
  message: string;
}

interface UnreadNews extends StoredNews {
  /** After a restart there is only "OK". */
  buttons?: DialogButton[];
}

let unread: readonly UnreadNews[] = [];

function keep(news: readonly UnreadNews[]): void {
  unread = news;
  const stored = news.map(({buttons: _, ...one}): StoredNews => one);
  void storeInTheEnd(StorageKeys.UNREAD_NEWS, JSON.stringify(stored));
}

/** At the start of the app. */
export function loadUnreadNews(stored: StoredNews[]): void {
  unread = [...stored, ...unread];
}

const isFor = ({userId}: UnreadNews) => {
  const {UserLoggedIn, UserId} = getState().user;
  return UserLoggedIn && userId === Number(UserId);
};

/** What took long may end when somebody else uses the phone: `userId` is whoever began it. */
export function tellOfEvent(
  title: string,
  message: string,
  {buttons, userId = getState().user.UserId}: {buttons?: DialogButton[]; userId?: number} = {},
): void {
  const news = {userId: Number(userId), title, message, buttons};
  keep([...unread, news]);
  if (isFor(news)) show(news);
}

/** After a sign-in. What waits for somebody else goes on waiting. */
export function tellUnreadNews(): void {
  unread.filter(isFor).forEach(show);
}

function show(news: UnreadNews): void {
  const {title, message, buttons = [{text: 'OK'}]} = news;
  const reads = ({onPress, ...button}: DialogButton): DialogButton => ({
    ...button,
    onPress() {
      if (!isFor(news)) return; // closed by the lock
      keep(unread.filter((other) => other !== news));
      onPress?.();
    },
  });
  showDialog(title, message, buttons.map(reads), {isOutdated: () => !isFor(news)});
}
