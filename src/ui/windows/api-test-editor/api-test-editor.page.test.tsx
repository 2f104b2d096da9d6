import { beforeEach, expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { prepareSurroundings, SampleEditor } from './testing/sample-editor.tsx';
import { flow, invoices, testOf } from './testing/sample-test.ts';

beforeEach(() => prepareSurroundings());

const open = (content = <SampleEditor initialValues={invoices()} />, language = 'en') =>
  show(<div style={{ width: 1280, height: 820 }}>{content}</div>, language);

/** A line of the step list, by what stands in it. */
const line = (name: string) =>
  vi.waitFor(() => {
    const lines = [...document.querySelectorAll<HTMLElement>('[data-row]')];
    const found = lines.find(({ textContent }) => textContent.startsWith(name));
    if (!found) throw new Error(`No line begins with "${name}"`);
    return found;
  });

test.each([
  ['en', 'Run test'],
  ['ja', 'テストを実行'],
])('the editor can be used by everybody (%s)', async (language, run) => {
  const place = await open(undefined, language);
  await click(await line('Create an invoice'));
  await click(run);
  await expect.poll(() => place.querySelector('.ace_line')).not.toBeNull();
  for (const tab of place.querySelectorAll<HTMLElement>('[role=tab]:not([disabled], [aria-disabled=true])')) {
    tab.click();
    await expect.poll(() => place.querySelector('[aria-busy]')).toBeNull();
    expect(await faults(), tab.textContent).toEqual([]);
  }
});

test('a new test says how to begin', async () => {
  await open(<SampleEditor initialValues={testOf([flow({})])} />);
  expect(await faults()).toEqual([]);
  await click('Add step');
  expect(document.activeElement).toBe(await control('URL'));
});
