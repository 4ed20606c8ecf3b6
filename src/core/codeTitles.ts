/** Titles under which a running code goes on. */
const CODE_TITLES: ReadonlySet<string> = new Set([
  'Code Blue',
  'Document View',
  'PreCodeDocumentation',
  'Invite',
  'Patient',
  'LoadingView',
  'Team User',
  'ManageNotes',
  'Interventions',
  'CBPhoto',
]);

export const keepsCodeRunning = (title: string): boolean => CODE_TITLES.has(title);
