import { copyFile, stat } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { type Phrase, quoted, say } from '../../model/page/index.ts';
import {
  cleanFilenameFromPath,
  FILE_MIME_TYPE_PROPERTY,
  FILE_NAME_PROPERTY,
  FILE_SIZE_BYTES_MAX_PROPERTY,
  FILE_SIZE_BYTES_MIN_PROPERTY,
  FILE_SIZE_BYTES_PROPERTY,
} from '../../model/steps/index.ts';
import type { Download } from '../contract.ts';
import { openPage } from '../pages/open-page.ts';
import { assertionFailed, StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Verbs } from './verbs.ts';

const downloadMs = 120_000;

export const downloadVerbs: Verbs<'check_download'> = {
  check_download: async ({ pdfUUID, fileAttributes }, run) => {
    const name = fileAttributes[FILE_NAME_PROPERTY];
    const download = await awaitDownload(run, name === undefined ? undefined : fileNameOf(run.value(name)));
    const facts = await describeFile(download);
    run.session.refusedDownload = { guid: download.guid, at: performance.now() };
    for (const [attribute, expected] of Object.entries(fileAttributes)) {
      expectOf(facts, attribute, run.value(expected));
    }
    run.session.refusedDownload = undefined;
    if (pdfUUID) await showPdf(run, download.filePath!, pdfUUID);
    return say`The file ${quoted(facts.name)} was downloaded.`;
  },
};

const fileNameOf = (path: unknown): string => cleanFilenameFromPath(String(path));

/**
 * The oldest one that no step has been about: a click may have started several. One of the expected name goes first,
 * for not every download of a test has its step.
 */
async function awaitDownload(run: StepRun, name: string | undefined): Promise<Download> {
  const { browser, checkedDownloads, refusedDownload: refused, lastStep } = run.session;
  if (refused && lastStep.begunAt <= refused.at) checkedDownloads.delete(refused.guid);
  const open = () =>
    browser.downloads.all().filter(({ guid, isByHand }) => !isByHand && !checkedDownloads.has(guid));
  const isThere = (download: Download | undefined) => download !== undefined;
  const { find, assert } = run.patience;
  const first = await run.until(async () => open()[0], isThere, find);
  const isMeant = ({ suggestedFilename }: Download) => name === undefined || suggestedFilename === name;
  const started = first && ((await run.until(async () => open().find(isMeant), isThere, assert)) ?? first);
  if (!started) throw new StepFailure(say`No file was downloaded.`);
  await run.until(
    async () => started.state,
    state => state !== 'inProgress',
    downloadMs,
  );
  run.beginToAct();
  checkedDownloads.add(started.guid);
  if (started.state === 'completed') return started;
  const file = quoted(started.suggestedFilename);
  throw new StepFailure(
    started.state === 'canceled'
      ? say`The download of ${file} was broken off.`
      : say`The download of ${file} takes too long.`,
  );
}

interface FileFacts {
  name: string;
  type: string;
  size: number;
}

async function describeFile({ suggestedFilename, filePath, mimeType }: Download): Promise<FileFacts> {
  const { size } = await stat(filePath!);
  return { name: suggestedFilename, type: mimeType, size };
}

/** What may be expected of a file, by the names that stand in tests. */
const expectations: Record<string, (file: FileFacts, expected: string | number) => Phrase | undefined> = {
  [FILE_NAME_PROPERTY]: ({ name }, expected) =>
    name === fileNameOf(expected)
      ? undefined
      : say`its name is ${quoted(name)}, not ${quoted(String(expected))}`,
  [FILE_MIME_TYPE_PROPERTY]: ({ type }, expected) =>
    type === expected ? undefined : say`its type is ${quoted(type)}, not ${quoted(String(expected))}`,
  [FILE_SIZE_BYTES_PROPERTY]: ({ size }, expected) =>
    size === Number(expected) ? undefined : say`it has ${size} bytes, not ${expected}`,
  [FILE_SIZE_BYTES_MIN_PROPERTY]: ({ size }, expected) =>
    size >= Number(expected) ? undefined : say`it has ${size} bytes, less than ${expected}`,
  [FILE_SIZE_BYTES_MAX_PROPERTY]: ({ size }, expected) =>
    size <= Number(expected) ? undefined : say`it has ${size} bytes, more than ${expected}`,
};

function expectOf(file: FileFacts, attribute: string, expected: string | number): void {
  const problem = Object.hasOwn(expectations, attribute)
    ? expectations[attribute]!(file, expected)
    : say`${quoted(attribute)} is nothing that can be checked of it`;
  if (!problem) return;
  const because = say`The file ${quoted(file.name)} is not as expected: ${problem}.`;
  throw assertionFailed(because);
}

/** PDFs become pages, whose texts the next steps can find. */
async function showPdf({ session }: StepRun, path: string, uuid: string): Promise<void> {
  const { pdfServerContext, browser, pageFrameContext } = session;
  await pdfServerContext.start();
  const name = basename(path);
  await copyFile(path, join(pdfServerContext.directoryPath, name));
  const page = await browser.newPage();
  pageFrameContext.setPageUuid(page, uuid);
  const address = `${pdfServerContext.viewerBaseUrl}?file=/${encodeURIComponent(name)}`;
  await openPage({ browser, page, address });
}
