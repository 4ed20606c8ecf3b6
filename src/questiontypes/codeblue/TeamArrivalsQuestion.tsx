import type {QuestionView} from '../contract';
import {ChoiceCard} from '../controls/ChoiceCard';
import {pressed} from '../controls/pressed';
import {isButtonActive, onTeamArrivalButtonPress, optionAt} from '../operations';

/** When a team was paged and when it arrived. A second press removes the mark. */
export const TeamArrivalsQuestion: QuestionView<'teamArrivals'> = (props) => {
  const {question, answer} = props;
  const press = pressed(onTeamArrivalButtonPress, props);
  return (
    <ChoiceCard
      question={question}
      role="checkbox"
      isChosen={({text = ''}) => !!isButtonActive(answer, text)}
      onPress={(position) => press(optionAt(question.options, position)?.text ?? '')}
    />
  );
};
