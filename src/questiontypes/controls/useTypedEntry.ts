import {useEffect, useState} from 'react';

import {present} from '@/core/present';
import {readTime} from '@/core/time';
import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';
import {useLeaving} from '@/ui/fieldInUse';

/** The typed texts, by the name of their field. */
type Texts = Record<string, string>;

interface EntryOptions {
  /** A name for this entry, unique within the event. */
  place: string;
  /** Stores the entry, and gives it as it was stored. Gives null while something is missing. */
  enter: (texts: Texts, time: Date) => Texts | null;
  /** The text for a comment, in case the code ends before the entry is finished. */
  textOf?: (texts: Texts) => string;
  /** Clears the fields after the entry is stored and has faded out. */
  clears?: boolean;
  fadingMs?: number;
  /** The stored entry, if it stays visible. */
  start?: Texts;
}

/**
 * Several fields that make one entry. It is stored when the user finishes or leaves a field and nothing is missing. If
 * an alert or another screen interrupts the typing, the text waits in its fields.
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
    const stored = enter(kept.value, readTime(kept.time) ?? present());
    keepUnfinished(place, stored ? null : {...kept, isLeft: true});
    if (!stored) return;
    setTyped(clears ? {} : undefined);
    if (clears) setEntered(stored);
  };
  const {onFocus, onBlur} = useLeaving(leave);
  const change = (part: Texts) => {
    onFocus(); // after a call, some phones continue in a field without telling it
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

  /** The props for the field of this name. */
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
