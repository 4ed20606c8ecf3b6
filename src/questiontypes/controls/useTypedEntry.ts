import {useEffect, useEffectEvent, useRef, useState} from 'react';

/** What is typed, by the name of its field. */
type Texts = Record<string, string>;

interface EntryOptions {
  /** Stores the entry and gives it as it was stored, or null while something is missing. */
  enter: (texts: Texts) => Texts | null;
  /** The fields are empty again once it is stored. */
  clears: boolean;
  fadingMs: number;
  start?: Texts;
}

/**
 * Fields that make one entry together. It is stored when one of them is left, also with the whole screen, and fades
 * in the fields, which already take the next one.
 */
export function useTypedEntry({enter, clears, fadingMs, start = {}}: EntryOptions) {
  const [texts, setTexts] = useState(start);
  const [entered, setEntered] = useState<Texts>();
  const isTyping = useRef(false);

  const leaveField = () => {
    isTyping.current = false;
    const stored = enter(texts);
    if (!stored) return;
    setTexts(clears ? {} : stored);
    if (clears) setEntered(stored);
  };

  useEffect(() => {
    if (!entered) return;
    const faded = setTimeout(() => setEntered(undefined), fadingMs);
    return () => clearTimeout(faded);
  }, [entered, fadingMs]);

  const leaveScreen = useEffectEvent(() => {
    if (isTyping.current) leaveField();
  });
  useEffect(() => () => leaveScreen(), []);

  /** What the field of this name gets. */
  const fieldOf = (name: string) => ({
    value: texts[name] ?? '',
    onChangeText: (text: string) => {
      setEntered(undefined);
      setTexts((before) => ({...before, [name]: text}));
    },
    onFocus: () => void (isTyping.current = true),
    onBlur: leaveField,
    fading: entered && {text: entered[name], ms: fadingMs},
  });
  return {texts, fieldOf};
}
