import { copyFile, stat } from 'node:fs/promises';
import { basename, join } from 'node:path';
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
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Verbs } from './verbs.ts';

const downloadMs = 120_000;

export const downloadVerbs: Verbs<'check_download'> = {
  check_download: async ({ pdfUUID, fileAttributes }, run) => {
    const name = fileAttributes[FILE_NAME_PROPERTY];
    const download = await awaitDownload(run, name === undefined ? undefined : fileNameOf(run.value(name)));
    const facts = await describeFile(download);
    for (const [attribute, expected] of Object.entries(fileAttributes)) {
      expectOf(facts, attribute, run.value(expected));
    }
    if (pdfUUID) await showPdf(run, download.filePath!, pdfUUID);
    return `The file "${facts.name}" was downloaded.`;
  },
};

const fileNameOf = (path: unknown): string => cleanFilenameFromPath(String(path));

/**
 * The oldest one that no step has been about: a click may have started several. One of the expected name goes first,
 * for not every download of a test has its step.
 */
async function awaitDownload(run: StepRun, name: string | undefined): Promise<Download> {
  const { browser, checkedDownloads } = run.session;
  const open = () =>
    browser.downloads.all().filter(({ guid, isByHand }) => !isByHand && !checkedDownloads.has(guid));
  const isThere = (download: Download | undefined) => download !== undefined;
  const { find, assert } = run.patience;
  const first = await run.until(async () => open()[0], isThere, find);
  const isMeant = ({ suggestedFilename }: Download) => name === undefined || suggestedFilename === name;
  const started = first && ((await run.until(async () => open().find(isMeant), isThere, assert)) ?? first);
  if (!started) throw new StepFailure('No file was downloaded.');
  await run.until(
    async () => started.state,
    state => state !== 'inProgress',
    downloadMs,
  );
  run.beginToAct();
  checkedDownloads.add(started.guid);
  if (started.state === 'completed') return started;
  const outcome = started.state === 'canceled' ? 'was broken off' : 'takes too long';
  throw new StepFailure(`The download of "${started.suggestedFilename}" ${outcome}.`);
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
const expectations: Record<string, (file: FileFacts, expected: string | number) => string | undefined> = {
  [FILE_NAME_PROPERTY]: ({ name }, expected) =>
    name === fileNameOf(expected) ? undefined : `its name is "${name}", not "${expected}"`,
  [FILE_MIME_TYPE_PROPERTY]: ({ type }, expected) =>
    type === expected ? undefined : `its type is "${type}", not "${expected}"`,
  [FILE_SIZE_BYTES_PROPERTY]: ({ size }, expected) =>
    size === Number(expected) ? undefined : `it has ${size} bytes, not ${expected}`,
  [FILE_SIZE_BYTES_MIN_PROPERTY]: ({ size }, expected) =>
    size >= Number(expected) ? undefined : `it has ${size} bytes, less than ${expected}`,
  [FILE_SIZE_BYTES_MAX_PROPERTY]: ({ size }, expected) =>
    size <= Number(expected) ? undefined : `it has ${size} bytes, more than ${expected}`,
};

function expectOf(file: FileFacts, attribute: string, expected: string | number): void {
  const problem = Object.hasOwn(expectations, attribute)
    ? expectations[attribute]!(file, expected)
    : `"${attribute}" is nothing that can be checked of it`;
  if (!problem) return;
  const shortReason = `The file "${file.name}" is not as expected: ${problem}.`;
  throw new StepFailure(`Assertion failed: ${shortReason}`, {
    assertResult: { success: false, shortReason },
  });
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
