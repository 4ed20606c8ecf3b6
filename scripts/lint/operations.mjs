/** `operations()` is for calls that go up or sideways. Whatever can be imported is, so that an editor leads to it. */
import fs from 'node:fs';
import path from 'node:path';

import ts from 'typescript';

import {mayImport} from './floors.mjs';

const files = new Map();

/** What a file exports by itself, hands on from others, and imports while the app runs. */
function read(file) {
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

/** The file in which an operation is written. */
function writtenIn(file, name) {
  const {own, handedOn} = read(file);
  if (own.includes(name)) return file;
  for (const {target, names} of handedOn) {
    const inner = names ? names.find(([outer]) => outer === name)?.[1] : name;
    const found = inner && writtenIn(target, inner);
    if (found) return found;
  }
  return undefined;
}

/** Of several modules with the same name, the last in the table wins. */
function operation(src, name) {
  const table = path.join(src, 'shell/operations.ts');
  const [, order] = /const modules = \[([^\]]*)\]/.exec(fs.readFileSync(table, 'utf8'));
  const modules = order
    .replace(/\/\/.*/g, '')
    .match(/\w+/g)
    .map((one) => read(table).namespaces.get(one));
  return modules.map((module) => writtenIn(module, name)).findLast(Boolean);
}

/** An import of a file that needs this one itself would be a cycle. */
function leadsTo(file, goal, seen = new Set()) {
  if (file === goal) return true;
  if (seen.has(file)) return false;
  seen.add(file);
  return read(file).imports.some((next) => leadsTo(next, goal, seen));
}

export const operationsByImport = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      byImport: 'Import {{name}} from {{file}}, and dispatch it: operations() is for calls that go up.',
    },
  },
  create(context) {
    const src = path.join(context.cwd, 'src');
    return {
      'MemberExpression[object.type="CallExpression"][object.callee.name="operations"]'(node) {
        const {name} = node.property;
        const file = !node.computed && operation(src, name);
        if (!file || !mayImport(src, context.filename, file) || leadsTo(file, context.filename)) return;
        context.report({node, messageId: 'byImport', data: {name, file: path.relative(src, file)}});
      },
    };
  },
};
