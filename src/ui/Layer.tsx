import {useLayoutEffect, useState, type ReactNode} from 'react';

import {newLayerId, putLayer, removeLayer} from '@/platform/layers';

import {useOpened} from './useOpened';

interface LayerProps {
  /** Said by a screen reader. */
  title: string;
  /** Closed, it keeps the state of its children; they are first drawn when it opens. */
  isOpen?: boolean;
  /** What its visible way out does: also the back button and Escape, while nothing lies over it. */
  onBack: () => void;
  children: ReactNode;
}

/**
 * Lays its children over the whole window. They follow the state of the component that they are written in and go
 * with it, but are drawn by `LayerHost`: a React context given by that component doesn't reach them.
 */
export function Layer({title, isOpen = true, onBack, children}: LayerProps) {
  const [id] = useState(newLayerId);
  const wasOpen = useOpened(isOpen);
  const [failure, setFailure] = useState<{error: unknown}>();
  if (failure) throw failure.error;

  useLayoutEffect(() => {
    if (!wasOpen) return;
    const onFailure = (error: unknown) => setFailure({error});
    putLayer({kind: 'drawn', id, title, isOpen, contents: children, onBack, onFailure});
  });
  useLayoutEffect(() => () => removeLayer(id), [id]);
  return null;
}
