import {present} from '@/core/present';
import type {QuestionOption} from '@/scenariomodel/types';

import type {QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';
import {chosenValue} from '../operations';

/** One value from a list, for example the size of a pupil. */
export const CbDropdownQuestion: QuestionView<'cbDropdown'> = ({question, answer, onButtonPress}) => {
  const stored = Array.isArray(answer?.answer) ? undefined : answer?.answer;
  const isStored = (option: QuestionOption | null) => stored?.id != null && option?.id === stored.id;
  return (
    <DropDownSelect
      question={question}
      chosen={question.options?.findIndex(isStored)}
      placeholder={stored?.value ?? '--Select--'} // also shows a value that the protocol no longer has
      onChoose={(position) => onButtonPress(chosenValue(question, answer, position, present())!)}
    />
  );
};
