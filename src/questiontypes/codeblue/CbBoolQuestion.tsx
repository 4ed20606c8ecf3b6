/*
 * Draws the options of a question as radio choices on a card and sends a press on through
 * chosenValue.
 */
import type {QuestionView} from '../contract';
import {ChoiceCard} from '../controls/ChoiceCard';
import {pressed} from '../controls/pressed';
import {chosenValue} from '../operations';

/** One of two short answers about pupils, reflexes and sedation. */
export const CbBoolQuestion: QuestionView<'cbBool'> = (props) => {
  // A list stored as the answer marks no option as chosen.
  const chosen = props.answer?.answer;
  return (
    <ChoiceCard
      question={props.question}
      role="radio"
      isChosen={({id}) => !!chosen && !Array.isArray(chosen) && chosen.id === id}
      onPress={pressed(chosenValue, props)}
    />
  );
};
