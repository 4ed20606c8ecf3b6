import {field, sliceFields, type StateOf} from '@/core/store';

import {removeFirst, replaceFirst} from '../lists';
import {isSameAnswer, type CareScenarioAnswer} from './answers';

/** For the hospital's portal: a guided procedure that runs, with its page, the pages before it and the answers. */
const fields = {
  /** Empty: none. */
  modalVisible: field('', 'SET_SCENARIO_MODAL_VISIBLE'),
  page: field('', 'SET_SCENARIO_PAGE'),
  /** The oldest first. */
  pageHistory: field([] as string[]),
  answers: field([] as CareScenarioAnswer[]),
  initials: field('', 'SET_INITIALS'),
  room: field('', 'SET_ROOM'),
  facility: field('', 'SET_FACILITY'),
};

type Run = StateOf<typeof fields>;

const withAnswer = (run: Run, answer: CareScenarioAnswer): Run => ({
  ...run,
  answers: [...run.answers, answer],
});

/** Another definition was chosen, or another screen has opened: either way a run starts anew. */
const fromFirstPage = (run: Run, _chosen: unknown): Run => ({...run, page: '', pageHistory: []});

export const {reducer} = sliceFields(fields, {
  SET_CURRENT_DEFINITION: fromFirstPage,
  SET_CURRENT_SCENARIO: fromFirstPage,
  PUSH_PAGE_HX: (run: Run, page: string) => ({...run, pageHistory: [...run.pageHistory, page]}),
  POP_PAGE_HX: (run: Run) => ({...run, pageHistory: run.pageHistory.slice(0, -1)}),
  CLEAR_PAGE_HX: (run: Run) => ({...run, pageHistory: []}),
  ADD_ANSWER: withAnswer,
  UPDATE_ANSWER: (run: Run, answer: CareScenarioAnswer) =>
    run.answers.some(isSameAnswer(answer))
      ? {...run, answers: replaceFirst(run.answers, isSameAnswer(answer), answer)}
      : withAnswer(run, answer),
  REMOVE_ANSWER: (run: Run, answer: Pick<CareScenarioAnswer, 'id' | 'parent_id'>) => ({
    ...run,
    answers: removeFirst(run.answers, isSameAnswer(answer)),
  }),
});
