/*
 * Walks through the whole tour as a new user would, in three places at once: the web application,
 * the trainer and the page in the test browser. Each test logs in first, takes the tour and
 * follows the guide by its headings, then compares the recorded steps. What matters most is that
 * detours, a closed page and repeated typing leave no second copy of a step in the test.
 */
import type { Page } from 'puppeteer-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from '../../../test/own-walk.ts';
import { clickOn } from '../../../test/walk.ts';
import { leaveOutPausesBetweenSteps } from '../../../test/without-pauses.ts';

/**
 * Made anew before each test and ended after it, so no test sees the recordings of another.
 */
let walk: OwnWalk;

beforeEach(async () => {
  leaveOutPausesBetweenSteps();
  walk = await startOwnWalk();
  await walk.webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
});
afterEach(() => walk.end());

type Trainer = Awaited<ReturnType<OwnWalk['trainer']>>['trainer'];

/**
 * The guide lives in shadow roots, which a plain query does not enter. With no guide on the page
 * the result is an empty string.
 */
const title = `[...document.querySelectorAll('.vorn-element-ignore-actions')]
  .map(host => host.shadowRoot?.querySelector('h3')?.textContent).join('')`;
/**
 * An evaluation can fail while the page changes its document; that reads as no heading, and the
 * polling goes on.
 */
const guideOf = (page: Page) => expect.poll(() => page.evaluate(title).catch(() => ''), { timeout: 60_000 });
const guideIn = ({ page }: Trainer) => expect.poll(() => page.run(title), { timeout: 60_000 });

/**
 * The expected test in full: one visit and one entry per field, however often the person left or
 * typed again.
 */
const steps = [
  'Set viewport size to width 1000 and height 800',
  'Visit URL assigned to variable app.url',
  'Enter “ann@example.com” in the “Email” text field',
  'Enter password in the “Password” text field',
  'Click on the “Log in” button',
  'Assert text of the “Invoices” heading equals “Invoices”',
];

test('a new user is led to a saved test, also after a detour', async () => {
  const { webApplication } = walk;
  await webApplication.press('Take the tour');
  const { trainer } = await walk.trainer();
  await guideIn(trainer).toBe('This is your test');
  await trainer.key('Enter');
  const shop = await walk.tab('Log in');
  await guideOf(shop).toBe('Log in, as a customer would');
  await shop.keyboard.type('bob@example.com');
  await shop.keyboard.press('Enter');
  await guideOf(shop).toBe('Now a password');

  // Another address and another page beside the tour's own both count as a detour: neither can
  // show the step.
  for (const place of [
    walk.service.addresses.sampleShop,
    `${walk.service.addresses.walkthrough}/terms.html`,
  ]) {
    await shop.goto(place);
    await trainer.says('The tour waits on its own page');
  }
  // The way back loads the page again but is not recorded, so the list keeps its single visit.
  await trainer.press('Back to the tour');
  // The page has forgotten the address.
  await guideOf(shop).toBe('Log in, as a customer would');
  await shop.keyboard.type('ann@example.com');
  await shop.keyboard.press('Enter');
  await guideOf(shop).toBe('Now a password');
  await shop.keyboard.type('secret');
  // Everything else on the page rests.
  await shop.mouse.click(400, 40);
  // The click beside the form must not have stopped the guide: Enter still leads on to the button.
  await shop.keyboard.press('Enter');
  await guideOf(shop).toBe('Log in');
  await clickOn(shop, 'button', 'Log in');

  await guideIn(trainer).toBe('What you did is a test now');
  await trainer.key('Enter');
  await guideIn(trainer).toBe('Add a check');
  await trainer.press('Assert');
  await guideOf(shop).toBe('Click the heading');
  // Going back leaves the page with the heading while an element is being picked, so the tour has
  // to find its way to a later page than the first.
  await shop.goBack();
  await trainer.press('Back to the tour');
  await guideOf(shop).toBe('Click the heading');
  // Under the overlay of the element picker.
  const heading = await (await shop.$('main h1'))!.clickablePoint();
  // A click at coordinates lands on whatever lies on top there, so the picker receives it.
  await shop.mouse.click(heading.x, heading.y);
  await guideIn(trainer).toBe('This is what is checked');
  // Escape gives up the open form and leads back one step. The check is then added a second time,
  // with the keyboard alone.
  await trainer.key('Escape');
  await guideIn(trainer).toBe('Add a check');
  await trainer.key('Enter');
  await guideOf(shop).toBe('Click the heading');
  await shop.keyboard.press('Enter');
  await guideIn(trainer).toBe('This is what is checked');
  await trainer.press('OK');
  await guideIn(trainer).toBe('Let it run by itself');
  await trainer.press('Play again from the start');
  await guideIn(trainer).toBe('Save your test');
  // Six steps and no more: the abandoned check and the detours have left nothing behind.
  expect(await trainer.steps()).toEqual(steps.map(step => `${step} | Passed`));
  await trainer.press('Save');
  await trainer.says('Your first test is saved');
  await trainer.press('Close the trainer');
  await webApplication.says('My first test');
  await expect.poll(webApplication.steps).toEqual(steps);
});

test('the tour outlives its browser; who ends it in the middle keeps the steps, and can take it again', async () => {
  const { webApplication } = walk;
  await webApplication.press('Take the tour');
  const { trainer } = await walk.trainer();
  await guideIn(trainer).toBe('This is your test');
  await trainer.key('Enter');
  let shop = await walk.tab('Log in');
  await guideOf(shop).toBe('Log in, as a customer would');
  await shop.keyboard.type('ann@example.com');
  // The address is in the test before the page is closed, so a later copy would show.
  await trainer.endsWith(steps[2]!);
  // The guide speaks the language that is chosen meanwhile.
  await webApplication.choose('Language', 'ArrowDown');
  await guideOf(shop).toBe('お客さまのようにログインします');
  await webApplication.choose('言語', 'ArrowUp');
  await guideOf(shop).toBe('Log in, as a customer would');

  // Closing the page does not end the tour; the trainer offers to open another, and Enter accepts.
  await shop.close();
  await trainer.person.until(`document.querySelector('.box')?.innerText.includes('has been closed')`);
  await trainer.key('Enter');
  shop = await walk.tab('Log in');
  await guideOf(shop).toBe('Log in, as a customer would');
  await shop.keyboard.type('ann@example.com');
  // With the first entry still there, the last two steps would both be the e-mail. Visit and
  // e-mail show that it was taken back.
  await trainer.endsWith(steps[1]!, steps[2]!);

  await trainer.press('End tour');
  await trainer.person.click('//*[@role="dialog"]//button[normalize-space()="End tour"]', trainer.page);
  // An empty heading means that the guide has left the page, which itself stays open for
  // recording.
  await guideOf(shop).toBe('');
  // Whatever is done in the page becomes a step again.
  await shop.locator('#password').fill('secret');
  await clickOn(shop, 'button', 'Log in');
  // The e-mail step from the tour is followed by password and click, so ending the tour has kept
  // what was recorded.
  await trainer.endsWith(steps[2]!, steps[3]!, steps[4]!);
  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  await webApplication.says('My first test');

  await webApplication.press('Help');
  await webApplication.press('Take the tour');
  // The second tour has a trainer of its own and begins at the first step again.
  const { trainer: next } = await walk.trainer();
  await guideIn(next).toBe('This is your test');
});
