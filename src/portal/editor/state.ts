import {field, sliceFields, type StateOf} from '@/core/store';
import {ReportLoadStatus} from '@/scenariomodel/constants';

import type {CareScenarioAction, CareScenarioNode, ListedDefinition} from '../definition/types';
import {removeFirst, replaceFirst} from '../lists';

/** Stands in the form until a node is edited. */
const NO_NODE: CareScenarioNode = {
  id: 'INVALID',
  title: 'INVALID',
  weight: 0,
  type: 0,
  actions: [],
  nodes: [],
};

/** For the hospital's portal: the definition that is being edited, with one of its nodes in a form. */
const fields = {
  list: field([] as ListedDefinition[], 'SET_SCENARIO_LIST'),
  /** 0 until the server has stored it. */
  id: field(0, 'SET_SCENARIO_ID'),
  name: field('', 'SET_SCENARIO_NAME'),
  active: field(false),
  version: field(1, 'SET_SCENARIO_VERSION'),
  /** The node that gets the edited one as a child. */
  editorParentID: field('', 'SET_PARENT_ID'),
  editorVisible: field(false),
  editorNode: field(NO_NODE, 'SET_EDITOR_NODE'),
  nodes: field([] as CareScenarioNode[], 'SET_SNODES'),
  actions: field([] as CareScenarioAction[], 'SET_SACTIONS'),
  json: field('', 'SET_JSON'),
  jsonVisible: field(false, 'SET_JSON_VISIBLE'),
  saveStatus: field(ReportLoadStatus.NONE as number, 'SET_SAVE_STATUS'),
};

export type EditorState = StateOf<typeof fields>;

const hasId =
  (id: string) =>
  (entry: {id: string}): boolean =>
    entry.id === id;

const add =
  <Name extends 'nodes' | 'actions' | 'list'>(name: Name) =>
  (state: EditorState, entry: EditorState[Name][number]): EditorState => ({
    ...state,
    [name]: [...state[name], entry],
  });
const update =
  <Name extends 'nodes' | 'actions'>(name: Name) =>
  (state: EditorState, entry: EditorState[Name][number]): EditorState => ({
    ...state,
    [name]: replaceFirst<{id: string}>(state[name], hasId(entry.id), entry),
  });
const remove =
  (name: 'nodes' | 'actions') =>
  (state: EditorState, id: string): EditorState => ({
    ...state,
    [name]: removeFirst<{id: string}>(state[name], hasId(id)),
  });

export const {reducer} = sliceFields(fields, {
  ADD_SCENARIO_LIST: add('list'),
  ADD_SNODE: add('nodes'),
  UPDATE_SNODE: update('nodes'),
  REMOVE_SNODE: remove('nodes'),
  ADD_SACTION: add('actions'),
  UPDATE_SACTION: update('actions'),
  REMOVE_SACTION: remove('actions'),
  SHOW_EDITOR: (state: EditorState) => ({...state, editorVisible: true}),
  HIDE_EDITOR: (state: EditorState) => ({...state, editorVisible: false}),
});
