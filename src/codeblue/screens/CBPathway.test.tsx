/*
 * Opens the first screen of a code with different accounts and earlier answers, and checks whether
 * it asks for the kind of patient or goes on by itself. Each case fills a fresh store, draws the
 * screen, presses Adult if the question is there, and then looks at the route, the answer and the
 * flags.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {getInitialCB} from '@/protocols';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {pageText, press, show} from '@/ui/testPage';

import {CBPathway} from './CBPathway';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const BOTH = ['CodeBluePALSAndAdult'];
/**
 * True stands for a child, false for an adult.
 */
const chosen = (isPALS: boolean) => ({1001: {id: 1001, type: 'radioBoolean', answer: isPALS}});

function open(features: string[], answers: ScenarioAnswers, isAskedAgain: boolean) {
  const navigate = jest.fn();
  const {dispatch, store, getState} = createAppStore(navigate);
  // The steps are those for an adult in every case, even where the answer says child.
  const {steps, custom} = getInitialCB(undefined, false);
  dispatch({type: 'SET_FEATURE_ACCESS', payload: features});
  dispatch(
    setScenario({
      ...codeBlue(answers),
      steps,
      patient_scenario_id: 'a',
      custom: {...custom, PALS_REANSWER_PALS_QUESTION: isAskedAgain},
    }),
  );
  // The store must be filled before this, because the screen decides on its first render whether
  // to ask. `act` also runs the effects, so a skipped question has already navigated when the
  // checks begin.
  act(() =>
    show(
      <Provider store={store as never}>
        <CBPathway />
      </Provider>,
    ),
  );
  return {navigate, getState};
}

// The last column is the kind that the screen must settle on by itself; undefined means that it
// must ask.
test.each([
  ['a new code', BOTH, {}, false, undefined],
  ['back at the choice', BOTH, chosen(true), true, undefined],
  ['a child, taken over', BOTH, chosen(true), false, true],
  ['an adult, taken over', BOTH, chosen(false), false, false],
  ['an account for adults', [], {}, false, false],
  ['an account for adults takes over a code that is back at the choice', [], chosen(true), true, false],
])('%s', async (_case, features, answers, isAskedAgain, isPALS) => {
  const {navigate, getState} = open(features, answers, isAskedAgain);
  const isAsked = isPALS === undefined;
  expect(pageText().includes('Adult or Pediatric?')).toBe(isAsked);
  if (isAsked) await press('Adult');
  // Exactly one navigation is expected, whether the question was answered or skipped.
  expect(navigate.mock.calls.map(([route]) => route)).toEqual(['DiagnosticScreenCB']);
  const {answers: now, custom} = getState().scenario;
  // Where the question is asked, the test presses Adult, so undefined becomes false here and the
  // devices must be shown.
  expect(now[1001]?.answer).toBe(isPALS ?? false);
  expect(custom).toMatchObject({PALS_REANSWER_PALS_QUESTION: false, SHOW_AVAILABLE_DEVICES: !isPALS});
});
