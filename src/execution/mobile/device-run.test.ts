import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test, vi } from 'vitest';
import { describeElement } from '../../mobile/main/source/identify-element.ts';
import { inEnglish, say } from '../../model/page/index.ts';
import { TapStep } from '../../model/steps/script/index.ts';
import { Recall } from '../recall.ts';
import { StepFailure } from '../step-failure.ts';
import { checkVerbs } from './checks.ts';
import { DeviceRun } from './device-run.ts';
import { parsePageSource } from './page-source.ts';
import { ServerConnection } from './server-connection.ts';
import { MobileStepExecutor } from './step-executor.ts';
import { deviceVerbs } from './steps.ts';
import { WebDriver } from './webdriver.ts';

const screen = (...content: string[]) =>
  parsePageSource(`<hierarchy><a.List>${content.join('')}</a.List></hierarchy>`);

/** One step on a device that answers the commands. */
function runOn(commands: object, app: object = { platformName: 'android' }, isHurried = false): DeviceRun {
  const driver = { ...commands, during: () => driver };
  const env = {
    getDriver: () => driver,
    getConfig: () => ({ app }),
    getWindowSize: async () => ({ width: 9, height: 9 }),
    getFirstOrientation: async () => 'PORTRAIT',
  };
  const context = { pageInteractionSpeed: 'FAST' };
  return new DeviceRun(env as never, { variables: {}, context, isHurried } as never, new Recall());
}

test.each([
  ['itself', '<a.Text text="Sent today" resource-id="app:id/state" bounds="[0,0][9,9]"/>', true],
  ['what it has become', '<a.Text text="Paid" resource-id="app:id/state" bounds="[0,0][9,9]"/>', false],
  [
    'several like it',
    '<a.Text text="Sent today" bounds="[0,40][9,49]"/><a.Text text="Sent today" bounds="[0,60][9,69]"/>',
    true,
  ],
])('who asks whether an element is there and meets %s', async (_, present, isThere) => {
  const before = screen('<a.Text text="Sent today" resource-id="app:id/state" bounds="[0,0][9,9]"/>');
  const recorded = Object.values(before).find(({ text }) => text === 'Sent today')!;
  const selector = describeElement(recorded, before, 'android');
  const run = runOn({ getPageSource: async () => `<hierarchy>${present}</hierarchy>` });
  expect(await run.isThere({ selector })).toBe(isThere);
});

test('a message that has gone is not there because an entry of a list says the same', async () => {
  const text = (said: string, x: number, y: number) =>
    `<a.TextView text="${said}" bounds="[${x},${y}][${x + 90},${y + 9}]"/>`;
  const bills = (...states: string[]) =>
    states
      .map((state, at) => [`Bill ${'ABC'[at]}`, state, at * 20] as const)
      .map(
        ([name, state, y]) =>
          `<a.Row bounds="[0,${y}][200,${y + 10}]">${text(name, 0, y)}${text(state, 100, y)}</a.Row>`,
      )
      .join('');
  const show = (message: string, ...states: string[]) =>
    `<a.RecyclerView scrollable="true" bounds="[0,0][200,300]">${bills(...states)}</a.RecyclerView>${message}`;
  const message = text('Sent', 0, 400);
  const before = screen(show(message, 'Draft', 'Draft', 'Draft'));
  const recorded = Object.values(before).find(({ text: said }) => said === 'Sent')!;
  const selector = describeElement(recorded, before, 'android');
  const isThere = (shown: string) =>
    runOn({ getPageSource: async () => `<hierarchy><a.List>${shown}</a.List></hierarchy>` }).isThere({
      selector,
    });
  expect(await isThere(show(message, 'Sent', 'Draft', 'Draft'))).toBe(true);
  expect(await isThere(show('', 'Sent', 'Draft', 'Draft'))).toBe(false);
});

test('who says what an element has to say means that, and not what was recorded', async () => {
  const text = (said: string, top = 0) => `<a.Text text="${said}" bounds="[0,${top}][90,${top + 9}]"/>`;
  const before = screen(text('Working'));
  const recorded = Object.values(before).find(({ text: said }) => said === 'Working')!;
  const selector = describeElement(recorded, before, 'android');
  const wish = { intended: true, comparator: 'contains', value: 'Done' };
  const find = {
    findType: 'find_one',
    findTarget: { selector, configuration: { propertyPreferences: { text: wish } } },
  };
  const on = (...shown: string[]) =>
    runOn({ getPageSource: async () => `<hierarchy><a.List>${shown.join('')}</a.List></hierarchy>` });
  expect(await on(text('Working')).isThere(find as never)).toBe(false);
  expect(await on(text('Working'), text('Done', 20)).isThere(find as never)).toBe(true);
  const { phrase, remark } = await on(text('Done: 3', 20), text('Done: 4', 40)).find(find as never);
  expect([phrase, remark!].map(inEnglish)).toEqual([
    'the element whose text contains "Done"',
    '2 elements meet the selected criteria, and the first of them was taken.',
  ]);
});

test('a value that the screen is still about to show is waited for, and one that stands there is told', async () => {
  const order = (state: string) =>
    `<a.Text text="Status" bounds="[0,0][90,9]"/><a.Text text="${state}" bounds="[0,10][90,19]"/>`;
  const before = screen(order('Paid'));
  const recorded = Object.values(before).find(({ text }) => text === 'Paid')!;
  const find = { selector: describeElement(recorded, before, 'android') };
  const states = ['Loading', 'Open'];
  const getPageSource = async () =>
    `<hierarchy><a.List>${order(states.length > 1 ? states.shift()! : states[0]!)}</a.List></hierarchy>`;
  const run = runOn({ getPageSource });
  await checkVerbs.create_variable_mobile({ name: 'state', find, generator: {} } as never, run);
  expect(run.session.variables).toMatchObject({ 'user.state': { value: 'Open' } });
  const conditionDescriptor = {
    conditionType: 'comparison',
    comparisonType: 'equals',
    comparatorValue: 'Paid',
  };
  const hurried = runOn({ getPageSource }, undefined, true);
  await expect(checkVerbs.assert({ find, conditionDescriptor } as never, hurried)).rejects.toThrow(
    'is "Open", but the test expects',
  );
});

const orders = '<a.Text package="shop" text="Orders" bounds="[0,0][9,9]"/>';
const iosApp = (name: string, content = '') =>
  `<XCUIElementTypeApplication type="XCUIElementTypeApplication" name="${name}">${content}</XCUIElementTypeApplication>`;
const iosOrders = '<XCUIElementTypeStaticText type="XCUIElementTypeStaticText" label="Orders"/>';
const ownQuery = {
  findType: 'find_first',
  findTarget: { xpath: '//*[@text="Orders"]' },
  foundElementSelectors: [{ android: { package: 'shop' } }],
};

test.each([
  ['The screen stayed empty', 'nothing', orders, ''],
  ['The screen stayed empty', 'empty boxes', orders, '<a.FrameLayout><a.FrameLayout/></a.FrameLayout>'],
  ['The screen stayed empty', 'an own query', orders, '', ownQuery],
  ['Another app is in front', 'an own query', orders, '<a.Text package="launcher" text="Shop"/>', ownQuery],
  ['Another app is in front', 'the home screen', orders, '<a.Text package="launcher" text="Shop"/>'],
  ['The screen stayed empty', 'an app for tablets', iosApp('Shop', iosOrders), iosApp('Shop')],
  [
    'Another app is in front',
    'its home screen',
    iosApp('Shop', iosOrders),
    iosApp(' ', '<Icon label="Shop"/>'),
  ],
])('nothing is known to be absent: %s (%s)', async (problem, _, there, present, query?: object) => {
  const elements = parsePageSource(`<hierarchy>${there}</hierarchy>`);
  const platformName = there === orders ? 'android' : 'ios';
  const selector = describeElement(Object.values(elements).at(-1)!, elements, platformName);
  const run = (sources: string[], isHurried = false) => {
    let shown = present;
    const handle = { getAttribute: async () => null, getRect: async () => ({}) };
    const commands = {
      getPageSource: async () => {
        shown = sources.shift() ?? there;
        return `<hierarchy>${shown}</hierarchy>`;
      },
      execute: async () => ({ bundleId: shown === there ? 'shop' : 'home' }),
      findElements: async () => (shown === there ? [handle] : []),
    };
    const find = (query ?? { selector }) as never;
    return runOn(commands, { platformName, id: 'shop' }, isHurried).isThere(find);
  };
  expect(await run([present, present])).toBe(true);
  await expect(run([present, present, present], true)).rejects.toThrow(problem);
});

test('who has gone is not found, and people hear who is there', async () => {
  const list = (...names: string[]) => {
    const row = (name: string, at: number) => {
      const bounds = `bounds="[0,${at * 10}][90,${at * 10 + 9}]"`;
      return `<a.Row ${bounds}><a.Text text="${name}" ${bounds}/><a.Button text="Delete" ${bounds}/></a.Row>`;
    };
    return `<hierarchy><a.ListView bounds="[0,0][90,900]">${names.map(row).join('')}</a.ListView></hierarchy>`;
  };
  const before = parsePageSource(list('Ann', 'Bob'));
  const selector = describeElement(Object.values(before).at(-1)!, before, 'android');
  const run = runOn({ getPageSource: async () => list('Ann', 'Eve') }, undefined, true);
  await expect(run.find({ selector })).rejects.toThrow(
    'Could not find the element with text "Delete" in the row "Bob" on the screen. ' +
      'The most similar element is the element with text "Delete" beside "Eve".',
  );
});

test('scrolling to an element goes on past another one with its id', async () => {
  const state = (text: string) => `<a.Text text="${text}" resource-id="app:id/state" bounds="[0,0][9,9]"/>`;
  const before = screen(state('Sent'));
  const selector = describeElement(
    Object.values(before).find(({ text }) => text === 'Sent')!,
    before,
    'android',
  );
  const scrollTo = async (...screens: string[]) => {
    const run = runOn({
      getPageSource: async () => `<hierarchy><a.List>${state(screens[0]!)}</a.List></hierarchy>`,
      touch: async () => void screens.shift(),
    });
    const descriptor = {
      scrollDirection: 'down',
      targetElementDescriptor: { selector },
      maxScrollAttempts: 1,
    };
    const outcome = await deviceVerbs.scroll(descriptor as never, run);
    return [screens, inEnglish('said' in outcome ? outcome.said : outcome)];
  };
  expect(await scrollTo('Paid', 'Sent')).toEqual([
    ['Sent'],
    'Scrolled down to the element with text "Sent".',
  ]);
  // Where nothing else comes, it is what the element has become, and that is said.
  expect((await scrollTo('Paid', 'Paid'))[1]).toContain('is now the element with text "Paid"');
});

test('nothing is absent from a screen that is still loading', async () => {
  const selector = { android: { class: 'a.Text', text: 'Refused' } };
  let looks = 0;
  const getPageSource = async () => {
    const isLoading = ++looks < 5;
    const part = isLoading ? '<a.ProgressBar ' : '<a.Text class="a.Text" text="Refused" ';
    return `<hierarchy>${part} bounds="[0,0][9,9]"/></hierarchy>`;
  };
  const conditionDescriptor = { conditionType: 'presence', presenceType: 'not_present' };
  const check = { find: { selector }, conditionDescriptor };
  const decision = checkVerbs.conditional_if(check as never, runOn({ getPageSource }));
  await expect(decision).rejects.toThrow('is there');
});

test('a step that does not know its row says beside the tick which one it has used', async () => {
  const order = '<a.Cell><a.TextView text="Ann"/><a.Button class="a.Button" text="Delete"/></a.Cell>';
  const run = runOn({
    getPageSource: async () => `<hierarchy><a.RecyclerView>${order}</a.RecyclerView></hierarchy>`,
    touch: async () => {},
  });
  const selector = { android: { class: 'a.Button', text: 'Delete' } };
  const outcome = await deviceVerbs.tap({ type: 'tap', find: { selector } } as never, run);
  expect('remark' in outcome && inEnglish(outcome.remark!)).toContain('The one of "Ann" was used.');
});

test('a step that is called back waits for a silent device no more', async () => {
  const server = createServer(() => {}).listen(0, '127.0.0.1');
  onTestFinished(() => void server.close().closeAllConnections());
  await once(server, 'listening');
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const recall = new Recall();
  const driver = new WebDriver(new ServerConnection({ url }), 'one', false).during(recall.signal);
  const source = driver.getPageSource();
  await once(server, 'request');
  recall.callBack(new StepFailure(say`Stopped by the user.`));
  await expect(source).rejects.toThrow('Stopped by the user');
});

test('an app that is started anew is held as it was when the session began', async () => {
  const told: unknown[] = [];
  const run = runOn(
    {
      getOrientation: async () => 'LANDSCAPE',
      setOrientation: async (orientation: string) => void told.push(orientation),
      execute: async (command: string) => void told.push(command),
    },
    { platformName: 'android', id: 'shop' },
  );
  await deviceVerbs.prepareSession({} as never, run);
  expect(told).toEqual(['mobile: terminateApp', 'mobile: activateApp', 'PORTRAIT']);
});

test('what a silent device was told to do is given up some time after the call to stop', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let signal!: AbortSignal;
  const touch = vi.fn(
    () => new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  );
  const driver = {
    touch,
    getPageSource: async () => `<hierarchy>${orders}</hierarchy>`,
    during(until: AbortSignal) {
      signal = until;
      return driver;
    },
  };
  const env = { getDriver: () => driver, getConfig: () => ({ app: { platformName: 'android' } }) };
  const executor = new MobileStepExecutor(env as never, {} as never, {} as never);
  const find = { findType: 'find_one', findTarget: { selector: { android: { text: 'Orders' } } } };
  const result = executor.execute(new TapStep({ type: 'tap', find } as never));
  await vi.waitFor(() => expect(touch).toHaveBeenCalled());
  executor.stopActiveStep();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await result).toMatchObject({
    status: 'Failed',
    logInfo: expect.stringContaining('does not answer'),
  });
});

test('where two rows have a part of the name each, none is used, and both are named', async () => {
  const order = (state: string, name: string) =>
    `<a.ViewGroup><a.TextView text="${state}"/><a.TextView text="${name}"/><a.Button text="Cancel"/></a.ViewGroup>`;
  const before = screen(order('Avoin', 'Ann'), order('Maksettu', 'Bob'));
  const recorded = Object.values(before).findLast(({ text }) => text === 'Cancel')!;
  const selector = describeElement(recorded, before, 'android');
  const source = `<hierarchy><a.List>${order('Maksettu', 'Ann')}${order('Avoin', 'Bob')}</a.List></hierarchy>`;
  const run = runOn({ getPageSource: async () => source }, undefined, true);
  const refusal = 'Both "Maksettu Ann" and "Avoin Bob" could be meant';
  await expect(run.find({ selector })).rejects.toThrow(refusal);
  await expect(run.isThere({ selector })).rejects.toThrow(refusal);
});
