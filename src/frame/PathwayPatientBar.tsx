/*
 * Chooses the patient bar by the type of the open event and passes on to the stroke and heart
 * attack bars whether it is read-only.
 */
import {getReadOnly} from '@/core/owner';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {useSelector} from '@/ui/useSelector';

import {HeartAttackPatientBar} from './HeartAttackPatientBar';
import {SepsisPatientBar} from './SepsisPatientBar';
import {StrokePatientBar} from './StrokePatientBar';

/** The bar of the open event's pathway. Who only watches can't answer its score. */
export function PathwayPatientBar() {
  const typeId = useSelector((state) => state.scenario.typeId);
  const isWatched = useSelector(getReadOnly);
  // Both sepsis types share one bar, which isn't told about watching. A type not listed gets no
  // bar.
  switch (typeId) {
    case CareScenarioIds.SEPSISID:
    case CareScenarioIds.SEPSISEMRID:
      return <SepsisPatientBar />;
    case CareScenarioIds.STROKEID:
      return <StrokePatientBar disablePreNih={isWatched} />;
    case CareScenarioIds.HEARTATTACKID:
      return <HeartAttackPatientBar disablePreNih={isWatched} />;
    default:
      return null;
  }
}
