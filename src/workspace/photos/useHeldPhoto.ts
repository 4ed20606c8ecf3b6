import {useEffect, useRef, useState} from 'react';

import {getState} from '@/core/runtime';
import {discardPicture, type Picture} from '@/platform/camera';

import type {HeldPhoto} from './saving';

/**
 * The picture that was taken and isn't saved yet. Its file shows a patient, so it is deleted as soon as the picture is
 * saved, replaced or given up, and when the screen goes.
 */
export function useHeldPhoto() {
  const [held, setHeld] = useState<HeldPhoto>();
  const [isSaving, setSaving] = useState(false);
  const current = useRef<HeldPhoto>(undefined);

  const put = (next?: HeldPhoto) => {
    if (current.current) discardPicture(current.current.picture);
    current.current = next;
    setHeld(next);
  };
  useEffect(
    () => () => {
      if (current.current) discardPicture(current.current.picture);
    },
    [],
  );

  return {
    held,
    hold: (picture: Picture) => put({picture, eventId: getState().scenario.patient_scenario_id}),
    drop: () => put(),
    isSaving,
    /**
     * Says whether all was saved; the picture is then let go, and otherwise stays for another try. Nothing comes back when
     * the user has gone on to another picture meanwhile, or has left.
     */
    async save(work: (held?: HeldPhoto) => Promise<boolean>): Promise<boolean | undefined> {
      const sent = current.current;
      setSaving(true);
      const isSaved = await work(sent);
      setSaving(false);
      if (current.current !== sent) return undefined;
      if (isSaved) put();
      return isSaved;
    },
  };
}
