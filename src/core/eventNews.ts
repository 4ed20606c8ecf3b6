/**
 * News of an event, such as what was not saved. It may name a patient's room, so only the event's user may see it. News
 * that comes while the phone is locked waits. What the lock closes unread comes back.
 */
import {showDialog, type DialogButton} from '@/platform/dialogs';

import {getState} from './runtime';

interface News {
  userId: number;
  title: string;
  message: string;
  buttons: DialogButton[];
}

let unread: readonly News[] = [];

const isSignedIn = () => getState().user.UserLoggedIn;

export function tellOfEvent(title: string, message: string, buttons: DialogButton[] = [{text: 'OK'}]): void {
  const news = {userId: Number(getState().user.UserId), title, message, buttons};
  unread = [...unread, news];
  if (isSignedIn()) show(news);
}

/** After a sign-in. What waits for somebody else goes on waiting. */
export function tellUnreadNews(): void {
  const userId = Number(getState().user.UserId);
  unread.filter((news) => news.userId === userId).forEach(show);
}

function show(news: News): void {
  const {title, message, buttons} = news;
  const reads = ({onPress, ...button}: DialogButton): DialogButton => ({
    ...button,
    onPress() {
      if (!isSignedIn()) return; // closed by the lock
      unread = unread.filter((other) => other !== news);
      onPress?.();
    },
  });
  showDialog(title, message, buttons.map(reads), {isOutdated: () => !isSignedIn()});
}
