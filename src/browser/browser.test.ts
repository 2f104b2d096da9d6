/*
 * Tests the test browser and its trainer session from payload to window, with a fake shell, fake
 * ports and a fake executor in place of a real browser. The setup runs once, so the trainer core,
 * the executor and the download folder are shared by all tests. Step tests assign their own
 * function to run, which the executor looks up at each call. Results are checked by what the
 * caller gets, what is logged, which files exist and where windows stand.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../test/fake-shell.ts';
import type { Frame } from '../execution/contract.ts';
import { told, unmet } from '../execution/step-failure.ts';
import { named, quoted, say } from '../model/page/index.ts';
import { NetworkSetting } from '../shell/channels/settings.ts';
import { setNetworkMode } from '../shell/settings/settings.ts';
import { startTrainerCore } from '../trainer/main/start.ts';
import { fakeTrainerPorts } from '../trainer/testing/fake-ports.ts';
import { triggerDownloadOfFile } from './control/file-download.ts';
import {
  runSimpleZerezuzezoOnCurrentTestBrowser,
  setShortCircuitingOfStepExecution,
} from './control/run-step.ts';
import { testBrowser } from './control/test-browser.ts';
import { getTestBrowserBoundsForSession } from './control/window-bounds.ts';
import { WindowLocationPoller } from './control/window-location-poller.ts';
import { findMatches } from './frames/frame-selectors.ts';
import { rememberChosenFiles } from './pages/chosen-files.ts';
import { razarevoTrainingContext } from './pages/current-context.ts';
import { RazarevoTrainingContext } from './pages/razarevo-training-context.ts';
import { RecordOrder } from './pages/record-order.ts';
import { buildNewTestRecord } from './session/new-test-records.ts';
import { parseTestPayloadToTrainingSessionPayload, type TestPayload } from './session/test-payload.ts';
import { createTrainerWindow, getTrainingWindow, relocateTrainingWindow } from './session/training-window.ts';

/**
 * Made once for the whole run; the fake executor names it as the download directory, and it is
 * deleted with its contents at the end.
 */
const folder = mkdtempSync(join(tmpdir(), 'browser-'));
/** What a step does. */
let run: () => Promise<object> = async () => ({ status: 'Passed' });

beforeAll(() => {
  openFakeShell();
  setNetworkMode(NetworkSetting.node);
  // Keeps the output quiet, and also turns console.log into a spy, which the test of the log
  // relies on to read what was written.
  for (const level of ['debug', 'log', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  startTrainerCore({ ports: fakeTrainerPorts({}), context: new RazarevoTrainingContext() });
  testBrowser.executor = {
    // The arrow calls whatever run holds at that moment. Passing run itself would fix the first
    // function, and later assignments in the tests would have no effect.
    executeSingleStep: () => run(),
    clearStepRetryShortCircuit: () => {},
    getExecutionContext: () => ({ variables: {}, conditionalContext: {} }),
    getPageFrameContext: () => ({
      pages: new Map(),
      // By default there is no current frame, so a step has to get through without one. The test
      // about switching frames puts its own place here.
      getCurrentFrame: () => {
        throw new Error('The tab of the test has been closed');
      },
      getDownloadDirectory: () => folder,
    }),
  } as never;
});
// Two tests switch to fake timers; doing this after each test restores the clock even when one of
// them fails midway.
afterEach(() => void vi.useRealTimers());
afterAll(() => rmSync(folder, { recursive: true }));

const common = { testName: 'Buy', url: 'https://shop.test/', labels: ['smoke'], userVariables: { a: '1' } };
const emulation = { orientation: 'portrait' } as never;
// Each row holds a title, the payload given on top of the common fields, and what must come out.
// Width 320 given as text becomes a number, and "wide" falls back to 1000. Quick edit is asked for
// in the first two rows but survives only in the second, which edits a test: the first row starts
// a new one and is held to the default false. An organizationId of w1 must come out as the
// workspaceId.
test.each<[string, Partial<TestPayload>, object]>([
  [
    'the web application starts a test',
    {
      organizationId: 'w1',
      sessionType: 'new',
      deviceEmulation: emulation,
      quickEditMode: true,
      width: '320',
    },
    { labels: [{ name: 'smoke' }], parameters: { user_variables: { a: '1' } }, width: 320, height: 800 },
  ],
  [
    'the web application edits one',
    { organizationId: 'w1', sessionType: 'edit', quickEditMode: true, width: 'wide', branchName: 'b' },
    { quickEditMode: true, width: 1000, branchName: 'b' },
  ],
  [
    'the desktop goes to a failed step',
    { organizationId: 'w1', isFromDesktop: true, sessionType: 'edit', failureSummary: { stepNumber: 3 } },
    { stepNumber: 3, parameters: { user_variables: { a: '1' } } },
  ],
  [
    'a command line starts a test',
    { workspaceId: 'w1', sessionType: 'new', deviceEmulation: emulation },
    { testType: 'browser', deviceEmulation: emulation },
  ],
])('%s', (_, given, expected) => {
  // An extra key with its own session address goes into every payload, to show that it is dropped
  // and does not displace the real values.
  const unsaved = { session: { url: 'https://evil.example/' }, test: {} };
  const payload = parseTestPayloadToTrainingSessionPayload({ ...common, ...given, unsaved } as TestPayload);
  expect(payload).not.toHaveProperty('unsaved');
  const defaults = { workspaceId: 'w1', testName: 'Buy', branchName: 'master', quickEditMode: false };
  // The expected values of the row come last, so a row can overrule a default, as branchName b
  // does with master.
  expect(payload).toMatchObject({ ...defaults, ...expected });
  // Plain values count like a row of a data table.
  const row = payload.parameters && { user_variables: { variables: [{ name: 'a', value: '1' }] } };
  expect(buildNewTestRecord(payload, []).parameters).toEqual(row);
});

// An id decides before a name, a name before a src, and a src before a class; a weaker mark counts
// only when the stronger ones find nothing.
test('a frame is found by its strongest mark', () => {
  const frames = [
    { selectorInfo: { elementId: 'a', src: '/pay', className: 'small frame' } },
    { selectorInfo: { id: 'b', name: 'pay', src: '/pay' } },
    { selectorInfo: { class_name: 'frame small' } },
  ];
  // Turns the frames found into their positions. This works by identity, so findMatches has to
  // return the very objects it was given.
  const at = (selector: object) => findMatches(frames, selector).map(found => frames.indexOf(found));
  // The id finds frame 0 under elementId, so the name that fits no frame does no harm.
  expect(at({ id: 'a', name: 'gone', src: '/pay' })).toEqual([0]);
  expect(at({ id: 'gone', name: 'pay' })).toEqual([1]);
  // The src finds frames 0 and 1. The class would fit only frame 0 of these, but it is not used to
  // narrow the result.
  expect(at({ id: 'gone', src: '/pay', class_name: 'small frame' })).toEqual([0, 1]);
  // The order of the class words does not matter, as "frame small" is found too, and both
  // spellings of the key are read.
  expect(at({ class_name: 'small frame' })).toEqual([0, 2]);
  expect(at({ id: 'gone' })).toEqual([]);
});

test('events of several frames come in the order of their time, also when one has to wait', async () => {
  // Hides the imported function of the same name within this test; here it is the list of events
  // in the order they were told.
  const told: string[] = [];
  const flush = vi.fn();
  // When asked to evaluate, the first frame adds a late event of time 20. The function uses order
  // before its declaration below, which works because it is called only later.
  const frames: Frame[] = ['first', 'second'].map(name => ({
    page: () => ({ frames: () => frames, isClosed: () => false }),
    getInjectedScriptInSecondaryWorld: async () => ({
      // The text that somebody has just written there is told late.
      evaluate: async () =>
        flush() ?? (name === 'first' && order.add(frames[0]!, 20, [], () => told.push('text'))),
    }),
  })) as never;
  const order = new RecordOrder(() => false);
  order.add(frames[0]!, 10, [], () => told.push('field'));
  // Checked without waiting: with no other event before it, the first one is told at once.
  expect(told).toEqual(['field']);
  // The event of time 30 comes from another frame than the last one, so it has to wait until the
  // frames have had a chance to tell what is older.
  order.add(frames[1]!, 30, [], () => told.push('button'));
  // Although its time is 25, it must come after the button of time 30, because events of one frame
  // keep the order in which they arrived.
  order.add(frames[1]!, 25, [], () => told.push('same frame'));
  await vi.waitFor(() => expect(told).toEqual(['field', 'text', 'button', 'same frame']));
});

test('a page cannot have an address fetched as a file that was chosen in it', async () => {
  const files = [{ url: 'http://intranet.test/report' }];
  // The frame is an empty object, so using it would fail with some other error. Checking for part
  // of the message makes sure that the refusal itself is what was raised.
  await expect(rememberChosenFiles(files, {} as Frame, true)).rejects.toThrow('not its own');
});

test('a pause does not wait for a step that acts; what comes of it is told before another one runs', async () => {
  vi.useFakeTimers();
  const step = (line: string) => runSimpleZerezuzezoOnCurrentTestBrowser(line);
  // Starts a step, asks for a pause while it is still running, and moves the fake clock on by 1100
  // ms, so no real time passes.
  const pausedStep = async (line: string) => {
    const paused = step(line);
    setShortCircuitingOfStepExecution(true);
    await vi.advanceTimersByTimeAsync(1100);
    return paused;
  };
  // Each call of run puts its own resolve function here, so end settles the step that started
  // last.
  let end: (result: object) => void = () => {};
  run = () =>
    new Promise(resolve => {
      end = resolve;
    });
  // A step that only evaluates a condition is reported as skipped when paused, whereas the click
  // below, which acts on the page, is reported as a success.
  expect(await pausedStep('evaluate_js("1").conditional_if()')).toMatchObject({ status: 'Skipped' });
  end({ status: 'Failed' });
  expect(await pausedStep('click()')).toMatchObject({ success: true });
  // The click is still unfinished, so the hover is skipped and must not run beside it.
  expect(await pausedStep('hover()')).toMatchObject({ status: 'Skipped' });
  // The click was already answered with success when its failure arrives. The next call therefore
  // returns that failure, marked isOfStepBefore, in place of a result of its own.
  end({ status: 'Failed', logInfo: 'Too late.' });
  expect(await step('hover()')).toMatchObject({ isOfStepBefore: true, message: 'Too late.' });
  run = async () => {
    throw new Error('It broke.');
  };
  // An error thrown by the executor must become a failed result with its message, and not a
  // rejected promise.
  expect(await step('hover()')).toMatchObject({ success: false, message: 'It broke.' });
});

test('steps go on in the frame that the last one went into, though it has not told of itself yet', async () => {
  const page: any = { makeCDPCall: async () => {}, mainFrame: () => root };
  const root: any = { id: 'root'.repeat(8), parentFrame: () => null, page: () => page };
  const inner: any = {
    id: 'pay!'.repeat(8),
    parentFrame: () => root,
    page: () => page,
    isDetached: () => false,
  };
  // Setting the page puts the current frame back to the root. If the runner did that between the
  // two steps, the second would start in the wrong frame and log false.
  const place: any = {
    pages: new Map([[0, page]]),
    currentFrame: root,
    getCurrentFrame: () => place.currentFrame,
    setCurrentPageId: async () => {
      place.currentFrame = root;
    },
  };
  const context = razarevoTrainingContext();
  // Only the root is made known to the tracker; the inner frame never is, which is the situation
  // under test.
  context.frameContextTracker.performInitialFrameTracking(root);
  context.setCurrentTab(root.id);
  const executor = vi.spyOn(testBrowser.executor!, 'getPageFrameContext').mockReturnValue(place);
  run = async () => {
    place.currentFrame = inner;
    return { status: 'Passed' };
  };
  await runSimpleZerezuzezoOnCurrentTestBrowser('find_one({}).switch_context_to()');
  // The comparison is made while the second step runs, so logInfo tells which frame was current at
  // that moment.
  run = async () => ({ status: 'Passed', logInfo: String(place.currentFrame === inner) });
  expect(await runSimpleZerezuzezoOnCurrentTestBrowser('click()')).toMatchObject({ logInfo: 'true' });
  executor.mockRestore();
});

test('the log tells how a step went, but neither what a cookie holds nor what stands in an address', async () => {
  run = async () => ({ status: 'Passed', logInfo: 'Kept "a1b2".' });
  // Forgets the lines logged by earlier tests, so that the whole list of calls can be compared
  // below.
  const log = vi.mocked(console.log).mockClear();
  const shown = await runSimpleZerezuzezoOnCurrentTestBrowser('find_cookie({name: "sid"}).as("session")');
  expect(shown).toMatchObject({ logInfo: 'Kept "a1b2".' });
  // The caller still gets the logInfo of the cookie step, but the log leaves that field out
  // altogether.
  expect(log.mock.calls).toEqual([['Trainer step result -- result: {"status":"Passed"}']]);
  run = async () => ({ status: 'Passed', logInfo: 'Opened https://shop.test/in/s3cret?pin=1234.' });
  await runSimpleZerezuzezoOnCurrentTestBrowser('visit_url("{{@link}}")');
  // Of the address only the scheme and host remain; the path and the query, pin included, become
  // an ellipsis.
  expect(log.mock.lastCall).toEqual([
    'Trainer step result -- result: {"status":"Passed","logInfo":"Opened https://shop.test/…"}',
  ]);
  // A credential may be called as people like, and is no password by its name.
  const because = say`${say`the text of ${named('Card')}`} is ${quoted('4444')}`;
  run = async () => ({ status: 'Failed', ...told(because), ...unmet(because) });
  await runSimpleZerezuzezoOnCurrentTestBrowser('find_one({}).assert()');
  // The name Card may be shown, while the quoted value 4444 is replaced. String.raw keeps the
  // backslashes that JSON puts before inner quotes.
  expect(log.mock.lastCall).toEqual([
    String.raw`Trainer step result -- result: {"status":"Failed","logInfo":"the text of \"Card\" is \"…\""}`,
  ]);
});

test('a download that the server refuses leaves no file, and none lands outside the folder', async () => {
  const server = createServer(({ url }, response) =>
    response.writeHead(url === '/a' ? 200 : 404).end(url === '/a' ? 'hello' : 'no'),
  ).listen(0, '127.0.0.1');
  // Port 0 lets the system choose a free port, which can be read only once the server is
  // listening.
  await new Promise(resolve => server.once('listening', resolve));
  const site = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // The leading steps upwards are stripped from the name, so the file lands in the folder as
  // a.txt.
  expect(await triggerDownloadOfFile('../../a.txt', `${site}/a`)).toBe('a.txt');
  expect(readFileSync(join(folder, 'a.txt'), 'utf8')).toBe('hello');
  expect(await triggerDownloadOfFile('b.txt', `${site}/b`)).toBe('');
  expect(existsSync(join(folder, 'b.txt'))).toBe(false);
  server.close();
});

test('the trainer window stands beside the test browser, and follows it when the user wants that', async () => {
  expect(getTestBrowserBoundsForSession({ width: 1000, height: 800 })).toMatchObject({ maximized: false });
  vi.useFakeTimers();
  const place = { windowId: 1, windowState: 'normal', left: 0, top: 0, width: 1000, height: 800 };
  const clear = vi.fn();
  const open = { isClosed: () => false, viewport: () => ({}), windowResized: clear };
  const browser = {
    isConnected: () => true,
    pages: async () => [open],
    // Hands out a copy, since moves changes place itself. With the same object, bounds remembered
    // by the poller would change along and no move could be noticed.
    getWindowBounds: async () => ({ ...place }),
  };
  const relocate = vi.fn();
  const options = { autoRelocateTrainingWindow: true, autoResizeViewport: true };
  const poller = new WindowLocationPoller(browser as never, options, relocate);
  // Changes the window, lets 900 ms pass on the fake clock and returns how often the trainer
  // window was placed in that time. The count of clear is not reset here and keeps adding up.
  const moves = async (change: Partial<typeof place>) => {
    Object.assign(place, change);
    relocate.mockClear();
    await vi.advanceTimersByTimeAsync(900);
    return relocate.mock.calls.length;
  };
  poller.start();
  // The first look places the window, an unchanged one does nothing, and a shift to left 20 places
  // it again. None of these changes the size, so clear has not been called.
  expect([await moves({}), await moves({}), await moves({ left: 20 }), clear.mock.calls.length]).toEqual([
    1, 0, 1, 0,
  ]);
  expect([await moves({ width: 900 }), clear.mock.calls.length]).toEqual([1, 1]);
  poller.updateAutoRelocateTrainingWindow(false);
  expect(await moves({ left: 30 })).toBe(0);
  // The second argument forces a placement although following is switched off; moves had cleared
  // the mock, so the call seen below is this one.
  await poller.relocateTrainingWindow(undefined, true);
  expect(relocate).toHaveBeenCalledWith(expect.objectContaining({ left: 30 }));
  poller.stop();
  expect(await moves({ left: 40 })).toBe(0);

  createTrainerWindow(false, false);
  relocateTrainingWindow({ windowState: 'normal', left: 100, top: 20, width: 1000, height: 800 });
  // The trainer starts where the browser ends, at 100 + 1000 = 1100, and takes over its top and
  // height.
  expect(getTrainingWindow()?.getBounds()).toEqual({ x: 1100, y: 20, width: 440, height: 800 });
  // A screen of 1600 by 960 has no room for both.
  relocateTrainingWindow({ windowState: 'normal', left: 0, top: -40, width: 1500, height: 1100 });
  // The right edge limits x to 1600 - 440 = 1160, so the trainer overlaps the browser; the top of
  // -40 becomes 0 and the height is cut from 1100 to 960.
  expect(getTrainingWindow()?.getBounds()).toEqual({ x: 1160, y: 0, width: 440, height: 960 });
});
