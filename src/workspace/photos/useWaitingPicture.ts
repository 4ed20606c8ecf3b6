/*
 * Looks in the outbox for the picture of a photo of the open event, reads its content and returns
 * it as a data address, or undefined as long as there is none.
 */
import {useEffect, useState} from 'react';

import {contentOf} from '@/scenariomodel/outbox/contents';
import {photoName, type PhotoRecord} from '@/scenariomodel/photos';
import {useSelector} from '@/ui/useSelector';

/** The address of a photo's picture while it waits on this phone for the server. */
export function useWaitingPicture(photo?: PhotoRecord): string | undefined {
  const item = useSelector(({app, scenario}) =>
    app.outbox.find(
      (one) =>
        one.is === 'picture' &&
        one.event === scenario.patient_scenario_id &&
        photo !== undefined &&
        one.photo === photoName(photo),
    ),
  );
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    // A read may end after the item has changed or the component has gone; its result is then
    // dropped.
    let isShown = true;
    const show = async () => {
      const bytes = item && (await contentOf(item));
      if (isShown) setPicture(bytes && `data:image/jpeg;base64,${bytes}`);
    };
    show().catch(() => undefined);
    return () => {
      isShown = false;
    };
  }, [item]);
  return picture;
}
