/*
 * Lays out the questions of one group and gives each its answer, highlight, weight and dose.
 * Answers go to press, which may name another group to show next. While a group is collecting, the
 * answer shown comes from the collector and not from the scenario, so every question subscribes to
 * both. An answer is dropped if the open event is no longer the one that was open on mount.
 */
import {useCallback, useState, useSyncExternalStore} from 'react';
import {shallowEqual} from 'react-redux';

import {getState} from '@/core/runtime';
import {getDosingWeight, recommendedDose} from '@/protocols';
import {Question} from '@/questiontypes/Question';
import {lastTyped} from '@/scenariomodel/code/doses';
import {answersThatStand} from '@/scenariomodel/document/standing';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {useSelector} from '@/ui/useSelector';

import {collectedEntries, onCollectorChange} from '../interventions/collector';
import {collectedAnswer, isCollecting, isHighlighted, press} from '../interventions/entries';
import {Columns} from './Columns';

/** Redraws the component when a collected entry is added, changed or saved. */
export const useCollected = () => useSyncExternalStore(onCollectorChange, collectedEntries, collectedEntries);

/**
 * Reads the store at the moment of the call, so a handler sees a newly opened event even before
 * the component has redrawn.
 */
const openEvent = () => getState().scenario.patient_scenario_id;

interface InterventionQuestionsProps {
  /** The name of the group that they are shown in. */
  group: string;
  questions: readonly QuestionDefinition[];
  show: (group: string) => void;
}

export function InterventionQuestions({group, questions, show}: InterventionQuestionsProps) {
  // React calls the function once, on mount, and the id then stays fixed. Reading it anew on each
  // render would make the comparison in onAnswer useless.
  const [event] = useState(openEvent);
  const onAnswer = useCallback(
    (question: QuestionDefinition, value: unknown) => {
      // if another patient's event opens, the field is left and still reports its text
      if (event !== openEvent()) return;
      // An empty result means that the user stays in this group.
      const next = press(group, question, value);
      if (next) show(next);
    },
    [event, group, show],
  );
  // One counter is enough to widen the columns of the whole group from 260 to 290, so they all
  // keep the same width.
  return (
    <Columns width={questions.some(isCounted) ? 290 : 260}>
      {questions.map((question) => (
        <InterventionQuestion key={question.id} group={group} question={question} onAnswer={onAnswer} />
      ))}
    </Columns>
  );
}

/** The buttons of a counter leave little room for a long name. */
const isCounted = ({type}: QuestionDefinition) => type === 'interCounter';

interface InterventionQuestionProps {
  group: string;
  question: QuestionDefinition;
  onAnswer: (question: QuestionDefinition, value: unknown) => void;
}

function InterventionQuestion({group, question, onAnswer}: InterventionQuestionProps) {
  // The selectors below read only the scenario. This subscription is what redraws the question
  // when its collected answer changes.
  useCollected();
  const stored = useSelector(({scenario}) => answersThatStand(scenario)[question.id]);
  // Takes the group as well as the question, because the same question can be shown in more than
  // one group.
  const isActive = useSelector(({scenario}) => isHighlighted(group, question, answersThatStand(scenario)));
  // Looked up only for questions that are cleared on entry; the others get null, which is passed
  // on as undefined. The shallow comparison avoids a redraw when a new object has the same
  // content.
  const last = useSelector(
    ({scenario}) => (question.clearOnEntry ? lastTyped(question, scenario) : null),
    shallowEqual,
  );
  const weight = useSelector(({scenario}) => getDosingWeight(scenario.answers));
  // Compared by content for the same reason: an equal dose in a new object must not redraw the
  // question.
  const dose = useSelector(({scenario}) => recommendedDose(question, scenario.answers), shallowEqual);
  return (
    <Question
      question={question}
      answer={isCollecting(group) ? collectedAnswer(group, question) : stored}
      currentValue={isActive}
      weight={weight}
      dose={dose}
      last={last ?? undefined}
      group={group}
      onAnswer={onAnswer}
    />
  );
}
