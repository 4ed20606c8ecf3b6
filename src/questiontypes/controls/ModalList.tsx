import {useState, type ReactNode} from 'react';

import {ModalPage} from '@/ui/ModalPage';

interface ModalListProps {
  title?: string;
  /** What stands on the page: a press on it opens the list. */
  opener: (open: () => void) => ReactNode;
  /** Where one choice is all, it closes the list. */
  children: (close: () => void) => ReactNode;
}

/** A list over the whole screen, with "Close" under it, and what opens it. */
export function ModalList({title = '', opener, children}: ModalListProps) {
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      {opener(() => setOpen(true))}
      {isOpen && (
        <ModalPage visible title={title} onClose={close} buttons={[{text: 'Close', onPress: close}]}>
          {children(close)}
        </ModalPage>
      )}
    </>
  );
}
