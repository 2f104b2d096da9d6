// npm test            types, lint, import law and every test
// npm test -- <name>  the tests whose file name holds <name>
import { spawn } from 'node:child_process';
import { needDisplay, needPrograms, onOwnNode, root, run } from './workshop.mjs';

await onOwnNode('scripts/test.mjs');
needPrograms({ display: true });
await needDisplay();

const names = process.argv.slice(2);
const node = process.execPath;
const checks = [
  ['types', 'node_modules/typescript/bin/tsc', []],
  ['lint', 'node_modules/@biomejs/biome/bin/biome', ['check', '--diagnostic-level=warn']],
  ['imports', 'scripts/import-law.mjs', []],
];

function check([name, script, args]) {
  return new Promise(resolve => {
    const child = spawn(node, [script, ...args], { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] });
    let output = '';
    child.stdout.on('data', data => {
      output += data;
    });
    child.stderr.on('data', data => {
      output += data;
    });
    child.on('exit', code => {
      console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name}`);
      if (code !== 0) console.log(output);
      resolve(code === 0);
    });
  });
}

const clean = names.length ? [true] : await Promise.all(checks.map(check));
if (!names.length) run(node, ['scripts/build.mjs']);
const tests = spawn(node, ['node_modules/vitest/vitest.mjs', 'run', ...names], {
  cwd: root,
  stdio: 'inherit',
});
tests.on('exit', code => process.exit(clean.every(Boolean) ? (code ?? 1) : 1));
