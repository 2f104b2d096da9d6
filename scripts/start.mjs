// npm start             opens vorn; the local service runs as long as the application does
// npm start -- <link>   hands a "vorn-app" link to it, also when it runs already
import { spawn } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { earlierStart, runs, tellReady } from './running.mjs';
import { endTogether, isEnding, needDisplay, needPrograms, onOwnNode, root, run } from './workshop.mjs';

needPrograms();
await onOwnNode('scripts/start.mjs');

/** With this code the application asks to be started again. */
const relaunchCode = 82;

/** One that ends while the application runs is started again, and answers at the same port. */
async function startService(port = '') {
  const options = { cwd: root, stdio: ['pipe', 'pipe', 'inherit'] };
  const env = { ...process.env, VORN_SERVICE_PORT: port };
  const service = endTogether(
    spawn(process.execPath, ['--disable-sigusr1', 'dist/service/main.js'], { ...options, env }),
  );
  const addresses = await new Promise((resolve, reject) => {
    createInterface(service.stdout).once('line', line => resolve(JSON.parse(line)));
    service.once('exit', code => reject(new Error(`the local service ended with code ${code}.`)));
  });
  service.once('exit', () => startAgain(new URL(addresses.api).port));
  if (!earlier) tellReady(addresses);
  console.log(`vorn works with its local service at ${addresses.webApplication}`);
  return addresses;
}

/** Also when it fails to start for a while, on a full disk for example. */
async function startAgain(port) {
  for (let pauseMs = 500; !isEnding; pauseMs = Math.min(2 * pauseMs, 30_000)) {
    await new Promise(resolve => setTimeout(resolve, pauseMs));
    if (isEnding) return;
    const isThere = await startService(port).then(
      () => true,
      () => false,
    );
    if (isThere) return;
  }
}

/** People's tests outlive every checkout. They were in it once, and are brought home from there. */
async function findEarlierStart() {
  const { testsFolder } = await import('../src/shell/main/data-folder.ts');
  const tests = resolve(process.env.VORN_SERVICE_DATA || testsFolder());
  mkdirSync(dirname(tests), { recursive: true, mode: 0o700 });
  const earlier = await earlierStart(`${tests}-running.json`);
  const old = join(root, '.cache');
  if (!earlier && !process.env.VORN_SERVICE_DATA) {
    if (runs(join(old, 'running.json')))
      throw new Error('close the vorn that still runs from before its update.');
    const { moveHome } = await import('../src/service/move-home.ts');
    const place = moveHome(join(old, 'service'), tests);
    if (place) console.log(`Your tests are kept in ${place} from now on.`);
    if (place && place !== tests)
      console.log(
        `Others are in ${tests} already, and are shown. VORN_SERVICE_DATA=${place} npm start shows these.`,
      );
  }
  process.env.VORN_SERVICE_DATA = tests;
  return earlier;
}

const isHosted = process.env.VORN_API_URL && process.env.VORN_WEB_APP_URL;
const { failToStart } = await import('../src/shell/fail-to-start.ts');
const earlier = await findEarlierStart().catch(failToStart);
if (!earlier) {
  await needDisplay();
  run(process.execPath, ['scripts/build.mjs', '--quiet']);
  if (isHosted) tellReady();
}
const addresses = isHosted ? undefined : (earlier?.addresses ?? (await startService().catch(failToStart)));
const { addressVariables } = await import('../src/shell/config/service-addresses.ts');
const env = {
  // Whoever only starts a checkout is a user like any other.
  DESKTOP_IS_DEV: '0',
  ...process.env,
  ...(addresses && addressVariables(addresses)),
  VORN_LAUNCHER: process.argv[1],
};

const open = link =>
  new Promise(resolve => {
    const args = ['--disable-sigusr1', '--disable-warning=ExperimentalWarning', 'dist/main/main.js', ...link];
    const stdio = ['ignore', 'inherit', 'inherit', 'ipc'];
    endTogether(spawn(process.execPath, args, { cwd: root, env, stdio })).once('exit', resolve);
  });
let code = await open(process.argv.slice(2));
while (code === relaunchCode) code = await open([]);
if (code === null)
  console.error(
    'vorn was ended from outside or has crashed. Your tests are there at the next start, also what was not saved.',
  );
process.exit(code ?? 1);
