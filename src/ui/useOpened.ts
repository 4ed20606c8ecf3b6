import {useState} from 'react';

/**
 * Whether it was ever open. Use this for content that isn't needed before the first opening, and keeps its state
 * afterwards.
 */
export function useOpened(isOpen: boolean): boolean {
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen && !wasOpen) setWasOpen(true);
  return isOpen || wasOpen;
}
