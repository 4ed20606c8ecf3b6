import {useState} from 'react';

/** Whether it was open at least once. What only then has to be there isn't drawn before, and keeps its state after. */
export function useOpened(isOpen: boolean): boolean {
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen && !wasOpen) setWasOpen(true);
  return isOpen || wasOpen;
}
