import {useState} from 'react';

import type {QuestionView} from '../contract';
import {RadioList} from '../controls/RadioList';
import {earlierValue} from '../operations';

/** One choice about the time before the app was in use. It is stored when its editor saves. */
export const RadioMultiChoiceQuestion: QuestionView<'radioMultiChoice'> = ({
  question,
  answer,
  edited,
  onButtonPress,
}) => {
  const [chosen, setChosen] = useState(edited?.value);
  const choose = (position: number) => {
    setChosen(position);
    onButtonPress(earlierValue(question, answer, position, new Date()));
  };
  return <RadioList question={question} chosen={chosen} onChoose={choose} />;
};
