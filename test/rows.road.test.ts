/*
 * Records one click on a row's button, then changes by what the step finds its element: the row's
 * text, the position, the container's text. Between replays the page gets other names in another
 * order, and its output element tells whose button was really pressed. The stages build on each
 * other, because a step is looked up by the sentence that the stage before left it with.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from './own-walk.ts';
import { leaveOutPausesBetweenSteps } from './without-pauses.ts';

let walk: OwnWalk;

/** Each row can be reminded; the page says who was. */
function showPeople(...names: string[]): void {
  const rows = names.map(name => `<tr><td>${name}</td><td><button>Remind</button></td></tr>`);
  // One listener on the window serves all rows; a click beside a button leaves the output as it
  // was.
  const script = `addEventListener('click', ({ target }) => {
    if (target.matches('button')) document.querySelector('output').value = target.closest('tr').cells[0].innerText;
  })`;
  const page = `<title>People</title><table>${rows.join('')}</table><output></output><script>${script}</script>`;
  writeFileSync(join(walk.folder, 'shop', 'index.html'), `<!doctype html><meta charset="utf-8">${page}`);
}

beforeAll(async () => {
  // The application runs in this process, so the replaced setTimeout holds for it too.
  leaveOutPausesBetweenSteps();
  walk = await startOwnWalk({ ownShop: true });
  // The folder is known only once the walk has started.
  showPeople('Ann', 'Bob', 'Cleo', 'Dan', 'Eve');
});
// After a failed start there is no walk to end.
afterAll(() => walk?.end());

test('the row that is meant is pressed, whichever it is by then', async () => {
  const { webApplication } = walk;
  await webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await webApplication.says('Window size');
  await webApplication.type('Remind people');
  await webApplication.key('Enter');
  const { trainer } = await walk.trainer();
  const page = await walk.tab('People');
  const press = async (row: number) => {
    // Rows count from 1, so 2 is Bob at first. The place is measured anew each time, as rewritten
    // rows move.
    const box = await (await page.waitForSelector(`tr:nth-child(${row}) button`))!.boundingBox();
    await page.mouse.click(box!.x + box!.width / 2, box!.y + box!.height / 2);
  };
  await press(2);
  const remind = 'Click on the “Remind” button in the row “Bob”';
  await trainer.endsWith(remind);

  /** Says which element is meant, after one has been picked. */
  const choose = async (sentence: string, row: number, tell: () => Promise<void>) => {
    await trainer.choose('Pick the element again', sentence);
    await trainer.says('Click the element in the page');
    await press(row);
    await trainer.says('Which element is meant?');
    // The answer has to be given while the question is still open, before OK closes it.
    await tell();
    await trainer.press('OK');
    await trainer.says('Select another');
    await trainer.press('OK');
  };
  const replay = async (sentence: string, ...names: string[]) => {
    showPeople(...names);
    await trainer.press('Play again from the start');
    // The outcome follows the sentence after a bar, so the output is read only when the replayed
    // click is over.
    await trainer.endsWith(`${sentence} | Passed`);
    return page.$eval('output', output => output.value);
  };

  const cleo = 'Click on the “Remind” button in the row “Cleo”';
  await choose(remind, 3, async () => {});
  await trainer.endsWith(cleo);
  // Eve is the fifth of five, so her position reads as the last one.
  await choose(cleo, 5, () => trainer.person.click('//label[contains(., "position is")]', trainer.page));
  const last = 'Click on the last button that meets the selected criteria';
  await trainer.endsWith(last);
  // With six names the last is Fay; a fixed fifth place would give Eve.
  expect(await replay(last, 'Ann', 'Bob', 'Cleo', 'Dan', 'Eve', 'Fay')).toBe('Fay');

  await choose(last, 2, async () => {
    const customize = '//label[contains(., "in the container")]/following::button[1]';
    await trainer.person.click(customize, trainer.page);
    await trainer.says("Its container's text");
    await trainer.person.click('//*[@aria-label="Enter value"]', trainer.page);
    // Selects what the field already holds, so that typing replaces it.
    await trainer.key('Control+A');
    await trainer.type('Bob');
    await trainer.person.click('//dialog//button[normalize-space()="OK"]', trainer.page);
    await trainer.says('containing');
  });
  const chosen = 'Click on the “Remind” button in the container whose text contains “Bob”';
  await trainer.endsWith(chosen);
  // Bob is now fifth of six, neither second nor last: only the text leads to him.
  expect(await replay(chosen, 'Fay', 'Dan', 'Cleo', 'Eve', 'Bob', 'Ann')).toBe('Bob');

  // Bobby and Bobo both contain “Bob”, which makes two matches, and Bobby stands first.
  showPeople('Fay', 'Bobby', 'Cleo', 'Bobo', 'Ann');
  await trainer.press('Play again from the start');
  await trainer.says('2 elements meet the selected criteria, and the first of them was taken.');
  expect(await page.$eval('output', output => output.value)).toBe('Bobby');
});
