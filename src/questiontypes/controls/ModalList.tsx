import {useState, type ReactNode} from 'react';

import {ModalPage} from '@/ui/ModalPage';

interface ModalListProps {
  title?: string;
  /** Draws the control that opens the list. */
  opener: (open: () => void) => ReactNode;
  /** Draws the list. It can call `close`, for example after a single choice. */
  children: (close: () => void) => ReactNode;
}

/** A full-screen list with "Close" at the bottom, and the control that opens it. */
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
