/** The few texts that follow the phone's language; everything else is English. */
import {deviceLocale} from '@/platform/device';

const English = {
  deviceAtt: 'Device Attached',
  patientInitials: 'Patient Initials',
  facility: 'Facility',
  cprInProgress: 'CPR in Progress',
};

type TranslationKey = keyof typeof English;
type Texts = Partial<Record<TranslationKey, string>>;

const Indonesian: Texts = {};

/** By language code. A text that a table lacks shows in English. */
const languages: Record<string, Texts> = {
  af: {},
  am: {},
  ar: {},
  bg: {},
  ca: {},
  cs: {},
  da: {},
  de: {},
  el: {},
  es: {},
  et: {},
  fi: {},
  fil: {},
  fr: {},
  he: {},
  hi: {},
  hr: {},
  hu: {},
  id: Indonesian,
  in: Indonesian,
  it: {},
  ja: {},
  ko: {},
  lt: {},
  lv: {},
  ms: {},
  nb: {},
  nl: {},
  no: {},
  pl: {},
  pt: {},
  ro: {},
  ru: {},
  sk: {},
  sl: {},
  sr: {},
  sv: {},
  sw: {},
  th: {},
  tr: {},
  uk: {},
  vi: {},
  zh: {},
  zu: {},
};

/** "fr-CA" is French. Filipino is the one language with three letters; its first two are Finnish. */
export function languageOf(localeTag: string): string {
  const tag = localeTag.toLowerCase();
  const code = tag.startsWith('fil') ? 'fil' : tag.slice(0, 2);
  return Object.hasOwn(languages, code) ? code : 'en';
}

// Chosen once: another language of the phone shows at the next start.
const ofDevice: Texts = languages[languageOf(deviceLocale())] ?? {};

export const trans = (key: TranslationKey): string => ofDevice[key] ?? English[key];
