/*
 * Checks that a dialog about a running code lasts only as long as its reason to ask. Each test
 * opens a code owned by the signed-in user, raises a question, changes the scenario or its owner,
 * and looks at which dialogs are still open.
 */
import {navigate} from '@/core/runtime';
import {askForLostPulse} from '@/frame/askForLostPulse';
import {cancelDialogs, closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';

type Phone = ReturnType<typeof createAppStore>;

const ANN = 7;
const BEN = 8;

/**
 * The locked drug makes pressDrug ask its question instead of giving a dose.
 */
const code = (localId: string) => ({
  ...codeBlue({}),
  patient_scenario_id: localId,
  ownerId: ANN,
  custom: {CB_MODE: 2, EPINEPHRINE_LOCKED: true},
});

function runCode(): Phone {
  const phone = createAppStore();
  phone.dispatch({type: 'SET_USER_ID', payload: ANN});
  phone.dispatch(setScenario(code('code-1')));
  // Choosing a rhythm does nothing on any other screen, so its question would never appear.
  navigate('RhythmAndShockCB');
  return phone;
}
// Closes what a test left open, because openDialogs would still list it in the next one.
afterEach(cancelDialogs);

const HAS_PULSE = {history: [{value: 0, time: '2024-03-05T10:00:00Z', cycle: 1}]};

test.each<[string, (phone: Phone) => unknown]>([
  ['Stop Compressions', ({operations}) => operations.compressionAlert()],
  ['End this Resuscitation', ({operations}) => operations.chooseRhythm(HAS_PULSE)],
  ['Confirm Lost Pulse', () => askForLostPulse(3)],
  ['Warning', ({operations}) => operations.pressDrug(202)],
  ['Confirm Event Removal', ({operations}) => operations.confirmDeleteScenario('code-1')],
])('"%s" goes with the event that it asks about', (title, ask) => {
  const phone = runCode();
  ask(phone);
  expect(openDialogs()).toMatchObject([{title}]);
  phone.dispatch(setScenario(code('code-2')));
  expect(openDialogs()).toEqual([]);
});

test.each<[string, number, (phone: Phone) => unknown]>([
  ['a colleague has taken the code over', 0, ({operations}) => operations.setOwnerId(BEN)],
  ['the code is finished', 0, ({operations}) => operations.updateCustom('CB_MODE', 4)],
  ['the code was opened to be read', 0, ({operations}) => operations.setDisableActiveTab(true)],
  ['the code goes on', 1, ({operations}) => operations.startCycle()],
])('once %s, %i questions stand', (_, standing, happens) => {
  const phone = runCode();
  phone.operations.pressDrug(202);
  // The question is kept from before the change, so that its button can still be pressed after the
  // dialog has gone.
  const [question] = openDialogs() as Question[];
  happens(phone);
  expect(openDialogs()).toHaveLength(standing);
  closeDialog(question!, question!.buttons[0]!.onPress); // a press that was already under way
  // With no question standing, the late press must leave the drug locked. With one standing, it
  // unlocks it.
  expect(phone.getState().scenario.custom.EPINEPHRINE_LOCKED).toBe(!standing);
});
