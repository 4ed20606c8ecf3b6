import type {ReactNode} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';

import {optionAt} from '../operations';
import {CheckBoxList, type CheckBoxListProps} from './CheckBoxList';
import {DropDownBox} from './DropDownBox';
import {ModalList} from './ModalList';

interface DropDownSelectProps extends Pick<CheckBoxListProps, 'more'> {
  question: QuestionDefinition;
  /** Shown above the box and the list. The default is the question's text. */
  title?: string;
  /** The position of the chosen option. */
  chosen: unknown;
  placeholder?: string;
  /** Shown in the list, above the options. */
  heading?: ReactNode;
  /** Also runs if the chosen option is pressed again. */
  onChoose: (position: number) => void;
}

/** Chooses one option from a full-screen list, which then closes. */
export const DropDownSelect = ({
  question,
  title = question.text,
  chosen,
  placeholder,
  heading,
  more,
  onChoose,
}: DropDownSelectProps) => (
  <ModalList
    title={title}
    opener={(open) => (
      <DropDownBox
        question={question}
        title={title}
        text={optionAt(question.options, chosen)?.text}
        placeholder={placeholder}
        onPress={open}
      />
    )}
  >
    {(close) => (
      <>
        {heading}
        <CheckBoxList
          question={question}
          single
          chosen={[chosen]}
          more={more}
          onPress={(position) => {
            close();
            onChoose(position);
          }}
        />
      </>
    )}
  </ModalList>
);
