/**
 * `operations()` is only for calls that go up or sideways. All others are imports, so that an editor can follow them.
 */
import fs from 'node:fs';
import path from 'node:path';

import {mayImport} from './floors.mjs';
import {leadsTo, read} from './imports.mjs';

/** The file that contains an operation. */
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

/** If several modules have an operation of this name, the last one in the table wins. */
function operation(src, name) {
  const table = path.join(src, 'shell/operations.ts');
  const [, order] = /const modules = \[([^\]]*)\]/.exec(fs.readFileSync(table, 'utf8'));
  const modules = order
    .replace(/\/\/.*/g, '')
    .match(/\w+/g)
    .map((one) => read(table).namespaces.get(one));
  return modules.map((module) => writtenIn(module, name)).findLast(Boolean);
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
        if (!file || !mayImport(src, context.filename, file) || leadsTo(src, file, context.filename)) return;
        context.report({node, messageId: 'byImport', data: {name, file: path.relative(src, file)}});
      },
    };
  },
};
