import {showDialog} from '@/platform/dialogs';
import {callNumber} from '@/platform/links';

import type {QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {DropDownBox} from '../controls/DropDownBox';
import {ListHeading} from '../controls/ListHeading';
import {ModalList} from '../controls/ModalList';
import {pressed} from '../controls/pressed';
import {contactToCall, toggledOption} from '../operations';

/** Who was consulted. Whoever is ticked can be called at once. */
export const DropDownMultiSelectQuestion: QuestionView<'dropDownMultiSelect'> = (props) => {
  const {question, answer} = props;
  const choose = (position: number) => {
    const number = contactToCall(question, answer, position);
    pressed(toggledOption, props)(position);
    if (number) offerCall(number);
  };
  return (
    <ModalList
      title={question.text}
      opener={(open) => (
        <DropDownBox
          question={question}
          text={answer && question.DoneText}
          placeholder={question.NotDoneText}
          oneLine
          onPress={open}
        />
      )}
    >
      {() => (
        <>
          <ListHeading question={question} />
          <CheckBoxList
            question={question}
            chosen={answer?.selectedIndexes}
            onPress={choose}
            more={({description}) => ({description})}
          />
        </>
      )}
    </ModalList>
  );
};

const offerCall = (number: string) =>
  showDialog(
    `Exit App and Call ${number}?`,
    '',
    [
      {text: 'No', style: 'cancel'},
      {text: 'Yes', onPress: () => callNumber(number)},
    ],
    {dismissable: true},
  );
