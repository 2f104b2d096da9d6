// Builds what is stale. `--force` builds everything; `--quiet` leaves warnings to those who change the code.
import { createHash } from 'node:crypto';
import { cpSync, existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { listTextFiles } from './list-text-files.mjs';
import { cacheFolder, needOwnFolder, onOwnNode, root } from './workshop.mjs';

await onOwnNode('scripts/build.mjs');
process.chdir(root);
listTextFiles();

/** Everything that a bundle can hold; a change of names, sizes or times makes the last build stale. */
function fingerprint() {
  const hash = createHash('sha256');
  for (const folder of ['src', 'resources']) {
    for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
      const { size, mtimeMs } = statSync(join(folder, name));
      if (!name.includes('.test.')) hash.update(`${folder}/${name} ${size} ${mtimeMs}\n`);
    }
  }
  for (const file of ['package-lock.json', 'bundles.config.ts']) hash.update(readFileSync(file));
  return hash.digest('hex');
}

const stamp = join(root, '.cache', 'build');
const current = fingerprint();
const isFresh = existsSync(stamp) && existsSync('dist') && readFileSync(stamp, 'utf8') === current;
if (!isFresh || process.argv.includes('--force')) {
  const started = performance.now();
  needOwnFolder();
  cacheFolder();
  console.log('Building …');
  const { build } = await import('vite');
  const { bundles, copies, textFolders } = await import('../bundles.config.ts');
  const { readTexts, writeTexts } = await import('../src/shell/texts/text-files.ts');
  const isQuiet = process.argv.includes('--quiet');
  await Promise.all(bundles.map(bundle => build(isQuiet ? { ...bundle, logLevel: 'error' } : bundle)));
  for (const [from, to] of copies) cpSync(from, to, { recursive: true });
  const texts = readTexts('resources/texts');
  writeTexts(texts, textFolders);
  for (const problem of texts.problems) console.warn(`Texts: ${problem}`);
  writeFileSync(stamp, current);
  console.log(
    `Built ${bundles.length} bundles in ${((performance.now() - started) / 1000).toFixed(1)} seconds.`,
  );
}
