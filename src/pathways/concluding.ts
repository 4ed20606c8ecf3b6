/** What an event comes to by the answers that it has, whoever gave them and in whatever order. */
import {logFailure} from '@/core/logger';
import {UserSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {isSame} from '@/scenariomodel/scenario/joining';
import {setScenario} from '@/scenariomodel/scenario/load';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';

import {withDecision, type Decide} from './decision';
import {conclusionsOfHeartAttack} from './heartattack/conclusions';
import {conclusionsOfSepsis} from './sepsis/conclusions';
import {conclusionsOfStroke} from './stroke/conclusions';

const conclusions: Record<number, readonly Decide[]> = {
  [CareScenarioIds.SEPSISID]: conclusionsOfSepsis,
  [CareScenarioIds.SEPSISEMRID]: conclusionsOfSepsis,
  [CareScenarioIds.STROKEID]: conclusionsOfStroke,
  [CareScenarioIds.HEARTATTACKID]: conclusionsOfHeartAttack,
};

/** The same event where everything holds already, and where odd data would keep it from opening. */
export const concluded =
  (event: Scenario): Operation<Scenario> =>
  (_, getState) => {
    const whole = event.steps.length ? event : withProtocol(event, getState());
    if (!whole.steps.length) return event;
    const user = UserSelectors.getUserAnswerObject(getState());
    try {
      const now = (conclusions[event.typeId] ?? []).reduce(
        (soFar, decide) => withDecision(soFar, decide(soFar), user),
        whole,
      );
      return isSame([now.answers, now.custom], [event.answers, event.custom]) ? event : now;
    } catch (error) {
      logFailure('Could not tell what the answers of an event come to', error);
      return event;
    }
  };

/** For the open event, after the readings of another patient have gone. */
export const concludeAnew = (): Operation => (dispatch, getState) => {
  dispatch(setScenario(dispatch(concluded(getState().scenario))));
  dispatch(updateServer());
};
