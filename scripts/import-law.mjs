// Checks which folder imports which, and that no modules import each other in a circle.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

/** The floors of the trainer: each may import those before it. */
const trainerFloors =
  'store host files variables replay recording ai save session http editing extension pdf main'
    .split(' ')
    .map(name => `src/trainer/${name}`);
const belowTrainer = ['src/model', 'src/find', 'src/api', 'src/execution', 'src/shell'];

/** Most specific folder first. A folder may always import from itself; `types` may be imported as types only. */
const law = [
  { folder: 'src/model/page', may: [] },
  { folder: 'src/model/steps', may: ['src/model/page', 'src/find'] },
  { folder: 'src/find', may: ['src/model/page'] },
  { folder: 'src/api/models', may: [] },
  { folder: 'src/api/client', may: ['src/api/models'] },
  { folder: 'src/chrome', may: [] },
  { folder: 'src/platform', may: ['src/chrome'] },
  { folder: 'src/execution', may: ['src/model', 'src/find', 'src/api', 'src/chrome'] },
  { folder: 'src/shell/channels', may: [] },
  { folder: 'src/shell', may: ['src/platform', 'src/chrome', 'src/api', 'src/model'] },
  {
    folder: 'src/trainer/store/apis',
    may: ['src/model/page'],
    types: ['src/trainer/store/walkthrough-messages.ts'],
  },
  // The mobile side of a session is a part of its state.
  {
    folder: 'src/trainer/store',
    may: ['src/model', 'src/find', 'src/api', 'src/shell/channels', 'src/mobile/shared'],
  },
  ...trainerFloors.map((folder, floor) => ({
    folder,
    may: [...belowTrainer, ...trainerFloors.slice(0, floor)],
  })),
  {
    folder: 'src/browser/content',
    may: ['src/model/page', 'src/find', 'src/model/steps/keys.ts', 'src/trainer/store/apis'],
    types: ['src/trainer/store'],
  },
  {
    folder: 'src/browser',
    may: ['src/model', 'src/find', 'src/api', 'src/execution', 'src/shell', 'src/platform', 'src/trainer'],
  },
  {
    folder: 'src/runs',
    may: ['src/model', 'src/api', 'src/execution', 'src/shell', 'src/trainer/store', 'src/browser'],
  },
  { folder: 'src/mobile/shared', may: ['src/model', 'src/api'] },
  { folder: 'src/mobile/webview', may: ['src/model/page', 'src/find'] },
  {
    folder: 'src/mobile/view',
    may: [
      'src/mobile/shared',
      'src/ui',
      'src/model',
      'src/find',
      'src/api',
      'src/trainer/store',
      'src/shell/channels',
    ],
  },
  {
    folder: 'src/mobile',
    may: [
      'src/model',
      'src/find',
      'src/api',
      'src/execution',
      'src/shell',
      'src/platform',
      'src/trainer',
      'src/browser',
    ],
  },
  { folder: 'src/api-tests/document', may: ['src/model', 'src/api'] },
  { folder: 'src/api-tests/flow-operations', may: ['src/model', 'src/api', 'src/api-tests/document'] },
  { folder: 'src/api-tests/files', may: ['src/model', 'src/api', 'src/api-tests/document'] },
  { folder: 'src/api-tests/saving', may: ['src/model', 'src/api', 'src/api-tests/document'] },
  {
    folder: 'src/api-tests/editor-window',
    may: ['src/model', 'src/api', 'src/api-tests/document', 'src/api-tests/files', 'src/shell/channels'],
  },
  { folder: 'src/api-tests', may: ['src/model', 'src/api', 'src/shell'] },
  {
    folder: 'src/ui/kit',
    may: ['src/ui/shell/theme', 'src/ui/shell/texts'],
  },
  {
    folder: 'src/ui',
    may: [
      'src/model',
      'src/find',
      'src/api',
      'src/trainer/store',
      'src/shell/channels',
      'src/api-tests/document',
      'src/api-tests/flow-operations',
      'src/api-tests/files',
      'src/api-tests/saving',
      'src/api-tests/editor-window',
      'src/mobile/shared',
    ],
  },
  {
    folder: 'src/service/web-application',
    may: [
      'src/model/page',
      'src/model/steps',
      'src/shell/channels',
      'src/ui/shell/theme',
      'src/ui/trainer/steps/sentence.tsx',
      'src/ui/trainer/steps/sentence-language.ts',
    ],
  },
  {
    folder: 'src/service',
    may: ['src/api/models', 'src/shell/channels', 'src/ui/shell/theme/tokens.ts', 'src/chrome'],
    types: ['src/ui/shell/guides/guide.ts'],
  },
  { folder: 'src/main.ts', may: ['src'] },
  { folder: 'src/application.ts', may: ['src'] },
];

const inside = (path, folder) =>
  path === folder || path.startsWith(`${folder}/`) || path.startsWith(`${folder}.`);
/** Tests and what only they use may take what they need. */
const isForTests = path => /\.(test|bench)\.tsx?$|\/testing\//.test(path);
const isSource = path => /\.tsx?$/.test(path) && !isForTests(path);
const importPattern =
  /^\s*(?:import|export)\s+(type\s+)?(?:[^'";]*?\sfrom\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]\s*\)/gm;

const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .map(path => join('src', path))
  .filter(isSource);
const known = new Set(files);
const problems = [];
const graph = new Map();

for (const file of files) {
  const rule = law.find(entry => inside(file, entry.folder));
  const targets = [];
  for (const [, typeOnly, fixed, lazy] of readFileSync(file, 'utf8').matchAll(importPattern)) {
    const target = resolve(file, fixed ?? lazy);
    if (!target.startsWith('src/')) continue;
    const allowed = [rule?.folder, ...(rule?.may ?? []), ...(typeOnly ? (rule?.types ?? []) : [])];
    if (!rule) problems.push(`${file}: no rule for this folder`);
    else if (!allowed.some(folder => inside(target, folder))) {
      problems.push(`${file}: ${rule.folder} may not import ${target}`);
    }
    if (!typeOnly && !lazy) targets.push(target);
  }
  graph.set(file, targets);
}

function resolve(from, specifier) {
  const path = normalize(join(dirname(from), specifier.replace(/\?.*$/, '')));
  return (
    [path, `${path}.ts`, `${path}.tsx`, `${path}/index.ts`].find(candidate => known.has(candidate)) ?? path
  );
}

const done = new Set();
function walk(file, trail) {
  const at = trail.indexOf(file);
  if (at >= 0) {
    problems.push(`modules import each other: ${[...trail.slice(at), file].join(' -> ')}`);
    return;
  }
  if (done.has(file)) return;
  for (const target of graph.get(file) ?? []) walk(target, [...trail, file]);
  done.add(file);
}
for (const file of files) walk(file, []);

for (const problem of problems) console.error(problem);
console.log(`import law: ${files.length} modules, ${problems.length} problems`);
process.exitCode = problems.length ? 1 : 0;
