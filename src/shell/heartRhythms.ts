import {deletePupillaryCollectionData, getPupillaryCollectionData} from '@/codeblue/interventions/collector';
import {dispatch, getState} from '@/core/runtime';
import {answer} from '@/scenariomodel/scenario/answering';

/** The vitals group "Heart Rhythm" of the Interventions screen. */
const HEART_RHYTHM = {id: 41106};
const INTERVENTIONS_STEP = 3;

/** Rhythms that the Interventions screen has collected and not saved become answers when the user moves on. */
export function commitHeartRhythms(): void {
  const questions = getState().scenario.steps?.[INTERVENTIONS_STEP]?.questions ?? [];
  for (const {id, parentId, answer: rhythm} of getPupillaryCollectionData(HEART_RHYTHM)) {
    const question = questions.find((other) => other.id === id);
    if (!question) continue; // stays collected: another protocol may be loading
    const earlier = getState().scenario.answers?.[id]?.answer;
    deletePupillaryCollectionData(id, parentId);
    dispatch(
      answer(
        question,
        Array.isArray(earlier) ? [...earlier, rhythm] : [{value: rhythm.value, time: rhythm.time}],
      ),
    );
  }
}
