/** @jest-environment node */
import {spawnSync} from 'node:child_process';
import {readdirSync, readFileSync} from 'node:fs';

/**
 * Source for `node -e`, so process.argv[1] is the first argument after it: a JSON list of [path,
 * text] pairs. Only the rule under test runs, and Promise.all keeps the results in the order of
 * the files.
 */
const program = `
  const {ESLint} = require('eslint');
  const eslint = new ESLint({
    ruleFilter: ({ruleId}) => ruleId === 'app/operations-by-import',
    // the project doesn't know files that don't exist
    overrideConfig: {languageOptions: {parserOptions: {projectService: false}}},
  });
  const lint = async ([filePath, text]) => (await eslint.lintText(text, {filePath}))[0].messages;
  Promise.all(JSON.parse(process.argv[1]).map(lint)).then((found) => console.log(JSON.stringify(found)));
`;

/** The lines of each file with calls that could be imports. */
function byImport(files: [name: string, ...calls: string[]][]): string[][] {
  const texts = files.map(([name, ...calls]) => [
    name,
    calls.map((call) => `operations().${call}();`).join('\n'),
  ]);
  const {stdout} = spawnSync(process.execPath, ['-e', program, JSON.stringify(texts)], {encoding: 'utf8'});
  // A child that fails before it prints leaves stdout empty, and JSON.parse throws here.
  const found: {line: number; ruleId: string}[][] = JSON.parse(stdout);
  return found.map((messages, file) =>
    messages
      .filter(({ruleId}) => ruleId === 'app/operations-by-import')
      .map(({line}) => files[file]![line] as string),
  );
}

test('what can be imported is; only calls that go up, sideways or in a circle take the table', () => {
  expect(
    byImport([
      ['src/scenariomodel/newRule.ts', 'setConnected', 'updateServer', 'startCBTimers'],
      ['src/settings/SignOutButton.tsx', 'logout', 'create'],
      ['src/core/queue/index.ts', 'setAPIToken', 'setConnected'],
    ]),
  ).toEqual([['setConnected', 'updateServer'], ['create'], ['setConnected']]);
});

test('the list of these calls holds none that is no longer made', () => {
  const files = readdirSync('src', {recursive: true, encoding: 'utf8'});
  const made = files
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .flatMap((file) => readFileSync(`src/${file}`, 'utf8').match(/(?<=\boperations\(\)\.)\w+/g) ?? []);
  const listed = readFileSync('src/core/calls.ts', 'utf8').match(/(?<=\| ')\w+/g);
  // Proves that the pattern still finds the list: without a match `listed` is null and the test
  // fails here, before the comparison below.
  expect(listed).toEqual(expect.arrayContaining(['startCBTimers']));
  expect(listed!.filter((name) => !made.includes(name))).toEqual([]);
});
