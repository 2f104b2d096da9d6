import { expect, test } from 'vitest';
import type { Download } from '../contract.ts';
import type { StepRun } from '../step-run.ts';
import { downloadVerbs } from './download-verbs.ts';

const filePath = import.meta.filename;

test('a step is about the file that it names, and about none downloaded by hand; once mended, it is about the same', async () => {
  const started = (guid: string, suggestedFilename: string, isByHand = false) =>
    ({ guid, suggestedFilename, isByHand, state: 'completed', filePath }) as Download;
  const all = [started('1', 'bill.csv', true), started('2', 'terms.txt'), started('3', 'bill.csv')];
  const checkedDownloads = new Set<string>();
  const lastStep = { begunAt: 0 };
  const run = {
    session: { browser: { downloads: { all: () => all } }, checkedDownloads, lastStep },
    patience: { find: 0, assert: 0 },
    value: (text: string) => text,
    until: async (ask: () => Promise<unknown>) => ask(),
    beginToAct: () => {},
  } as unknown as StepRun;
  const check = (file_name?: string) =>
    downloadVerbs.check_download({ fileAttributes: file_name ? { file_name } : {} } as never, run);

  await check('bill.csv');
  expect([...checkedDownloads]).toEqual(['3']);
  await expect(check('bill.csv')).rejects.toThrow('its name is "terms.txt", not "bill.csv"');
  await check('terms.txt');
  await expect(check()).rejects.toThrow('No file was downloaded.');

  all.push(started('4', 'late.txt'));
  await expect(check('terms.txt')).rejects.toThrow('its name is "late.txt"');
  lastStep.begunAt = performance.now();
  await expect(check()).rejects.toThrow('No file was downloaded.');
});
