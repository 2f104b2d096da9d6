// npm test            types, lint, import law and every test
// npm test -- <name>  the tests whose file name holds <name>
import { spawn } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { listTextFiles } from './list-text-files.mjs';
import {
  cacheFolder,
  endStrays,
  endTogether,
  needOwnFolder,
  needPrograms,
  onOwnNode,
  root,
  run,
} from './workshop.mjs';

// Some tests try how windows behave under a window manager.
needPrograms({ welcome: ['openbox'] });
await onOwnNode('scripts/test.mjs');
needOwnFolder();
listTextFiles();

const names = process.argv.slice(2);
/** More failed files than these are no accident. */
const mostDoubtful = 3;
const node = process.execPath;
const checks = [
  ['types', 'node_modules/typescript/bin/tsc', []],
  ['lint', 'node_modules/@biomejs/biome/bin/biome', ['check', '--diagnostic-level=warn']],
  ['imports', 'scripts/import-law.mjs', []],
];

function check([name, script, args]) {
  return new Promise(resolve => {
    const child = endTogether(
      spawn(node, [script, ...args], { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] }),
    );
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream.on('data', data => {
        output += data;
      });
    }
    child.on('exit', code => {
      console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name}`);
      if (code !== 0) console.log(output);
      resolve(code === 0);
    });
  });
}

/** Roads go through the application as it is built. */
const walksRoads = ['src', 'test']
  .flatMap(folder =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map(path => join(folder, path)),
  )
  .some(path => path.includes('.road.test.') && (!names.length || names.some(name => path.includes(name))));

const failedChecks = names.length
  ? 0
  : (await Promise.all(checks.map(check))).filter(isGood => !isGood).length;
if (walksRoads) run(node, ['scripts/build.mjs']);

const results = join(cacheFolder(), 'tests.json');

/** Runs the tests of these names, or all, and gives what became of them. */
async function runTests(chosen) {
  rmSync(results, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`];
  const tests = endTogether(
    spawn(node, ['node_modules/vitest/vitest.mjs', 'run', ...reporters, ...chosen], {
      cwd: root,
      stdio: 'inherit',
      env: { ...process.env, VORN_TEST_RUN: String(process.pid) },
    }),
  );
  const code = await new Promise(resolve => tests.once('exit', resolve));
  await endStrays(`VORN_TEST_RUN=${process.pid}`);
  if (!existsSync(results)) {
    console.error('The tests did not run to their end.');
    process.exit(code || 1);
  }
  return { isGood: code === 0, ...JSON.parse(readFileSync(results, 'utf8')) };
}

const filesOf = ({ testResults }) =>
  testResults.filter(({ status }) => status === 'failed').map(({ name }) => relative(root, name));

const first = await runTests(names);
const { numPassedTests: passed, numFailedTests: failed, numPendingTests: skipped } = first;
if (failedChecks) console.log(`${failedChecks} of types, lint and imports failed, see above.`);
console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`);

// Browsers under load can do what no test foresees. What fails again by itself is a fault; what does not is told of,
// for it is one, too, in the product or in its test. Where there is none, the first answer counts.
const doubtful = filesOf(first);
const mayBeAccident =
  doubtful.length <= mostDoubtful && doubtful.every(name => /\.(page|road)\.test\./.test(name));
let isGood = first.isGood;
if (!isGood && doubtful.length && mayBeAccident) {
  console.log(`Once more: ${doubtful.join(', ')}`);
  isGood = (await runTests(doubtful)).isGood;
  if (isGood) console.log(`UNSTABLE, passed only the second time: ${doubtful.join(', ')}`);
}
process.exit(failedChecks || !isGood ? 1 : 0);
