// npm run bench            the figures of every *.bench.ts file, each beside its yardstick
// npm run bench -- <name>  those whose path holds <name>
// "releases" fetches public applications from the package registry first, so it runs only when it is asked for.
// A figure never fails a build; one that cannot be taken says why.
import { readdirSync } from 'node:fs';
import { basename } from 'node:path';
import { pathToFileURL } from 'node:url';
import { needDisplay, needPrograms, onOwnNode, root, run } from './workshop.mjs';

needPrograms();
await onOwnNode('scripts/bench.mjs');
await needDisplay();
process.chdir(root);
run(process.execPath, ['scripts/build.mjs']);

const names = process.argv.slice(2);
const onlyWhenAsked = './src/find/releases.bench.ts';
const isAsked = path => (names.length ? names.some(name => path.includes(name)) : path !== onlyWhenAsked);
const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .map(path => `./src/${path.replaceAll('\\', '/')}`)
  .filter(path => path.endsWith('.bench.ts') && isAsked(path))
  .sort();
if (!files.length) console.log(`No bench found${names.length ? ` for ${names.join(' ')}` : ''}.`);

// As it is shipped: modules that are loaded one by one call each other through accessors, which would be measured too.
const { build } = await import('vite');
const bundle = async file => {
  // A folder for each: with common modules the second application would have the addresses of the first.
  const outDir = `dist/bench/${file.slice('./src/'.length, -'.bench.ts'.length)}`;
  await build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    build: { ssr: file, outDir, emptyOutDir: false, target: 'node24' },
  });
  return import(pathToFileURL(`${outDir}/${basename(file, '.ts')}.js`));
};
const milliseconds = ms => `${ms.toFixed(ms < 10 ? 2 : 1)} ms`;
const print = {
  figures({ title, beside, figures }) {
    const width = Math.max(...figures.map(({ name }) => name.length));
    console.log(`\n${title}, beside ${beside}`);
    for (const { name, ms, besideMs } of figures) {
      const columns = [milliseconds(ms), milliseconds(besideMs), `${(ms / besideMs).toFixed(1)} x`];
      console.log(`  ${name.padEnd(width)}${columns.map(column => column.padStart(12)).join('')}`);
    }
  },
  table({ title, columns, rows }) {
    const widths = columns.map((_, at) =>
      Math.max(...[columns, ...rows].map(row => (row[1] === undefined ? 0 : (row[at]?.length ?? 0)))),
    );
    const line = row => row.map((cell, at) => (at ? cell.padStart(widths[at] + 2) : cell.padEnd(widths[0])));
    console.log(`\n${title}`);
    for (const row of [columns, ...rows]) console.log(`  ${line(row).join('')}`);
  },
};
/** The figures that have an aim, of all benches. */
const headlines = [];
const isMet = ({ ms, besideMs, atMost }) =>
  ms <= (atMost.ms ?? Infinity) && ms / besideMs <= (atMost.times ?? Infinity);
const aimOf = ({ ms, times }) => [ms && `${ms} ms`, times && `${times} x`].filter(Boolean).join(', ');
const own = { ...console };
for (const file of files) {
  try {
    const module = await bundle(file);
    // The application writes to a log of its own.
    const report = await module.default().finally(() => Object.assign(console, own));
    print[report.figures ? 'figures' : 'table'](report);
    console.log(`  Aim: ${report.aim}`);
    for (const figure of report.figures ?? []) {
      if (!figure.atMost) continue;
      const { name, ms, besideMs, atMost } = figure;
      const times = `${(ms / besideMs).toFixed(1)} x`;
      const verdict = isMet(figure) ? 'met' : 'missed';
      headlines.push([name, milliseconds(ms), milliseconds(besideMs), times, aimOf(atMost), verdict]);
    }
  } catch (error) {
    console.log(`\n${file} gave no figures: ${error?.stack ?? error}`);
    headlines.push([basename(file), '', '', '', '', 'no figures']);
  }
}
if (headlines.length) {
  const columns = ['', 'took', 'yardstick', 'ratio', 'at most', 'aim'];
  print.table({ title: 'Speed at a glance', columns, rows: headlines });
}
process.exit(0);
