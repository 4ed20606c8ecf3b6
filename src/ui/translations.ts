/** The few texts in the phone's language. All others are English. */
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

/** The texts by language code. Missing texts are shown in English. */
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

/**
 * Gives the language code: "fr" for "fr-CA". Filipino is the one language with three letters, because its first two
 * mean Finnish.
 */
export function languageOf(localeTag: string): string {
  const tag = localeTag.toLowerCase();
  const code = tag.startsWith('fil') ? 'fil' : tag.slice(0, 2);
  return Object.hasOwn(languages, code) ? code : 'en';
}

// Chosen once: a new phone language shows at the next start.
const ofDevice: Texts = languages[languageOf(deviceLocale())] ?? {};

export const trans = (key: TranslationKey): string => ofDevice[key] ?? English[key];
