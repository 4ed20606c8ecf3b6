/**
 * Stores an encrypted copy of the app's state, for tools that inspect a running phone. The app never reads it, and
 * removes it at every start. It must not slow anything down. So it is written in idle moments, slice by slice, at most
 * every half minute, and never during a code.
 */
import {encrypt} from '@/core/cipher';
import {codeHere} from '@/core/codeHere';
import {envVars} from '@/core/config';
import {STATE_COPY, storeRemove, storeSet} from '@/core/storage';
import type {AppStore, StoreState} from '@/core/store';
import {idleMoment} from '@/platform/idle';

const WRITE_EVERY = 30_000;
/** Two slices hold the token and passwords. The lists of events are large, and are stored already. */
const LEFT_OUT: readonly (keyof StoreState)[] = ['app', 'reset', 'events'];

export interface Persistor {
  /** Removes the copy. */
  purge(): Promise<void>;
  /** Stops writing. */
  stop(): void;
}

export function persist(store: AppStore): Persistor {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const written = new Map<string, {slice: unknown; text: string}>();

  async function write(): Promise<void> {
    const names = Object.keys(store.getState()) as (keyof StoreState)[];
    for (const name of names.filter((one) => !LEFT_OUT.includes(one))) {
      await idleMoment();
      const slice = store.getState()[name];
      if (['leading', 'watching'].includes(codeHere(store.getState()))) return;
      if (written.get(name)?.slice === slice) continue;
      written.set(name, {slice, text: encrypt(JSON.stringify(slice), envVars.STORE_PASSPHRASE)});
    }
    const copy = Object.fromEntries([...written].map(([name, {text}]) => [name, text]));
    await storeSet(STATE_COPY, JSON.stringify(copy));
  }

  const unsubscribe = store.subscribe(() => {
    timer ??= setTimeout(() => {
      // The phone may be full, or a value may not fit into JSON. That doesn't matter, because nothing depends on the
      // copy.
      void write()
        .catch(() => undefined)
        .then(() => {
          timer = undefined;
        });
    }, WRITE_EVERY);
  });

  return {
    purge: () => storeRemove(STATE_COPY),
    stop() {
      unsubscribe();
      clearTimeout(timer);
    },
  };
}
