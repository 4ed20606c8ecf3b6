/*
 * Drives the editor through the operations of a whole store and reads the results from its
 * `cseditor` state. The first test is one long story in which each step builds on the tree that
 * the steps before it left, so their order matters. It compares the tree being edited with the one
 * that is written out as JSON, since the two may differ.
 */
import {createAppStore} from '@/shell/testing';

import {NodeType} from '../definition/types';
import {childNodes} from './tree';

const {NTCARESCENARIO, NTLABEL, NTPAGE} = NodeType;

test('a tree is built, put in order and pruned', () => {
  const {operations, getState} = createAppStore();
  const editor = () => getState().cseditor;
  const idOf = (title: string) => editor().nodes.find((node) => node.title === title)!.id;
  const titles = (parent: string) => childNodes(idOf(parent), editor().nodes).map(({title}) => title);
  // Reads the tree back from the JSON text, not from the state, to see what would be written out.
  const saved = () => {
    operations.showJSON();
    return JSON.parse(editor().json).scenario;
  };

  operations.newSNode(NTCARESCENARIO, 'root');
  operations.setEditorNode(editor().nodes[0]!);
  for (const title of ['one', 'two', 'three']) operations.newSNodeEditor(NTPAGE, title);
  // The new pages belong to the open node alone until it is committed.
  expect(titles('root')).toEqual([]);
  operations.commitEditorNode();
  expect(titles('root')).toEqual(['one', 'two', 'three']);

  // The first can't go up nor the last down, so these two moves change nothing; only the third
  // swaps 'three' with 'two'.
  operations.moveSNode(idOf('root'), idOf('one'), 'up');
  operations.moveSNode(idOf('root'), idOf('three'), 'down');
  operations.moveSNode(idOf('root'), idOf('three'), 'up');
  expect(titles('root')).toEqual(['one', 'three', 'two']);

  // A copy of a node under a new id, so that committing it adds a node.
  operations.setEditorNode({...editor().nodes[1]!, id: 'label', title: 'label', type: NTLABEL});
  operations.setEditorParentID(idOf('two'));
  const jump = {id: 'jump', action_type: 2, criteria_type: 1, criteria: 0, target: idOf('one')};
  operations.addSAction(null, jump);
  operations.commitEditorNode();
  // Committed twice on purpose: the parent then lists the label twice in the state, but only once
  // in the JSON.
  operations.commitEditorNode();
  expect(titles('two')).toEqual(['label', 'label']);
  const {nodes, actions} = saved();
  expect(nodes.find(({id}: {id: string}) => id === idOf('two')).nodes).toEqual(['label']);
  expect(nodes.at(-1)).toMatchObject({id: 'label', parent_id: idOf('two'), actions: ['jump']});
  expect(actions).toEqual([jump]);

  // The action must go both from the list and from the open node that refers to it.
  operations.removeSAction('jump');
  expect([editor().actions, editor().editorNode.actions]).toEqual([[], []]);
  operations.removeSNode(idOf('two'));
  expect(titles('root')).toEqual(['one', 'three']);
  // The label outlives its parent and is written out without one.
  expect(saved().nodes.at(-1)).toMatchObject({id: 'label', parent_id: ''});

  operations.setEditorNode(editor().nodes[0]!);
  // Looked up now, because `idOf` finds no title once its node is gone.
  const [one, three] = [idOf('one'), idOf('three')];
  operations.removeSNodeEditor(one);
  // Takes a place as well as an id: with 'one' gone, 'three' is at 0.
  operations.removeSNodeEditor(0);
  expect(editor().editorNode.nodes).toEqual([]);
  expect(editor().nodes.map(({id}) => id)).not.toEqual(expect.arrayContaining([one, three]));
});

test('an empty definition as it is shown', () => {
  const {operations, getState} = createAppStore();
  operations.newScenario();
  operations.showJSON();
  const empty = {id: 0, name: 'New Scenario', version: 1, scenario: {nodes: [], actions: []}};
  expect(getState().cseditor).toMatchObject({jsonVisible: true, json: JSON.stringify(empty, null, 2)});
});
