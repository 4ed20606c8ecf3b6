/** Finds out which files each file needs while the app runs. Two files may not need each other. */
import fs from 'node:fs';
import path from 'node:path';

import ts from 'typescript';

import {mayImport} from './floors.mjs';

const files = new Map();

/** What a file exports itself, what it exports from others, and what it imports while the app runs. */
export function read(file) {
  const {mtimeMs} = fs.statSync(file);
  const known = files.get(file);
  if (known?.mtimeMs === mtimeMs) return known;

  const found = {mtimeMs, own: [], handedOn: [], namespaces: new Map(), imports: []};
  const {statements} = ts.createSourceFile(file, fs.readFileSync(file, 'utf8'), ts.ScriptTarget.Latest);
  for (const node of statements) {
    const target = node.moduleSpecifier && !isTypeOnly(node) && resolve(file, node.moduleSpecifier.text);
    if (target) {
      found.imports.push(target);
      const names = node.exportClause?.elements?.map(({name, propertyName = name}) => [
        name.text,
        propertyName.text,
      ]);
      if (ts.isExportDeclaration(node)) found.handedOn.push({target, names});
      const bindings = node.importClause?.namedBindings;
      if (bindings && ts.isNamespaceImport(bindings)) found.namespaces.set(bindings.name.text, target);
    }
    if (node.modifiers?.some(({kind}) => kind === ts.SyntaxKind.ExportKeyword))
      for (const {name} of node.declarationList?.declarations ?? [node]) found.own.push(name?.text);
  }
  files.set(file, found);
  return found;
}

const isTypeOnly = (node) => node.isTypeOnly || node.importClause?.isTypeOnly;

function resolve(from, name) {
  const src = from.slice(0, from.lastIndexOf(`${path.sep}src${path.sep}`) + 5);
  const file = name.startsWith('@/') ? path.join(src, name.slice(2)) : path.resolve(path.dirname(from), name);
  if (!/^(@\/|\.)/.test(name)) return undefined;
  return ['.ts', '.tsx', '/index.ts'].map((end) => file + end).find((one) => fs.existsSync(one));
}

/**
 * Whether a file needs the other one, directly or through its imports. The search stays on the same floor and below,
 * because nothing leads up.
 */
export function leadsTo(src, file, goal, seen = new Set()) {
  if (file === goal) return true;
  if (seen.has(file) || !mayImport(src, file, goal)) return false;
  seen.add(file);
  return read(file).imports.some((next) => leadsTo(src, next, goal, seen));
}

export const noCycle = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {cycle: '{{file}} needs this file too: move what both need to a third.'},
  },
  create(context) {
    const src = path.join(context.cwd, 'src');
    const seen = new Set();
    const check = (node) => {
      if (!node.source || node.importKind === 'type' || node.exportKind === 'type') return;
      const file = resolve(context.filename, node.source.value);
      if (file && leadsTo(src, file, context.filename, seen))
        context.report({node, messageId: 'cycle', data: {file: node.source.value}});
    };
    return {ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check};
  },
};
