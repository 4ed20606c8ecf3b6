import type {ReactNode} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';

import {optionAt} from '../operations';
import {CheckBoxList, type CheckBoxListProps} from './CheckBoxList';
import {DropDownBox} from './DropDownBox';
import {ModalList} from './ModalList';

interface DropDownSelectProps extends Pick<CheckBoxListProps, 'more'> {
  question: QuestionDefinition;
  /** Above the box and the list; the question's text unless given. */
  title?: string;
  /** The position of the chosen option. */
  chosen: unknown;
  placeholder?: string;
  /** Stands in the list, above the options. */
  heading?: ReactNode;
  /** Also called for the option that is already chosen. */
  onChoose: (position: number) => void;
}

/** One option out of a list over the whole screen, which closes on the choice. */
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
