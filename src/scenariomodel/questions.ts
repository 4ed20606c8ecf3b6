/**
 * The fields of a question and of its options, as the protocols have them; those that only one kind of question has
 * stand below. Protocols also come from the server: any `type` may arrive, and any field may be missing.
 */

export interface QuestionDefinition {
  id: number;
  name: string;
  type: string;
  text?: string;
  /** Plain numbers for the energies of earlier shocks, and plain texts where nobody chooses between them. */
  options?: readonly QuestionOption[];

  // Its place
  /** A page of its step, or several. Stroke has it with a capital. */
  pageIndex?: number | readonly number[];
  PageIndex?: number | readonly number[];
  /** Groups of the interventions tree; the two access questions name theirs as a text. */
  groups?: readonly string[] | string;
  excludeFromSort?: boolean;
  ignoreCaseForSorting?: boolean;
  /** What comes first among rows of the same second. */
  cycleOrder?: number;
  bundle?: string;
  /** Ordered by this line, and by others of the heart attack. */
  drug?: string;
  /** The half of a page. */
  part?: number;

  // Texts beside it
  description?: string;
  subTitle?: string;
  subText?: string;
  buttonText?: string;
  placeholder?: string;
  unit?: string;
  units?: string;
  yesText?: string;
  noText?: string;
  pendingText?: string;
  warningText?: string;
  TimerText?: string;
  SecondaryQuestionText?: string;

  // Lists to tick
  ModalTitle?: string;
  ModalSubTitle?: string;
  MeetText?: string;
  NoMeetText?: string;
  DoneText?: string;
  NotDoneText?: string;
  CompleteText?: string;
  OptionsHeader?: string;
  AdditionalOptions?: readonly QuestionOption[];
  AdditionalOptionsHeader?: string;

  // Typed answers
  items?: readonly {id: string; unit?: string; placeholder?: string}[];
  clearOnEntry?: boolean;
  /** The first of several names. The others appear one by one, or at once with `doShowSelf`. */
  firstOne?: boolean;
  doShowSelf?: boolean;
  altStyling?: unknown;

  // In the document, and on the server
  questionLabel?: string;
  docText?: string;
  answerText?: string;
  totalDocText?: string;
  analyticsId?: number;
  answerId?: number;
  answer_id?: number;
  buttonType?: string;

  // Answered from the medical record, by the kinds of vitals, laboratory values, orders and drugs. The limits don't count
  vital?: readonly number[];
  lab?: readonly number[];
  order?: readonly number[];
  med?: readonly number[];
  lowRange?: number;
  highRange?: number;
  /** Of the mean arterial pressure. */
  calcLow?: number;
  calcHigh?: number;
  labName?: string;
  labUnits?: string;
  labLowRange?: number;
  labHighRange?: number;

  // Clocks and drugs of a code, in seconds
  interval?: number;
  warningTime?: number;
  countdown?: number;
  maxDosage?: number;
  maxDosagePals?: number;
  medication?: string;
  miniText?: string;
  startText?: string;
  secondDoseText?: string;
  maxText?: string;
  lockedText?: string;
  unlockMessage?: string;
  backgroundColor?: string;

  // Other entries of a code
  dosage?: string;
  show_route?: boolean;
  noWeightDose?: boolean;
  medcolor?: string;
  chargeText?: string;
  chargeJoulesText?: string;
  shockText?: string;
  preChargeDefib?: {id: number; name: string; text: string};
  showNavArrow?: boolean;
  /** Points of the coma scale: of this answer, or of what was chosen for this part. */
  value?: number;
  count?: number;
}

export interface QuestionOption {
  id?: number;
  text?: string;
  name?: string;
  type?: string;
  description?: string;
  label?: string;
  bundle?: string;
  unit?: string;
  docText?: string;
  image?: string;
  style?: {backgroundColor?: string};
  disabled?: boolean;
  /** In place of its position. */
  optionIndex?: number;
  /** Points of a scale. */
  score?: number;
  /** Whether the criteria ask for it. */
  RequiredAnswer?: boolean;
  showWarning?: boolean;
  warningText?: string;
  /** Has a phone number. */
  callable?: boolean;
  /** The device that a code begins with. */
  initial?: boolean;
  showAnalyze?: boolean;

  // A kind of access has groups as its options, and a group has texts
  options?: readonly unknown[];
  answerIds?: readonly number[];
  allowMulti?: boolean;
  freetext?: readonly string[];
  additional?: Readonly<Record<string, unknown>>;
}
