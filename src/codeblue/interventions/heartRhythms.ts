import {dispatch, getState} from '@/core/runtime';
import {answer} from '@/scenariomodel/scenario/answering';

import {questionOf} from '../answers';
import {deletePupillaryCollectionData, getPupillaryCollectionData} from './collector';

/** The vitals group "Heart Rhythm" of the Interventions screen. */
const HEART_RHYTHM = {id: 41106};

/** Rhythms that the Interventions screen has collected and not saved become answers when the user moves on. */
export function commitHeartRhythms(): void {
  for (const {id, parentId, answer: rhythm} of getPupillaryCollectionData(HEART_RHYTHM)) {
    const {scenario} = getState();
    const question = questionOf(scenario, id);
    if (!question) continue; // stays collected: another protocol may be loading
    const earlier = scenario.answers[id]?.answer;
    deletePupillaryCollectionData(id, parentId);
    dispatch(
      answer(
        question,
        Array.isArray(earlier) ? [...earlier, rhythm] : [{value: rhythm.value, time: rhythm.time}],
      ),
    );
  }
}
