/** The floors of the app: a file imports from its own floor or from below, and areas don't import each other. */
import path from 'node:path';

/**
 * The first match counts, so questiontypes/operations has to stand before questiontypes, or its
 * files would land on floor 4.
 */
const FLOORS = [
  ['shell', 6],
  ['account', 5],
  ['codeblue', 5],
  ['workspace', 5],
  ['eventlists', 5],
  ['pathways', 5],
  ['settings', 5],
  ['portal', 5],
  ['questiontypes/operations', 2],
  ['questiontypes', 4],
  ['frame', 4],
  ['ui', 3],
  ['scenariomodel', 2],
  ['protocols', 2],
  ['core', 1],
  ['platform', 0],
];
const AREA_FLOOR = 5;

const place = (src, file) => {
  // The slash at the end lets an import of the bare folder, such as @/ui, match too, while a
  // folder that merely begins with the same letters doesn't.
  const inside = `${path.relative(src, file).split(path.sep).join('/')}/`;
  const found = FLOORS.find(([folder]) => inside.startsWith(`${folder}/`));
  return found && {folder: found[0], floor: found[1]};
};

const isUp = (from, to) => to.floor > from.floor;
/**
 * Only floor 5 is divided this way: codeblue may not import pathways, but questiontypes and frame,
 * both on floor 4, may import each other.
 */
const isSideways = (from, to) =>
  to.folder !== from.folder && to.floor === AREA_FLOOR && from.floor === AREA_FLOOR;

export function mayImport(src, importer, file) {
  const [from, to] = [place(src, importer), place(src, file)];
  // A file outside the listed folders has no floor, so nothing is forbidden to it or about it.
  return !from || !to || !(isUp(from, to) || isSideways(from, to));
}

export const floors = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      up: '{{from}} (floor {{fromFloor}}) may not import {{to}} (floor {{toFloor}}): go through core/runtime, or move what both need down.',
      sideways: '{{from}} may not import {{to}}: what two areas need stands one floor lower.',
    },
  },
  create(context) {
    const src = path.join(context.cwd, 'src');
    const from = place(src, context.filename);
    if (!from) return {};

    const check = (node, kind) => {
      const target = node.source?.value;
      // An import of types alone is gone when the app runs, so it may cross floors.
      if (typeof target !== 'string' || kind === 'type') return;
      // The name of a package gives false here and passes unchecked.
      const file = target.startsWith('@/')
        ? path.join(src, target.slice(2))
        : target.startsWith('.') && path.resolve(path.dirname(context.filename), target);
      const to = file && place(src, file);
      if (!to || to.folder === from.folder) return;
      const data = {from: from.folder, to: to.folder, fromFloor: from.floor, toFloor: to.floor};
      if (isUp(from, to)) context.report({node, messageId: 'up', data});
      else if (isSideways(from, to)) context.report({node, messageId: 'sideways', data});
    };
    return {
      ImportDeclaration: (node) => check(node, node.importKind),
      ExportNamedDeclaration: (node) => check(node, node.exportKind),
      ExportAllDeclaration: (node) => check(node, node.exportKind),
      ImportExpression: (node) => check(node, 'value'),
    };
  },
};
