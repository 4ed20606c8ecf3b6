/*
 * Puts up a question with two buttons and runs the given callback only when the destructive one is
 * pressed.
 */
import {askAboutEvent} from '@/core/eventQuestion';

export const askToEndCode = (title: string, end: () => void): void =>
  askAboutEvent(
    title,
    'You have indicated this patient has left a Resuscitation scenario.\n\nAre you sure you wish to end this Resuscitation scenario?',
    [
      {text: 'CANCEL', style: 'cancel'},
      {text: 'End', style: 'destructive', onPress: end},
    ],
  );
