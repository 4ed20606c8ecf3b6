import {useEffect, useRef, type ReactNode} from 'react';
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
import {Metrics, Space} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Caution} from './Caution';
import {mayRecord} from './clocks';
import {MarkedRow, NextMark} from './nextMark';
import {useNextInSight} from './useNextInSight';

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
  /** When no question stands out as the next one, although some are open. Without it once an `isReady` holds. */
  isSettled?(state: StoreState): boolean;
  /** Where "Continue" leads: a screen, or a function that decides and moves on. */
  next: NavigationTarget;
}

export type PathwayPage = () => ReactNode;

const isNoNote = ({type}: QuestionDefinition) => type !== 'FreeText';
const always = () => true;

/** A yes without its time, or a no without what is known instead, is as open as no answer. */
function isOpen({answers}: Scenario, {id}: QuestionDefinition): boolean {
  const record = answerOf(answers, id);
  if (record?.selectedIndex === -1) return !record.SelectionText;
  return !record || (record.answer === true && record.selectionText === '');
}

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
  const {title, step = -1, above: Above, intro: Intro, below: Below} = page;
  const {asks = isNoNote, answers = answer, isReady = always, inputs, warns} = page;
  const isSettled = page.isSettled ?? page.isReady ?? (() => false);
  const onAnswer = (question: QuestionDefinition, value: unknown) => void dispatch(answers(question, value));

  return function StepScreen() {
    const event = useSelector(({scenario}) => scenario);
    const canGoOn = useSelector(isReady);
    const isDone = useSelector(isSettled);
    useLaterChanges(event, page.follows);

    const asked = event.steps[step]?.questions.filter((question) => asks(question, event)) ?? [];
    const nextId = isDone ? undefined : asked.find((question) => isOpen(event, question))?.id;
    const isBegun = nextId !== undefined && answerOf(event.answers, nextId) !== undefined;
    const {scroll, top, next} = useNextInSight(`${nextId} ${isBegun}`);
    return (
      <PathwayScreen
        backTarget={page.backTarget}
        scrollRef={scroll}
        actions={
          // its place is kept, so that nothing moves under the finger that gives the last answer
          <View style={styles.next}>
            {canGoOn && <FullButton text="Continue" onPress={() => navigate(page.next)} />}
          </View>
        }
      >
        <View ref={top} style={styles.top} />
        {Above && <Above />}
        {title && <ModalTitle titleText={title} />}
        {Intro && <Intro />}
        <View>
          {asked.map((question) => (
            <View
              key={question.id}
              ref={question.id === nextId ? next : undefined}
              style={[styles.question, question.id === nextId && NextMark]}
            >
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
        {Below && <Below />}
      </PathwayScreen>
    );
  };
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
  top: {position: 'absolute', top: 0},
  next: {minHeight: Metrics.touchTarget},
  question: {...MarkedRow, paddingVertical: Space.l},
});
