import { beforeEach, expect, test, vi } from 'vitest';
import { AwaitTabStep, SwitchContextToStep } from '../../model/steps/index.ts';
import { createTrainerStore } from '../store/create-store.ts';
import type { TabInfo } from '../store/slices/training-context.ts';
import type { TrainerStore } from '../store/store.ts';
import { registerContentMessage } from './content-messages.ts';
import { updateTabSelectorsInTrainingContext } from './tab-selectors.ts';
import { TrainingContext } from './training-context.ts';

let store: TrainerStore;
let context: TrainingContext;
const record = vi.fn();

beforeEach(() => {
  record.mockClear();
  registerContentMessage('record', record);
  store = createTrainerStore();
  context = new TrainingContext(store);
  context.setCurrentTab('initial');
});

const listen = (isRecording: boolean) => {
  const { present } = store.getState().recordingState;
  Object.assign(present, { activeRecording: isRecording });
};
const opened = (id: string, more: Partial<TabInfo> = {}): TabInfo => ({
  id,
  openerTabId: 'initial',
  title: 'Opened',
  url: 'https://shop.test/',
  ...more,
});
const standing = (id: string) => [context.isTrackedTab(id), context.isIgnoredTab(id)];

test('a tab that the page opens while a test is recorded joins with a step that waits for it', () => {
  listen(true);
  context.trackSecondaryTab(opened('early', { title: '', url: '' }));
  expect(standing('early')).toEqual([false, false]);
  context.trackSecondaryTab(opened('early', { active: true }));
  expect(standing('early')).toEqual([true, false]);
  expect(context.getActiveTab()).toBe('early');
  expect(record.mock.calls[0]![0]).toMatchObject({
    listener: 'await-tab',
    tabSelector: { title: 'Opened', url: 'https://shop.test/' },
  });
  context.trackSecondaryTab(opened('early'));
  expect(record).toHaveBeenCalledTimes(1);
});

test('tabs that stay out: opened elsewhere, by an ignored tab, or expected by no step', () => {
  const fresh = new TrainingContext(createTrainerStore());
  fresh.trackSecondaryTab(opened('too-early'));
  expect([fresh.isTrackedTab('too-early'), fresh.isIgnoredTab('too-early')]).toEqual([false, false]);
  context.trackSecondaryTab(opened('foreign', { openerTabId: 'unknown' }));
  expect(standing('foreign')).toEqual([false, false]);
  context.trackSecondaryTab(opened('advert'));
  context.trackSecondaryTab(opened('of-the-advert', { openerTabId: 'advert' }));
  expect([standing('advert'), standing('of-the-advert')]).toEqual([
    [false, true],
    [false, true],
  ]);
});

test('a replay binds a new tab to the step that waits for it', () => {
  const { flowSteps } = store.getState().recordingState.present;
  flowSteps.steps.push(new AwaitTabStep({ uuid: 'awaited', title: 'Opened' }));
  context.trackSecondaryTab(opened('new'));
  expect(context.getTabSelectorInfo('new')).toEqual({
    uuid: 'awaited',
    title: 'Opened',
    url: 'https://shop.test/',
  });
  expect(context.setCurrentTabBySelector({ uuid: 'awaited' })).toBe(true);
  expect(context.getCurrentTab()).toBe('new');
  expect(context.setCurrentTabBySelector({ uuid: 'x', title: 'Unheard of' })).toBe(false);
});

test('a frame is found by its name, then by its address, then by its classes; later frames go first', async () => {
  const frames = {
    0: { name: 'main', src: 'https://a.test/', className: 'b a' },
    2: { name: 'pay', src: 'https://pay.test/' },
    5: { name: 'pay', className: 'wide dark' },
    9: { elementId: 'pay', src: 'https://a.test/' },
  };
  for (const [id, selectorInfo] of Object.entries(frames)) {
    context.trackFrameInfo(undefined, 'initial', Number(id), { selectorInfo });
  }
  const find = async (selector: object) => {
    context.setCurrentFrameToRoot();
    return (await context.setFrameIdBySelector(selector)) && Number(context.getCurrentFrame());
  };
  expect(await find({ id: 'pay', name: 'pay' })).toBe(9);
  expect(await find({ name: 'pay', src: 'https://a.test/' })).toBe(5);
  expect(await find({ name: 'main', src: 'https://a.test/' })).toBe(9);
  expect(await find({ class_name: 'dark wide' })).toBe(5);
  expect(await find({ class_name: 'dark' })).toBe(false);
  context.setCurrentFrame(5);
  expect(await context.setFrameIdBySelector(undefined)).toBe(true);
  expect(context.getCurrentFrame()).toBe(0);
});

test('the ancestors of a frame, nearest first', () => {
  context.trackFrameInfo(undefined, 'initial', 'inner', { parentFrameId: 'middle' });
  context.trackFrameInfo(undefined, 'initial', 'middle', { parentFrameId: 'outer' });
  context.trackFrameInfo(undefined, 'initial', 'outer', { parentFrameId: 0 });
  expect(context.getParentFramesForFrameId('initial', 'inner')).toEqual(['middle', 'outer']);
});

test('a step elsewhere, and back', () => {
  context.setCurrentFrame('frame');
  const { originalFrameId, originalTabId } = context.maybeSwitchTabAndFrame(0, 'other');
  expect([context.getCurrentTab(), context.getCurrentFrame()]).toEqual(['other', 0]);
  context.maybeSwitchTabAndFrame(originalFrameId, originalTabId);
  expect([context.getCurrentTab(), context.getCurrentFrame()]).toEqual(['initial', 'frame']);
});

test('the selectors of a loaded test are those that its steps refer to', () => {
  const { flowSteps } = store.getState().recordingState.present;
  flowSteps.steps.push(
    new AwaitTabStep({ uuid: 'a', title: 'Awaited' }),
    new SwitchContextToStep({ type: 'find_tab', foundTabSelectors: { uuid: 'b', title: 'Back' } } as never),
    new SwitchContextToStep(),
  );
  store.dispatch({ type: 'UPDATE_CURRENT_TAB_SELECTOR', tabInfo: opened('old'), tabUuid: 'gone' });
  store.dispatch({
    type: 'UPDATE_CURRENT_TAB_SELECTOR',
    tabInfo: opened('x', { title: 'Old' }),
    tabUuid: 'a',
  });
  store.dispatch(updateTabSelectorsInTrainingContext());
  const selectors = context.getAllTabSelectors();
  expect(selectors.keys().sort()).toEqual(['a', 'b', 'initial']);
  expect(selectors.getSelector('a')).toEqual({ uuid: 'a', title: 'Awaited', url: 'https://shop.test/' });
});
