import type {QuestionDefinition} from '@/scenariomodel/types';
import {Colors} from '@/ui/theme';

/** Amiodarone has dark letters on its green, and a darker green on white. Both can be read from further away. */
const readable: Record<string, {on: string; as: string}> = {
  [Colors.greenBackground]: {on: Colors.borderColor, as: '#14713F'},
};

/** The colours of a drug. An adult's buttons are filled with the drug's colour. A child's have letters in it. */
export function drugLook({backgroundColor = Colors.darkGrey}: QuestionDefinition, isPALS: boolean) {
  const {on, as} = readable[backgroundColor] ?? {on: Colors.white, as: backgroundColor};
  return isPALS ? {ground: Colors.white, text: as} : {ground: backgroundColor, text: on};
}
