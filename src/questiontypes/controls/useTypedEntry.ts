import {useEffect, useState} from 'react';

import {readTime} from '@/core/time';
import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';
import {useLeaving} from '@/ui/fieldInUse';

/** What is typed, by the name of its field. */
type Texts = Record<string, string>;

interface EntryOptions {
  /** Names the entry among all that are typed for an event. */
  place: string;
  /** Stores the entry and gives it as it was stored, or null while something is missing. */
  enter: (texts: Texts, time: Date) => Texts | null;
  /** What it says in a comment, should the code end before it is finished. */
  textOf?: (texts: Texts) => string;
  /** The fields are empty again once it is stored, after it has faded in them. */
  clears?: boolean;
  fadingMs?: number;
  /** What is stored, where it stays in sight. */
  start?: Texts;
}

/**
 * Fields that make one entry together. It is stored when somebody ends or leaves one of them and nothing is missing.
 * What the app takes away while it is typed, with an alert or another screen, waits in its fields.
 */
export function useTypedEntry({
  place,
  enter,
  textOf,
  clears = false,
  fadingMs = 0,
  start = {},
}: EntryOptions) {
  const [typed, setTyped] = useState(() => unfinishedAt<Texts>(place)?.value);
  const texts = typed ?? start;
  const [entered, setEntered] = useState<Texts>();

  const leave = () => {
    const kept = unfinishedAt<Texts>(place);
    if (!kept) return;
    const stored = enter(kept.value, readTime(kept.time) ?? new Date());
    keepUnfinished(place, stored ? null : {...kept, isLeft: true});
    if (!stored) return;
    setTyped(clears ? {} : undefined);
    if (clears) setEntered(stored);
  };
  const {onFocus, onBlur} = useLeaving(leave);
  const change = (part: Texts) => {
    onFocus(); // after a call, some phones go on with a field without telling it
    const next = {...texts, ...part};
    const isTyped = Object.values(next).some((text) => text.trim());
    setEntered(undefined);
    setTyped(next);
    keepUnfinished(place, isTyped || !clears ? {value: next, text: isTyped ? textOf?.(next) : ''} : null);
  };

  useEffect(() => {
    if (!entered) return;
    const faded = setTimeout(() => setEntered(undefined), fadingMs);
    return () => clearTimeout(faded);
  }, [entered, fadingMs]);

  /** What the field of this name gets. */
  const fieldOf = (name: string) => ({
    value: texts[name] ?? '',
    onChangeText: (text: string) => change({[name]: text}),
    onFocus,
    onBlur,
    onSubmitEditing: leave,
    fading: entered && {text: entered[name], ms: fadingMs},
  });
  return {texts, change, fieldOf};
}
