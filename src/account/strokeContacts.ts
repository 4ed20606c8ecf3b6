/** Whom the stroke pathway offers to call. */
import type {ProtocolDefinition} from '@/scenariomodel/types';

export interface PhoneContactOption {
  text: string;
  /** The phone number. */
  description: string;
  callable: boolean;
}

export interface Communication {
  contact_name: string;
  val: string;
}

/**
 * Counts from 0, so this is the fourth step. A question with one of the names below in another
 * step keeps its own options.
 */
const PHONE_STEP = 3;
const PHONE_QUESTIONS: readonly (string | undefined)[] = ['NeurologistConsult', 'TertiaryCareModal'];

/**
 * "Other" closes the list and can't be called; with no contacts it is the only choice.
 */
export const phoneOptions = (communications: readonly Communication[]): PhoneContactOption[] => [
  ...communications.map(({contact_name, val}) => ({text: contact_name, description: val, callable: true})),
  {text: 'Other', description: '', callable: false},
];

/** The protocol with these contacts as the choices of its two phone questions. */
export function withPhoneOptions(
  protocol: Partial<ProtocolDefinition>,
  options: readonly PhoneContactOption[],
): Partial<ProtocolDefinition> {
  // Copies what it changes and leaves the given protocol alone; each question gets its own array
  // of options.
  const steps = protocol.steps?.map((step, place) =>
    place !== PHONE_STEP
      ? step
      : {
          ...step,
          questions: step.questions.map((question) =>
            PHONE_QUESTIONS.includes(question.name) ? {...question, options: [...options]} : question,
          ),
        },
  );
  return steps ? {...protocol, steps} : protocol;
}
