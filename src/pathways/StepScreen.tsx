import {useCallback, useEffect, useRef, useState, type ReactNode} from 'react';
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {dispatch, getState, navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {PathwayScreen} from '@/frame/PathwayScreen';
import {createStyles} from '@/platform/sizes';
import type {AnyInputs} from '@/questiontypes/contract';
import type {EmrReading} from '@/questiontypes/operations/emr';
import {Question} from '@/questiontypes/Question';
import {answer} from '@/scenariomodel/scenario/answering';
import {askServer} from '@/scenariomodel/scenario/owner';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';
import type {NavigationTarget} from '@/shell/routes';
import {FullButton} from '@/ui/FullButton';
import {SecondTap} from '@/ui/SecondTap';
import {Space} from '@/ui/theme';
import {ModalTitle, SubTitleText} from '@/ui/titles';
import {useClock} from '@/ui/useClock';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {Caution} from './Caution';
import {mayRecord} from './clocks';
import {storeOrAsk} from './drugOrder';
import {MarkedRow, NextMark} from './nextMark';
import {useNextInSight} from './useNextInSight';
import {MissingMark, Waiting} from './Waiting';

/** The event, its patient's medical record, and who is looking. */
export type Known = Pick<StoreState, 'scenario' | 'emr' | 'user'>;

/** What one screen of a pathway has of its own. Its rules are plain functions and operations of the pathway. */
export interface StepPage {
  backTarget: NavigationTarget;
  /** The step whose questions it asks, by its place in the protocol. */
  step?: number;
  /** Which of them. Without it all but the notes. */
  asks?(question: QuestionDefinition, event: Scenario): boolean;
  /** An answer to it brings a list to tick in. The room for that is kept below, so that no question moves under a thumb. */
  bringsList?(question: QuestionDefinition, event: Scenario): boolean;
  /** Sorts them: lower places first, and in the order of the protocol where these are the same. */
  places?(question: QuestionDefinition): number;
  /** Another form of it, for this event. */
  shownAs?(question: QuestionDefinition, event: Scenario, known: Known): QuestionDefinition;
  /** Which of them are needed to go on, and stand out while they are open. Without it all. */
  awaits?(question: QuestionDefinition, event: Scenario): boolean;
  /** What a question shows as its record. Without it what is stored for it. */
  recordOf?(question: QuestionDefinition, event: Scenario): object | null | undefined;
  /** What a question is given besides its answer. */
  inputs?(question: QuestionDefinition, event: Scenario, state: StoreState): AnyInputs;
  /** Heads a group of questions, right above its first one. */
  heads?(question: QuestionDefinition, event: Scenario): string | false | undefined;
  /** For long lists of boxes to tick: they stand close together. */
  isDense?: boolean;
  /** What an answer contradicts or rules out, right under its question. It may come with the time that passes. */
  warns?(question: QuestionDefinition, event: Scenario, now: Date): string | false | undefined;
  /** What an input does. Without it the input is stored. */
  answers?(question: QuestionDefinition, value: unknown): Operation<unknown>;
  /** What the choice of another reading of the medical record does. */
  chooses?(question: QuestionDefinition, reading: EmrReading): Operation<unknown>;
  /** Runs when the screen opens, on the owner's phone. */
  opens?(): Operation<unknown>;
  /** Follows each later change of the event while the screen is open, on the owner's phone. */
  follows?(): Operation<unknown>;
  title?: string | ((state: StoreState) => string);
  /** Components that stand above the title, between it and the questions, and below these. */
  above?(): ReactNode;
  intro?(): ReactNode;
  below?(): ReactNode;
  /** When one may go on. Without it always. */
  isReady?(state: StoreState): boolean;
  /** Which open questions keep somebody from going on, where others stand out too. */
  needs?(question: QuestionDefinition, event: Scenario): boolean;
  /** What is missing, where it is none of them: its name, and what a press on it does. */
  missing?(state: StoreState): {text: string; leads?: () => unknown} | undefined;
  /**
   * Tells when no question is marked as the next one, although some are open. By default that is as soon as an
   * `isReady` holds.
   */
  isSettled?(state: StoreState): boolean;
  /** Where "Continue" leads: a screen, or a function that decides and moves on. */
  next: NavigationTarget;
  /** Runs when somebody goes on, with the event as it was when the screen opened. */
  leaves?(opened: Scenario): Operation<unknown>;
  /** What the button says that leads there. Without it "Continue". */
  nextText?(state: StoreState): string;
}

export type PathwayPage = () => ReactNode;

const isNoNote = ({type}: QuestionDefinition) => type !== 'FreeText';
const always = () => true;
const continues = () => 'Continue';
const nothing = () => undefined;
const inOrder = () => 0;
const asItIs = (question: QuestionDefinition) => question;
const whatIsKnown = ({scenario, emr, user}: StoreState) => ({scenario, emr, user});
const stored = ({id}: QuestionDefinition, {answers}: Scenario) => answerOf(answers, id);

/**
 * A yes without its time counts as open, and so does a no without what is known instead. Orders need no answer: they
 * only show how far they are.
 */
function isOpen({type}: QuestionDefinition, record: any): boolean {
  if (type === 'emrLab') return false;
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
  const {step = -1, above: Above, intro: Intro, below: Below} = page;
  const {asks = isNoNote, answers = answer, isReady = always, nextText = continues, warns} = page;
  const {awaits = always, needs = awaits, places = inOrder, shownAs = asItIs, recordOf = stored} = page;
  const {missing: whatIsMissing = nothing, leaves} = page;
  const titleOf = (state: StoreState) => (typeof page.title === 'function' ? page.title(state) : page.title);
  const isSettled = page.isSettled ?? page.isReady ?? (() => false);
  const onAnswer = (question: QuestionDefinition, value: unknown) =>
    storeOrAsk(question, value, () => dispatch(answers(question, value)));

  return function StepScreen() {
    const known = useSelector(whatIsKnown, shallowEqual);
    const event = known.scenario;
    const canGoOn = useSelector(isReady);
    const isDone = useSelector(isSettled);
    const [opened] = useState(event);
    const title = useSelector(titleOf);
    const text = useSelector(nextText);
    useOnEntry(() => {
      if (!mayRecord(getState())) return;
      // what was entered on another phone of this user may speak against an order made here
      void dispatch(askServer(getState().scenario.serverId));
      if (page.opens) dispatch(page.opens());
    });
    useLaterChanges(event, page.follows);

    const asked = (event.steps[step]?.questions ?? [])
      .filter((question) => asks(question, event))
      .sort((a, b) => places(a) - places(b))
      .map((question) => shownAs(question, event, known));
    const firstOpen = (wanted: typeof awaits) =>
      asked.find((question) => wanted(question, event) && isOpen(question, recordOf(question, event)));
    const nextId = isDone ? undefined : firstOpen(awaits)?.id;
    const goOn = () => {
      if (leaves && mayRecord(getState())) dispatch(leaves(opened));
      navigate(page.next);
    };
    const isBegun = nextId !== undefined && answerOf(event.answers, nextId) !== undefined;
    const {scroll, top, next} = useNextInSight(`${nextId} ${isBegun}`);
    const needed = canGoOn ? undefined : firstOpen(needs);
    const missing = useSelector(whatIsMissing, shallowEqual);
    const [presses, setPresses] = useState(0);
    const showMissing = missing?.leads ?? (() => setPresses((count) => count + 1));
    return (
      <>
        <PathwayScreen
          backTarget={page.backTarget}
          scrollRef={scroll}
          actions={
            // both are equally high: nothing moves under the finger that gives the last answer
            canGoOn ? (
              <FullButton text={text} onPress={goOn} />
            ) : (
              <Waiting text={text} missing={missing?.text ?? needed?.text} onPress={showMissing} />
            )
          }
        >
          <View ref={top} style={styles.top} />
          {Above && <Above />}
          {title && <ModalTitle titleText={title} />}
          {Intro && <Intro />}
          <View>
            {asked.map((question, place) => (
              <View
                key={question.id}
                testID={question.name}
                ref={question.id === nextId ? next : undefined}
                style={[
                  styles.question,
                  page.isDense && styles.dense,
                  question.id === nextId && NextMark,
                  page.bringsList?.(question, event) && styles.beforeList,
                ]}
              >
                {presses > 0 && question === needed && <MissingMark key={presses} />}
                <Heading text={page.heads?.(question, event)} />
                <Asked page={page} question={question} onAnswer={onAnswer} />
                {warns && <Warning read={(now) => warns(question, event, now)} />}
                <Moved key={`below ${idsOf(asked.slice(0, place))}`} isAsOpened={event === opened} />
              </View>
            ))}
          </View>
          {Below && <Below />}
        </PathwayScreen>
        {/* an answer may move the next question under the thumb */}
        <SecondTap key={event.version} />
      </>
    );
  };
}

const idsOf = (questions: readonly QuestionDefinition[]) => questions.map(({id}) => id).join();

/**
 * Covers a question that has come in between, and those below it: nobody has seen yet that they moved. The others take
 * the press that has left a field and so brought the new question.
 */
function Moved({isAsOpened}: {isAsOpened: boolean}) {
  const [isInPlace] = useState(isAsOpened);
  return isInPlace ? null : <SecondTap isUnread />;
}

const Warning = ({read}: {read: (now: Date) => string | false | undefined}) => (
  <Caution text={useClock(() => read(new Date()) || '')} />
);

const Heading = ({text}: {text: string | false | undefined}) =>
  text ? <SubTitleText text={text} isBold /> : null;

interface AskedProps {
  page: StepPage;
  question: QuestionDefinition;
  onAnswer: (question: QuestionDefinition, value: unknown) => void;
}

function Asked({page, question, onAnswer}: AskedProps) {
  const {chooses, recordOf = stored} = page;
  const answered = useSelector(({scenario}) => recordOf(question, scenario));
  const inputs = useSelector((state) => page.inputs?.(question, state.scenario, state), shallowEqual);
  const onDropdown = useCallback(
    (reading: EmrReading) => void (chooses && dispatch(chooses(question, reading))),
    [chooses, question],
  );
  return (
    <Question
      {...inputs}
      {...(chooses && {onDropdown})}
      question={question}
      answer={answered}
      onAnswer={onAnswer}
    />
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

const styles = createStyles({
  top: {position: 'absolute', top: 0},
  question: {...MarkedRow, paddingVertical: Space.l},
  beforeList: {marginBottom: 87},
  dense: {paddingVertical: Space.xs, borderBottomWidth: 0},
});
