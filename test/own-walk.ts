import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { RunningService } from '../src/service/service.ts';
import { startBuiltService } from './built-service.ts';
import { startWalk, type Walk } from './walk.ts';

interface Ground {
  folder: string;
  secrets: Map<string, string>;
  /** A test may end it and put another in its place. */
  service: RunningService;
}

/** A walk with a folder and a service of its own, which end after it. */
export interface OwnWalk extends Walk, Ground {
  /** Ends the application alone, and starts it again with what it left. */
  restart(): Promise<OwnWalk>;
}

async function leave({ folder, service }: Ground): Promise<void> {
  await service.close();
  rmSync(folder, { recursive: true, force: true });
}

async function walkOn({ folder, secrets, service }: Ground): Promise<OwnWalk> {
  const walk = await startWalk({ folder, secrets, addresses: service.addresses });
  const own: OwnWalk = {
    ...walk,
    folder,
    secrets,
    service,
    async restart() {
      await walk.end();
      return walkOn(own);
    },
    async end() {
      await walk.end();
      await leave(own);
    },
  };
  return own;
}

export async function startOwnWalk(options?: { ownShop: boolean }): Promise<OwnWalk> {
  const folder = mkdtempSync(join(tmpdir(), 'walk-'));
  const ground = { folder, secrets: new Map(), service: await startBuiltService(folder, options) };
  try {
    return await walkOn(ground);
  } catch (error) {
    await leave(ground);
    throw error;
  }
}
