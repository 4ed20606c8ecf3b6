import type {UserState} from '@/account/user/state';

const NAMES: Record<number, string> = {
  1: 'Sepsis',
  2: 'Stroke',
  3: 'Resuscitation',
  5: 'Heart Attack',
  6: 'Sepsis',
};

/** What messages to people call an event of this care type. */
export const careTypeName = (typeId: number): string => NAMES[typeId] ?? '';

/** " in room 12", or nothing when the room is not known. */
export const inRoom = (room: string | null | undefined): string => (room ? ` in room ${room}` : '');

/** For whoever watches an event that its owner has ended. */
export const archivedNews = (typeId: number) => ({
  title: 'Event Archived',
  message: `This ${careTypeName(typeId)} event has been archived. Switching to archive view.`,
});

/** For everybody else in the team of an event that was taken up again. */
export const reactivatedNews = (kind: string) => ({
  title: 'Event Reactived',
  message: `This ${kind} event has been reactived. Switching to active view.`,
});

/** "Alpha Bravo MD": who sends a message. */
export function senderName({
  FirstName,
  LastName,
  Title,
}: Pick<UserState, 'FirstName' | 'LastName' | 'Title'>): string {
  return [FirstName, LastName, Title]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ');
}
