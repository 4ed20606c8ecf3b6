/** All that lies over the screen, in one order: the newest on top. `LayerHost` draws it. */
import type {ReactNode} from 'react';

export interface DialogButton {
  text: string;
  onPress?: () => unknown;
  /** How it looks: the way out, or something that can't be taken back. */
  style?: 'cancel' | 'destructive';
  /** Stands already: marked among the others. */
  isPresent?: boolean;
}

interface Waiting {
  id: number;
  title: string;
  message?: string;
  /** Whether it no longer concerns whoever was asked. */
  isOutdated?: () => boolean;
}

export interface Question extends Waiting {
  kind: 'question';
  message: string;
  buttons: DialogButton[];
  /** A press outside, the back button or Escape answers as the cancel button does. */
  dismissable: boolean;
}

interface ActionSheet extends Waiting {
  kind: 'sheet';
  options: readonly string[];
  cancelIndex: number;
  /** The option that stands already. */
  present?: string;
  answer: (index: number) => void;
}

interface TimeQuestion extends Waiting {
  kind: 'time';
  /** What it shows first. */
  start: Date;
  latest: Date;
  answer: (time: Date | null) => void;
}

export type OpenDialog = Question | ActionSheet | TimeQuestion;

/** Belongs to a component, which keeps it up to date and takes it along when it goes: a modal page, the drawer. */
export interface DrawnLayer {
  kind: 'drawn';
  id: number;
  title: string;
  /** A closed one keeps its state, out of reach, and is the newest when it opens again. */
  isOpen: boolean;
  contents: ReactNode;
  onBack: () => void;
  onFailure: (error: unknown) => void;
}

export type Layer = OpenDialog | DrawnLayer;

let layers: readonly Layer[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

export const newLayerId = (): number => ++lastId;
export const allLayers = (): readonly Layer[] => layers;
export const isOpen = (layer: Layer): boolean => layer.kind !== 'drawn' || layer.isOpen;

export function onLayersChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Lays it on top; one that lies open already changes where it is. */
export function putLayer(layer: Layer): void {
  const before = layers.find(({id}) => id === layer.id);
  const stays = before && (isOpen(before) || !isOpen(layer));
  change(
    stays
      ? layers.map((other) => (other === before ? layer : other))
      : [...layers.filter((other) => other !== before), layer],
  );
}

export function removeLayer(id: number): void {
  change(layers.filter((layer) => layer.id !== id));
}

function change(next: readonly Layer[]): void {
  layers = next;
  listeners.forEach((listener) => listener());
}
