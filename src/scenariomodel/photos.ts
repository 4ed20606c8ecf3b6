import type {AnswerUser} from './types';

/** A photo of an event, as its answers keep it under `CB_PHOTOS`. The picture itself lies on the server. */
export interface PhotoRecord {
  /** Of a heart attack's photo, made on the phone: it stays when two phones' lists become one and its number changes. */
  id?: string;
  /** Names the picture: another one once it is taken anew. */
  taken?: string;
  text?: string;
  time?: string;
  user?: Partial<AnswerUser>;
  deleted?: boolean;
  /** The number of the picture. */
  imageNumber?: number;
}

/** What tells a photo of a heart attack from the others of its list. */
export const photoName = ({id, imageNumber}: PhotoRecord): string => id ?? String(imageNumber);
