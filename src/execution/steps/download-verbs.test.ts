import { expect, test } from 'vitest';
import type { Download } from '../contract.ts';
import type { StepRun } from '../step-run.ts';
import { downloadVerbs } from './download-verbs.ts';

const filePath = import.meta.filename;

test('a step is about the file that it names, and about none that somebody has downloaded by hand', async () => {
  const started = (guid: string, suggestedFilename: string, isByHand = false) =>
    ({ guid, suggestedFilename, isByHand, state: 'completed', filePath }) as Download;
  const all = [started('1', 'bill.csv', true), started('2', 'terms.txt'), started('3', 'bill.csv')];
  const checkedDownloads = new Set<string>();
  const run = {
    session: { browser: { downloads: { all: () => all } }, checkedDownloads },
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
  await expect(check()).rejects.toThrow('No file was downloaded.');
});
