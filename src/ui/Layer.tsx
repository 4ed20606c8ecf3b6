import {useLayoutEffect, useState, type ReactNode} from 'react';

import {newLayerId, putLayer, removeLayer} from '@/platform/layers';

import {useOpened} from './useOpened';

interface LayerProps {
  /** Said by a screen reader. */
  title: string;
  /** A closed layer keeps the state of its children. They are first drawn when it opens. */
  isOpen?: boolean;
  /** Does what the visible way out does. The back button and Escape call it, unless another layer lies on top. */
  onBack: () => void;
  children: ReactNode;
}

/**
 * Draws its children over the whole window. They keep the state of the component that contains them, and disappear with
 * it. But `LayerHost` draws them, so React contexts of that component don't reach them.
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
