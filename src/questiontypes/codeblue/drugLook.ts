import type {QuestionDefinition} from '@/scenariomodel/types';
import {Colors} from '@/ui/theme';

/** Dark letters on amiodarone's green, and a deeper green on white: both are read from further away. */
const readable: Record<string, {on: string; as: string}> = {
  [Colors.greenBackground]: {on: Colors.borderColor, as: '#14713F'},
};

/** A drug's colour is the ground of an adult's buttons, and of a child's the letters. */
export function drugLook({backgroundColor}: QuestionDefinition, isPALS: boolean) {
  const {on, as} = readable[backgroundColor] ?? {on: Colors.white, as: backgroundColor};
  return isPALS ? {ground: Colors.white, text: as} : {ground: backgroundColor as string, text: on};
}
