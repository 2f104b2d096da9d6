/*
 * Runs the whole device window in a browser page and checks it from outside: what it shows, what
 * it sends to the desktop and which actions it asks for. Each test opens the window over a fresh
 * store, then acts on it with the pointer or keyboard, or dispatches further actions. Two shared
 * mocks collect the results and are cleared before each test. Much of the window reacts late, so
 * many expectations are polled.
 */
import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { click, control, drag, hover, press, resizeWindow, type } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import type { StoreAction } from '../../trainer/store/action.ts';
import { createTrainerStore } from '../../trainer/store/create-store.ts';
import { setVisualSelectionState } from '../../trainer/store/slices/training.ts';
import * as actions from '../shared/actions.ts';
import { MOBILE_SCREENSHOT_UPDATE_MESSAGE, OverlayHighlightType } from '../shared/vocabulary.ts';
import { MobileTrainerMain } from './mobile-trainer-main.tsx';
import { drawSampleScreen, samplePageSource } from './sample-screen.ts';

/**
 * Messages for the desktop end here, without their channel.
 */
const send = vi.fn();
/**
 * Receives the store actions that the middleware in open() holds back.
 */
const asked = vi.fn();

beforeEach(async () => {
  // A fixed window size keeps the layout, and with it the pointer positions, the same from test to
  // test.
  await resizeWindow(1180, 850);
  send.mockClear();
  asked.mockClear();
  const screen = drawSampleScreen();
  // Has to be in place before the window is rendered. The screenshot goes to a listener at the
  // very moment it subscribes, so no test has to send one.
  window.desktopApi = {
    initialAppLanguage: 'en',
    send: (_, message) => send(message),
    sendSync: () => '{}',
    invoke: async () => undefined,
    on: (channel, listener) => {
      if (channel === MOBILE_SCREENSHOT_UPDATE_MESSAGE) listener({ base64Screenshot: screen });
    },
  };
});

/** The window with a device of this state. */
async function open(...happened: StoreAction[]) {
  // Actions whose type begins with B_ are recorded and answered with a resolved promise; they
  // never reach the reducers. All others pass through and change the state as usual.
  const store = createTrainerStore([
    () => next => action => {
      const { type: kind } = action as StoreAction;
      if (!kind.startsWith('B_')) return next(action);
      asked(action);
      return Promise.resolve();
    },
  ]);
  // The connected device comes first, so that what a test passes in can still override it.
  store.dispatch(actions.setMobileDeviceDetails({ platformName: 'Android' }));
  store.dispatch(actions.setMobileDeviceConnectionState('connected'));
  for (const action of happened) store.dispatch(action);
  const place = await show(
    <div style={{ height: 820 }}>
      <Provider store={store as never}>
        <Routes location="/mobileTrainer">
          <Route path="/mobileTrainer/*" element={<MobileTrainerMain />} />
        </Routes>
      </Provider>
    </div>,
  );
  // Until the screenshot has a height on the page, a click or drag would have no real screen to be
  // measured against. A missing screen gives undefined as well, so the wait goes on.
  const screen = await vi.waitUntil(() => {
    const found = place.querySelector<HTMLElement>('[data-testid=device-screen]');
    return found?.querySelector('img')?.clientHeight ? found : undefined;
  });
  return { store, place, screen };
}

/**
 * Carries the sample's elements along, since there is nothing to pick from without a page source.
 */
const picking = actions.setMobileElementSelectionState(true, '', '', {
  pageSourceString: '',
  pageSourceElementsMap: samplePageSource,
});

test('the pointer is a finger: it taps and swipes', async () => {
  const { screen, place } = await open();
  await click(screen);
  expect(send).toHaveBeenLastCalledWith({
    type: 'tap',
    info: expect.objectContaining({ xPercent: 0.5, yPercent: 0.5 }),
  });
  // The line starts in the middle of the screen and ends over the header, outside it. The end is
  // expected at yPercent 0: a point beyond the upper edge counts as the edge itself.
  const swipe = await drag(screen);
  await swipe.over(place.querySelector('header')!);
  await swipe.drop();
  const [{ type: kind, info }] = send.mock.lastCall!;
  expect([kind, info.from.yPercent, info.to.yPercent]).toEqual(['scroll', 0.5, 0]);
});

test('the smallest element under the pointer is meant, and the arrow keys lead to those around it', async () => {
  const { screen, place } = await open(picking);
  const focused = () => place.querySelector('[aria-selected=true]')?.ariaLabel;
  // The expectation inside throws until the box is there, which is what makes waitFor try again.
  const box = await vi.waitFor(() => {
    const boxes = [...screen.querySelectorAll<HTMLElement>('[data-testid=highlight-box]')];
    const found = boxes.find(({ ariaLabel }) => ariaLabel === 'Harbour Bakery');
    expect(found).toBeDefined();
    return found!;
  });
  await hover(box);
  // Hovering marks a box only after a short delay, so the mark can't be checked at once.
  await vi.waitFor(() => expect(focused()).toBe('Harbour Bakery'));
  expect(place.querySelector('dl')!.textContent).toBe('classTextViewtextHarbour Bakery');
  // One step down leads from the text to the row around it, the next of the boxes under the
  // pointer.
  await press('ArrowDown');
  await vi.waitFor(() => expect(focused()).toBe('ViewGroup'));
  await press('Enter');
  // The width tells the two groups under the pointer apart: the row is 760 wide, the root 824, and
  // both are of the same class.
  const { elementInfo } = asked.mock.lastCall![0];
  expect(elementInfo).toEqual([expect.objectContaining({ type: 'android.view.ViewGroup', width: 760 })]);
  // A choice must not reach the device as a tap too.
  expect(send).not.toHaveBeenCalled();
});

test('what words describe is marked where it was found', async () => {
  const { store, screen } = await open();
  const area = { xPercent: 0.25, yPercent: 0.5, widthPercent: 0.5, heightPercent: 0.1 };
  store.dispatch(setVisualSelectionState({ testResult: { findPrompt: 'Basket', found: true, area } }));
  const mark = await vi.waitUntil(() => screen.querySelector('[data-testid=found-area]'));
  // Both rectangles are measured on the page and compared as shares of the picture, so the scale
  // at which the window shows it doesn't matter. A left edge a quarter of the width in gives 0.25.
  const [found, whole] = [mark, screen.querySelector('img')!].map(element => element.getBoundingClientRect());
  expect((found!.left - whole!.left) / whole!.width).toBeCloseTo(0.25);
  expect((found!.top - whole!.top) / whole!.height).toBeCloseTo(0.5);
  expect(found!.width / whole!.width).toBeCloseTo(0.5);
});

test('only text fields get a box where a text is to go in', async () => {
  // The second action brings only the highlight type. The elements from the first have to stay in
  // the state, or there would be no box at all; of the sample's widgets, just the search field
  // remains.
  const { screen } = await open(
    picking,
    actions.setMobileElementSelectionState(true, '', '', {
      overlayHighlightType: OverlayHighlightType.TextFields,
    }),
  );
  const boxes = () => [...screen.querySelectorAll('[role=option]')].map(box => box.ariaLabel);
  await vi.waitFor(() => expect(boxes()).toEqual(['Search']));
});

test('what is typed in the bar goes to the device, hidden while a password field has the focus', async () => {
  // The last argument makes the field a password field; the same action with false, further down,
  // turns it back into plain text.
  const { store } = await open(actions.setMobileKeyboardState(true, undefined, true));
  const field = (await control('Type on the device')) as HTMLInputElement;
  expect(field.type).toBe('password');
  await click(field);
  await type('secret');
  await press('Enter');
  expect(send).toHaveBeenLastCalledWith({ type: 'enter_text', text: 'secret' });
  // Enter sends what was typed and empties the field. Pressed again on the empty field, it sends a
  // line break instead.
  expect(field.value).toBe('');
  await press('Enter');
  expect(send).toHaveBeenLastCalledWith({ type: 'enter_text', text: '\n' });
  store.dispatch(actions.setMobileKeyboardState(true, undefined, false));
  await vi.waitFor(() => expect(field.type).toBe('text'));
});

test('what was typed for a field is there before the next gesture', async () => {
  await open(actions.setMobileKeyboardState(true, undefined, false));
  await click((await control('Type on the device')) as HTMLInputElement);
  await type('Ada');
  await click(await control('Home'));
  // Enter is never pressed here: the press on Home sends the pending text by itself. The last two
  // calls are compared as a list because the order counts, text first and gesture second.
  expect(send.mock.calls.slice(-2)).toEqual([
    [{ type: 'enter_text', text: 'Ada' }],
    [{ type: 'navigate_home' }],
  ]);
});

test('without its device the window says so, and nothing can be done to it', async () => {
  const { store, place } = await open();
  // The connection is lost after the window has opened, so this covers the change and not just the
  // first render.
  store.dispatch(actions.setMobileDeviceConnectionState('lost'));
  await vi.waitFor(() => expect(place.textContent).toContain('Your steps are still here.'));
  expect(((await control('Back')) as HTMLButtonElement).disabled).toBe(true);
  expect(place.querySelector('#mobile-training-enter-text')).toBeNull();
});

test('a session that was extended in its last second goes on', async () => {
  const { store, place } = await open();
  // Sets the end of the session relative to now: -1 is already over, 600,000 is ten minutes ahead.
  // The connection state stays 'connected' throughout, so the end time alone decides.
  const extend = (ms: number) =>
    store.dispatch(actions.updateMobileCloudTrainingSession('s', Date.now() + ms, true));
  // Looks the button up anew at each poll, as the window may have rendered another one meanwhile.
  const isUsable = async () => !((await control('Back')) as HTMLButtonElement).disabled;
  extend(-1);
  await vi.waitFor(() => expect(place.textContent).toContain('Your steps are still here.'));
  extend(600_000);
  await expect.poll(isUsable).toBe(true);
});
