/** The guided procedures on a new server. */
const node = (id: string, parent_id: string, type: number, title: string, nodes: string[], more = {}) => ({
  id,
  parent_id,
  value_id: 0,
  title,
  weight: 0,
  type,
  actions: [],
  nodes,
  props: [],
  ...more,
});

/** `weight` limits the action to an answer with the same weight. */
const action = (id: string, action_type: number, target: string, weight?: number) => ({
  id,
  action_type,
  criteria_type: weight === undefined ? 1 : 2,
  criteria: weight ?? 0,
  target,
});

const facialDroop = {
  nodes: [
    node('check', '', 2, 'Facial Droop Check', ['ask', 'call', 'home']),
    node('ask', 'check', 3, 'Check', ['droop', 'onset', 'since']),
    node('droop', 'ask', 5, 'Does one side of the face droop?', ['yes', 'no'], {
      actions: ['to-call', 'to-home'],
    }),
    node('yes', 'droop', 7, 'Yes', [], {weight: 1}),
    node('no', 'droop', 7, 'No', []),
    node('onset', 'ask', 8, 'When was the patient last known well?', [], {actions: ['start-clock']}),
    node('since', 'ask', 11, 'Since then', []),
    node('call', 'check', 3, 'Call the stroke team', []),
    node('home', 'check', 3, 'Go on with the examination', []),
  ],
  actions: [
    action('to-call', 2, 'call', 1),
    action('to-home', 2, 'home', 0),
    action('start-clock', 5, 'since'),
  ],
};

export const startDefinitions = (): Record<string, unknown>[] => [
  {
    id: 1,
    care_scenario_id: 1,
    name: 'Facial Droop Check',
    version: 1,
    scenario: JSON.stringify(facialDroop),
  },
  {id: 2, care_scenario_id: 2, name: 'Falls', version: 1, scenario: ''},
];
