import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { endWhenStuck } from './end-when-stuck.ts';
import { type RunningService, type ServiceOptions, startService } from './service.ts';

// Started by the application's start command, which names its data folder: tells its addresses in one line and ends with its standard input.
const built = join(import.meta.dirname, '..');
const dataFolder = process.env.VORN_SERVICE_DATA!;
const portFile = join(dataFolder, 'port');

const options: ServiceOptions = {
  dataFolder,
  webApplicationFolder: join(built, 'web-application'),
  staticFolder: join(built, 'static'),
  sampleShopFolder: join(built, 'sample-shop'),
  samplePhoneFolder: join(built, 'sample-phone'),
  guideAgentFolder: join(built, 'page', 'guide-agent'),
  lifetimes: {
    accessSeconds: Number(process.env.VORN_ACCESS_TOKEN_SECONDS) || 60 * 60,
    refreshSeconds: Number(process.env.VORN_REFRESH_TOKEN_SECONDS) || 30 * 24 * 60 * 60,
  },
};

const portOf = ({ addresses }: RunningService) => new URL(addresses.api).port;
/** By another program, or by the system for itself. */
const isTaken = (error: unknown) => (error as { syscall?: unknown }).syscall === 'listen';
const untilNextTryMs = 500;
const mostPort = 65_535;

/** Tests and browsers remember addresses, so a service has the port of its first start whenever it is free. */
async function startOnUsualPort() {
  const known = await readFile(portFile, 'utf8').catch(() => '');
  // A full disk can have kept a part of it.
  const usual = /^[1-9]\d{3,4}$/.test(known) && Number(known) <= mostPort ? Number(known) : 0;
  try {
    const service = await startService({ ...options, port: usual });
    if (!usual) await writeFile(portFile, portOf(service));
    return service;
  } catch (error) {
    if (!isTaken(error)) throw error;
    const service = await startService(options);
    console.error(
      `Another program has port ${usual}, where tests know the sample shop. Until the next start the local service answers at port ${portOf(service)}.`,
    );
    return service;
  }
}

/** For an application that runs already, and knows no other port. */
async function startAgain(port: number) {
  for (let isTold = false; ; isTold = true) {
    try {
      return await startService({ ...options, port });
    } catch (error) {
      if (!isTaken(error)) throw error;
      if (!isTold)
        console.error(`Another program has port ${port}. The local service goes on once it is free.`);
      await new Promise(resolve => setTimeout(resolve, untilNextTryMs));
    }
  }
}

/** SQLite's words for a file, or a table, that somebody else has locked. */
const lockedDatabase = [5, 6];

/** Whoever started it reads one sentence. */
function failToStart(error: Error): never {
  const { errcode } = error as { errcode?: number };
  const advice =
    errcode !== undefined && lockedDatabase.includes(errcode & 0xff)
      ? 'Another program is using it: close that one, then start vorn again.'
      : 'Is there room on the disk, and may vorn write there?';
  process.stderr.write(
    `The local service can't use its data in ${dataFolder}: ${error.message}. ${advice}\n`,
  );
  process.exit(1);
}

let service: RunningService | undefined;
async function end() {
  await service?.close();
  process.exit(0);
}
// The service may wait for its port for longer than anybody is there who wants it.
process.stdin.resume().once('end', end).once('error', end);
process.once('SIGTERM', end);
process.once('SIGINT', end);

const port = Number(process.env.VORN_SERVICE_PORT);
service = await (port ? startAgain(port) : startOnUsualPort()).catch(failToStart);
endWhenStuck();
console.log(JSON.stringify(service.addresses));
