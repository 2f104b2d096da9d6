// npm start             opens vorn; the local service runs as long as the application does
// npm start -- <link>   hands a "vorn-app" link to it, also when it runs already
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { earlierStart, tellReady } from './running.mjs';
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

function endWithout({ message }) {
  console.error(`vorn can't start: ${message}`);
  process.exit(1);
}

const isHosted = process.env.VORN_API_URL && process.env.VORN_WEB_APP_URL;
const earlier = await earlierStart();
if (!earlier) {
  await needDisplay();
  run(process.execPath, ['scripts/build.mjs', '--quiet']);
  if (isHosted) tellReady();
}
const addresses = isHosted ? undefined : (earlier?.addresses ?? (await startService().catch(endWithout)));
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
