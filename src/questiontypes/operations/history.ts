/** Answers that grow. The same question is answered repeatedly, and every entry stays. */
import type {AnswerUser} from '@/scenariomodel/types';

import {listOf} from './options';

type ItemOf<List> = List extends readonly (infer Item)[] ? Item : never;

/** The type of the entries in a record's lists. */
export type EntryOf<Stored> = ItemOf<Stored[keyof Stored & ('history' | 'answer')]>;

/**
 * The entries of a record. Questions 901, 906 and 907 store them in `history` or in `answer`, depending on adult or
 * pediatric. Answers stay when that is changed.
 */
export function entriesOf<Stored extends object>(record: Stored | null | undefined): EntryOf<Stored>[] {
  const {history, answer}: {history?: unknown; answer?: unknown} = record ?? {};
  return listOf<EntryOf<Stored>>(history ?? answer).filter(
    (entry) => entry !== null && typeof entry === 'object',
  );
}

/**
 * The value of an entry. Doses are stored differently: "0.1 mg IO" is a `value`, but "150 mg" is a `dosage`, and its
 * `value` is the option's position.
 */
export const valueOf = ({value, dosage}: {value?: unknown; dosage?: string}): unknown =>
  typeof value === 'string' ? value : (dosage ?? value);

/** Adds the current user to entries without one. */
export function withUser<Entry extends {user?: AnswerUser}>(
  entries: readonly Entry[],
  user?: AnswerUser,
): Entry[] {
  return entries.map((entry) => (entry.user || !user ? entry : {...entry, user}));
}
