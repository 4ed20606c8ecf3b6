/*
 * Keeps a list of consulted people and offers to phone one when a press calls for it. The tick and
 * the call are separate steps: the press is stored first, and the dialog comes afterwards.
 */
import {showDialog} from '@/platform/dialogs';
import {callNumber} from '@/platform/links';

import type {QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {pressed} from '../controls/pressed';
import {TickList} from '../controls/TickList';
import {contactPlaces, contactToCall, toggledContact} from '../operations';

/** Asks who was consulted. A ticked person can be called at once. */
export const DropDownMultiSelectQuestion: QuestionView<'dropDownMultiSelect'> = (props) => {
  const {question, answer} = props;
  const choose = (position: number) => {
    // This looks at the answer as it was before the press, together with the position pressed.
    const number = contactToCall(question, answer, position);
    pressed(toggledContact, props)(position);
    if (number) offerCall(number);
  };
  return (
    <TickList
      question={question}
      text={answer && question.DoneText}
      placeholder={question.NotDoneText}
      oneLine
    >
      <CheckBoxList
        question={question}
        chosen={contactPlaces(question, answer)}
        onPress={choose}
        more={({description}) => ({description})}
      />
    </TickList>
  );
};

/**
 * Only "Yes" starts the call. "No" or dismissing the dialog leaves the tick as it is.
 */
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
