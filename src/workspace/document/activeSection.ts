import type {RouteKey} from '@/shell/routes';

type Titles = readonly string[];

const newestCare = (titles: Titles) => titles.findLast((title) => title.includes('Post-Resuscitation Care'));

/** The phase that the team works in. "Notes", "Totals" and "Lead Provider Summary" stand behind it, later the outcome. */
const newestPhase = (titles: Titles) => (titles.at(-4) === 'Outcome' ? titles.at(-5) : titles.at(-4));

const SECTIONS: {[Route in RouteKey]?: (titles: Titles) => string | undefined} = {
  DiagnosticScreenCB: () => 'Initial Assessment',
  CBPathway: () => 'Initial Assessment',
  RespArrestCB: () => 'Unstable Patient',
  RhythmAndShockCB: newestPhase,
  MainCompressionCB: newestPhase,
  Invite: newestPhase,
  Interventions: newestPhase,
  AedCB: newestPhase,
  PatientInfo: () => 'Resuscitation Staff',
  CodeBlueStaffPage: () => 'Resuscitation Staff',
  RoscCB: newestCare,
  EndCodeDisposition: () => 'Post-Resuscitation Disposition',
};

/** The section of a code's document that belongs to the screen which the user came from. */
export const activeSection = (cameFrom: string, titles: Titles): string =>
  (Object.hasOwn(SECTIONS, cameFrom) && SECTIONS[cameFrom as RouteKey]?.(titles)) || '';
