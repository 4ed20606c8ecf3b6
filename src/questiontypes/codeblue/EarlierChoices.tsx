/**
 * A choice about the time before the app was in use. The editor stores it later, so the list itself remembers the
 * press.
 */
import {useState} from 'react';

import {Questions} from '@/scenariomodel/keys';

import type {QuestionView} from '../contract';
import {pressed} from '../controls/pressed';
import {RadioList, type RadioListProps} from '../controls/RadioList';
import {chosenDose, earlierRhythm, earlierValue, listOf} from '../operations';

/**
 * The initial choice counts only when the list is first mounted. After that the mark follows the
 * presses, and a later change of the edited value doesn't move it.
 */
function EarlierChoice({chosen: initial, onChoose, ...list}: RadioListProps) {
  const [chosen, setChosen] = useState(initial);
  // Marks the option here and reports it as well, since the mark can't wait for the stored value
  // to return.
  const choose = (position: number) => {
    setChosen(position);
    onChoose(position);
  };
  return <RadioList {...list} chosen={chosen} onChoose={choose} />;
}

/**
 * The edited value is itself the position of an option, so it can mark the list directly.
 */
export const RadioMultiChoiceQuestion: QuestionView<'radioMultiChoice'> = ({edited, ...props}) => (
  <EarlierChoice
    question={props.question}
    chosen={edited?.value}
    onChoose={pressed(earlierValue<number>, props)}
  />
);

export const RadioHeartRhythmQuestion: QuestionView<'radioHeartRhythm'> = ({edited, ...props}) => (
  <EarlierChoice question={props.question} chosen={edited?.value} onChoose={pressed(earlierRhythm, props)} />
);

export const DosageSelectQuestion: QuestionView<'dosageSelect'> = ({edited, ...props}) => (
  <EarlierChoice question={props.question} chosen={edited?.value} onChoose={pressed(chosenDose, props)} />
);

/** The options are the energies. */
export const RadioShockSequenceQuestion: QuestionView<'radioShockSequence'> = ({edited, ...props}) => {
  // Here the stored value is the energy, not its position. With the options 120 and 200, a press
  // at position 1 reports 200, and a stored 200 marks position 1 again. An energy that isn't in
  // the list gives -1, which matches no option.
  const energies = listOf<number>(props.question.options);
  const choose = pressed(earlierValue<number>, props);
  return (
    <EarlierChoice
      question={props.question}
      texts={energies.map((energy) => `${energy}J`)}
      chosen={energies.findIndex((energy) => energy === edited?.value)}
      onChoose={(position) => choose(energies[position]!)}
    />
  );
};

/**
 * The order must agree with positionOf and with the handlers below, which take position 0 as yes.
 */
const yesOrNo = ['Yes', 'No'];
/**
 * Compares strictly, so that a missing answer gives -1 and isn't shown as No: true gives 0 and
 * false gives 1.
 */
const positionOf = (value: unknown) => [true, false].findIndex((each) => each === value);

/** Yes or no. Only the pulse before the code is stored later by an editor; all others are stored at once. */
export const RadioBooleanQuestion: QuestionView<'radioBoolean'> = ({edited, ...props}) => {
  const {question, answer, onButtonPress} = props;
  const choose = pressed(earlierValue<boolean>, props);
  return question.id === Questions.EARLIER_PULSE ? (
    <EarlierChoice
      question={question}
      texts={yesOrNo}
      chosen={positionOf(edited?.value)}
      onChoose={(position) => choose(position === 0)}
    />
  ) : (
    <RadioList
      question={question}
      texts={yesOrNo}
      chosen={positionOf(answer?.answer)}
      onChoose={(position) => onButtonPress(position === 0)}
    />
  );
};
