import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type ServiceOptions, startService } from './service.ts';

// Started by the application's start command: tells its addresses in one line and ends with its standard input.
const built = join(import.meta.dirname, '..');
const dataFolder = process.env.VORN_SERVICE_DATA ?? join(built, '..', '.cache', 'service');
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

/** Tests and browsers remember addresses, so a service has the port of its first start whenever it is free. */
async function startOnUsualPort() {
  const usual = Number(await readFile(portFile, 'utf8').catch(() => '0'));
  const service = await startService({ ...options, port: usual }).catch(() => startService(options));
  if (!usual) await writeFile(portFile, new URL(service.addresses.api).port);
  return service;
}

/** As SQLite says that a file is damaged, or none of its own. */
const damages: unknown[] = [11, 26];

/** Whoever started it reads what they can do. */
function failToStart({ message, errcode }: Error & { errcode?: unknown }): never {
  const advice = damages.includes(errcode)
    ? 'Move "service.sqlite" away to begin anew, or put an earlier copy in its place.'
    : 'Is there room on the disk, and may vorn write there?';
  process.stderr.write(`The local service can't use its data in ${dataFolder}: ${message}. ${advice}\n`);
  process.exit(1);
}

const service = await startOnUsualPort().catch(failToStart);
console.log(JSON.stringify(service.addresses));

async function end() {
  await service.close();
  process.exit(0);
}
process.stdin.resume().once('end', end).once('error', end);
process.once('SIGTERM', end);
process.once('SIGINT', end);
