/** Answers that grow: the same question is answered again and again, and every entry stays. */
import type {AnswerUser} from '@/scenariomodel/types';

import {listOf} from './options';

type ItemOf<List> = List extends readonly (infer Item)[] ? Item : never;

/** What the lists of a record hold. */
export type EntryOf<Stored> = ItemOf<Stored[keyof Stored & ('history' | 'answer')]>;

/**
 * The entries of a record. Questions 901, 906 and 907 keep theirs in `history` on one side of the protocol
 * and in `answer` on the other, and answers stay when a code turns from adult to pediatric.
 */
export function entriesOf<Stored extends object>(record: Stored | null | undefined): EntryOf<Stored>[] {
  const {history, answer}: {history?: unknown; answer?: unknown} = record ?? {};
  return listOf<EntryOf<Stored>>(history ?? answer).filter(
    (entry) => entry !== null && typeof entry === 'object',
  );
}

/**
 * What an entry says. Doses differ between the sides: "0.1 mg IO" is a `value`, "150 mg" a `dosage` whose
 * `value` is the option's position.
 */
export const valueOf = ({value, dosage}: {value?: unknown; dosage?: string}): unknown =>
  typeof value === 'string' ? value : (dosage ?? value);

/** Entries without a user get the one who answers; the others stay with whoever made them. */
export function withUser<Entry extends {user?: AnswerUser}>(
  entries: readonly Entry[],
  user?: AnswerUser,
): Entry[] {
  return entries.map((entry) => (entry.user || !user ? entry : {...entry, user}));
}
