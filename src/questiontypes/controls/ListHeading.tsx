import type {QuestionDefinition} from '@/scenariomodel/types';
import {ModalTitle, SubTitleText} from '@/ui/titles';

/** What stands above the options of a list. A paragraph comes only with a title. */
export const ListHeading = ({question}: {question: QuestionDefinition}) =>
  question.ModalTitle ? (
    <>
      <ModalTitle titleText={question.ModalTitle} />
      {!!question.ModalSubTitle && <SubTitleText text={question.ModalSubTitle} />}
    </>
  ) : null;
