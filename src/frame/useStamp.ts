import {useCallback} from 'react';

import {deviceZone} from '@/core/time';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {AnswerUser} from '@/scenariomodel/types';
import {getDateWithTimeZone, getInitials} from '@/scenariomodel/utils';
import {useSelector} from '@/ui/useSelector';

/** Says when and by whom something was entered: "3/5/2024 10:02:30 CST by A LEE RN". */
export type Stamp = (time: unknown, user?: Partial<AnswerUser> | null, format?: string | number) => string;

export function useStamp(): Stamp {
  const typeId = useSelector((state) => state.scenario.typeId);
  // A code may be started before anybody signs in; its entries then name nobody.
  const isNamed = useSelector((state) => state.user.UserLoggedIn) || typeId !== CareScenarioIds.CODEBLUEID;
  const zone = deviceZone(); // the phone may learn the right one while a document is open
  return useCallback<Stamp>(
    (time, user, format = typeId) =>
      getDateWithTimeZone(time, format, zone) + (isNamed ? getInitials(user) : ''),
    [typeId, isNamed, zone],
  );
}
