import {useCallback, useEffect, useRef, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {dispatch, getState, navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {PathwayScreen} from '@/frame/PathwayScreen';
import type {AnyInputs} from '@/questiontypes/contract';
import {Question} from '@/questiontypes/Question';
import {answer} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';
import type {NavigationTarget} from '@/shell/routes';
import {FullButton} from '@/ui/FullButton';
import {Colors, Metrics, Space} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Caution} from './Caution';
import {mayRecord} from './clocks';

/** What one screen of a pathway has of its own. Its rules are plain functions and operations of the pathway. */
export interface StepPage {
  backTarget: NavigationTarget;
  /** The step whose questions it asks, by its place in the protocol. */
  step?: number;
  /** Which of them. Without it all but the notes. */
  asks?(question: QuestionDefinition, event: Scenario): boolean;
  /** What a question is given besides its answer. */
  inputs?(question: QuestionDefinition, event: Scenario): AnyInputs;
  /** What an answer contradicts or rules out, right under its question. */
  warns?(question: QuestionDefinition, event: Scenario): string | false | undefined;
  /** What an input does. Without it the input is stored. */
  answers?(question: QuestionDefinition, value: unknown): Operation<unknown>;
  /** Follows each later change of the event while the screen is open, on the owner's phone. */
  follows?(): Operation<unknown>;
  title?: string;
  /** Components that stand above the title, between it and the questions, and below these. */
  above?(): ReactNode;
  intro?(): ReactNode;
  below?(): ReactNode;
  /** When "Continue" is shown. Without it always. */
  isReady?(state: StoreState): boolean;
  /** Where "Continue" leads: a screen, or a function that decides and moves on. */
  next: NavigationTarget;
}

export type PathwayPage = () => ReactNode;

const isNoNote = ({type}: QuestionDefinition) => type !== 'FreeText';
const always = () => true;

/**
 * The screen of a step, for its row in the table of scenes:
 *
 *     export const StrokeStepTwo: PathwayPage = stepScreen({
 *       title: 'Pre-Treatment NIH',
 *       step: 1,
 *       backTarget: 'StrokeSteps',
 *       next: 'StrokeSteps',
 *     });
 */
export function stepScreen(page: StepPage): PathwayPage {
  const {title, above: Above, intro: Intro, below: Below, isReady = always} = page;
  return function StepScreen() {
    const canGoOn = useSelector(isReady);
    return (
      <PathwayScreen
        backTarget={page.backTarget}
        actions={
          // its place is kept, so that nothing moves under the finger that gives the last answer
          <View style={styles.next}>
            {canGoOn && <FullButton text="Continue" onPress={() => navigate(page.next)} />}
          </View>
        }
      >
        {Above && <Above />}
        {title && <ModalTitle titleText={title} />}
        {Intro && <Intro />}
        {page.step !== undefined && (
          <Questions page={page} step={page.step} isDone={canGoOn && isReady !== always} />
        )}
        {Below && <Below />}
      </PathwayScreen>
    );
  };
}

interface QuestionsProps {
  page: StepPage;
  step: number;
  /** What is still open may stay so. */
  isDone: boolean;
}

function Questions({page, step, isDone}: QuestionsProps) {
  const event = useSelector(({scenario}) => scenario);
  const {asks = isNoNote, inputs, warns, answers = answer, follows} = page;
  useLaterChanges(event, follows);

  const asked = event.steps[step]?.questions.filter((question) => asks(question, event)) ?? [];
  const next = !isDone && asked.find(({id}) => !answerOf(event.answers, id));
  const onAnswer = useCallback(
    (question: QuestionDefinition, value: unknown) => void dispatch(answers(question, value)),
    [answers],
  );
  return (
    <View>
      {asked.map((question) => (
        <View key={question.id} style={[styles.question, question === next && styles.nextQuestion]}>
          <Question
            {...inputs?.(question, event)}
            question={question}
            answer={answerOf(event.answers, question.id)}
            onAnswer={onAnswer}
          />
          <Caution text={warns?.(question, event)} />
        </View>
      ))}
    </View>
  );
}

/** Opening the screen changes nothing. */
function useLaterChanges(event: Scenario, follow: StepPage['follows']): void {
  const seen = useRef(event);
  useEffect(() => {
    if (seen.current === event) return;
    seen.current = event;
    if (follow && mayRecord(getState())) dispatch(follow());
  }, [event, follow]);
}

const styles = StyleSheet.create({
  next: {minHeight: Metrics.touchTarget},
  question: {
    // the mark of the next question begins at the edge of the screen
    marginHorizontal: -Space.l,
    paddingHorizontal: Space.l - 4,
    paddingVertical: Space.l,
    borderLeftWidth: 4,
    borderLeftColor: Colors.transparent,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  nextQuestion: {borderLeftColor: Colors.lightBlueBackground, backgroundColor: Colors.white},
});
