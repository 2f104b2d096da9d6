/*
 * Lets the browser write each download into the arriving folder under its guid and tells the
 * caller of it through `begun`. Two browser events are tied together by a map from guid to the
 * function that ends that download. The caller may name a place with `saveAs` while the file is
 * still arriving; `done` then settles once the file has been moved, dropped or could not be saved.
 */
import { existsSync, mkdirSync } from 'node:fs';
import { copyFile, rename, rm } from 'node:fs/promises';
import { basename, dirname, extname, join } from 'node:path';
import type { Download } from '../desktop.ts';
import type { Session } from './connection.ts';

type End = Awaited<Download['done']>;

/**
 * Files arrive in a folder of the desktop's own and move to their place when they are whole. One that nobody
 * places goes to the person's downloads.
 */
export async function receiveDownloads(
  browser: Session,
  folders: { arriving: string; downloads: string },
  begun: (frameId: string, download: Download) => void,
): Promise<void> {
  // An entry takes itself out when it is called, so a second final report for the same guid finds
  // nothing to end.
  const running = new Map<string, (end: 'completed' | 'canceled') => void>();
  browser.on('Browser.downloadWillBegin', ({ guid, url, suggestedFilename, frameId }) => {
    // Only the last part of the suggested name is kept, so that it can't lead out of the downloads
    // folder when it is joined to it.
    const proposedName = basename(suggestedFilename) || 'download';
    let target: string | undefined;
    const done = new Promise<End>(resolve => {
      running.set(guid, state => {
        running.delete(guid);
        const arrived = join(folders.arriving, guid);
        if (state === 'completed') {
          // The target is read only now: the last `saveAs` before completion counts, and a later
          // one changes nothing.
          resolve(move(arrived, target ?? freePath(folders.downloads, proposedName)));
        } else {
          rm(arrived, { force: true }).catch(() => {});
          resolve('cancelled');
        }
      });
    });
    begun(frameId, {
      proposedName,
      url,
      done,
      saveAs(path) {
        target = path;
      },
    });
  });
  browser.on('Browser.downloadProgress', ({ guid, state }) => {
    if (state !== 'inProgress') running.get(guid)?.(state);
  });
  // The listeners stand before this is sent, so no event is missed. With `allowAndName` the
  // browser names each file by its guid, which is the path that the end of a download looks for.
  await browser.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folders.arriving,
    eventsEnabled: true,
  });
}

async function move(from: string, to: string): Promise<End> {
  try {
    mkdirSync(dirname(to), { recursive: true });
    // A rename can't cross file systems; then the file is copied and the first one deleted.
    await rename(from, to).catch(async () => {
      await copyFile(from, to);
      await rm(from);
    });
    return 'completed';
  } catch (error) {
    // The failure becomes a value: `done` resolves to 'interrupted' and does not reject.
    console.error(`A download could not be saved: ${(error as Error).message}`);
    return 'interrupted';
  }
}

function freePath(folder: string, name: string): string {
  const extension = extname(name);
  const stem = basename(name, extension);
  let path = join(folder, name);
  // Where "report.pdf" exists, "report (1).pdf" is tried, then "report (2).pdf". Only the last
  // extension is split off: "a.tar.gz" becomes "a.tar (1).gz".
  for (let count = 1; existsSync(path); count++) path = join(folder, `${stem} (${count})${extension}`);
  return path;
}
