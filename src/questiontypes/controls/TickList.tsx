import type {ReactNode} from 'react';

import {ModalTitle, SubTitleText} from '@/ui/titles';

import {DropDownBox, type DropDownBoxProps} from './DropDownBox';
import {ModalList} from './ModalList';

interface TickListProps extends Omit<DropDownBoxProps, 'onPress'> {
  /** The options. */
  children: ReactNode;
}

/** A list in which several options can be ticked, and a box that sums them up. It stays open until it is closed. */
export const TickList = ({children, ...box}: TickListProps) => {
  const {text, ModalTitle: title, ModalSubTitle: paragraph} = box.question;
  return (
    <ModalList title={text} opener={(open) => <DropDownBox {...box} onPress={open} />}>
      {() => (
        <>
          {!!title && <ModalTitle titleText={title} />}
          {!!title && !!paragraph && <SubTitleText text={paragraph} />}
          {children}
        </>
      )}
    </ModalList>
  );
};
