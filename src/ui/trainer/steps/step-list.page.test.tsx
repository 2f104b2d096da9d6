import { expect, test, vi } from 'vitest';
import { click, control, drag, press } from '../../../../test/page/person.ts';
import { named, namedFlow, openTrainer, readList } from '../../../../test/page/trainer-window.tsx';
import { quoted, say } from '../../../model/page/index.ts';
import { trainingContext } from '../../../trainer/host/training-context.ts';
import { placeFlowItem } from '../../../trainer/recording/record-flow-item.ts';
import { tryNextStep } from '../../../trainer/replay/commands.ts';
import { setStepCursor } from '../../../trainer/replay/cursor.ts';
import { getEchoCreationPath, getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { playStep } from '../../../trainer/store/requests/replay.ts';
import { getFlowSteps, getNextStepIndex } from '../../../trainer/store/selectors.ts';
import { receiveFlows } from '../../../trainer/store/slices/flows.ts';
import {
  bulkDuplicateSelectedSteps,
  clearAllSelectedSteps,
  deleteStep,
  duplicateFlowItem,
  RecordingActionTypes,
  saveFlowConfiguration,
  selectStepForBulkAction,
  toggleFlow,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import {
  setFindAttempt,
  setReplayResponse,
  setRunningStep,
  setTargetIndex,
  stopPlay,
} from '../../../trainer/store/slices/replay.ts';

const shows = (place: HTMLElement, list: string) => vi.waitFor(() => expect(readList(place)).toBe(list));

const rowOf = (place: HTMLElement, name: string): HTMLElement =>
  [...place.querySelectorAll('li')].find(row => row.textContent!.includes(`“${name}”`))!;

test('the arrow keys lead through flows, open and close them, and rest while the test runs', async () => {
  const { main, place } = await openTrainer({ test: [named('a'), namedFlow('F', 'x', 'y'), named('b')] });
  const after = async (key: string, list: string) => {
    await press(key);
    await shows(place, list);
  };
  await after('ArrowDown', 'a | F b');
  await after('ArrowRight', 'a | F( x y ) b');
  await after('ArrowDown', 'a F( | x y ) b');
  await after('ArrowDown', 'a F( x | y ) b');
  await after('ArrowLeft', 'a | F b');
  await after('ArrowDown', 'a F | b');
  await after('ArrowDown', 'a F b |');
  await after('ArrowDown', 'a F b |');
  main.dispatch(setTargetIndex(3));
  await after('ArrowUp', 'a F b |');
  main.dispatch(stopPlay());
  await after('ArrowUp', 'a F | b');
});

test('Alt and an arrow key move the step at the cursor, and the keyboard goes along', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b'), namedFlow('F', 'x'), named('c')] });
  main.dispatch(toggleFlow([2], false));
  await shows(place, '| a b F( x ) c');
  for (const list of ['| b a F( x ) c', '| b F( a x ) c', '| b F( x a ) c', '| b F( x ) a c']) {
    await press('Alt+ArrowDown');
    await shows(place, list);
    await vi.waitFor(() => expect(document.activeElement?.closest('li')?.textContent).toContain('“a”'));
  }
  await press('Alt+ArrowUp');
  await shows(place, '| b F( x a ) c');
});

test('the keys of the list leave fields and menus alone', async () => {
  const { place } = await openTrainer({ test: [named('a', 'b')] });
  await click('Actions for step 1');
  await press('ArrowDown');
  await press('Escape');
  await shows(place, '| a b');
});

test('a right click on a step opens its menu at the pointer', async () => {
  const { place } = await openTrainer({ test: [named('a', 'b')] });
  await shows(place, '| a b');
  const at = { clientX: 120, clientY: 90 };
  const rightClick = new MouseEvent('contextmenu', { bubbles: true, cancelable: true, ...at });
  expect(rowOf(place, 'b').querySelector('[aria-expanded]')!.dispatchEvent(rightClick)).toBe(false);
  const menu = await vi.waitUntil(() => document.querySelector('[role=menu]'));
  await vi.waitFor(() => expect(Math.abs(menu.getBoundingClientRect().left - at.clientX)).toBeLessThan(8));
  await click([...menu.children].find(({ textContent }) => textContent === 'Duplicate')!);
  await shows(place, '| a b b');
});

test('whoever replaces a flow that repeats by its steps hears that they run once', async () => {
  const { main, place } = await openTrainer({ test: [namedFlow('F', 'x', 'y')] });
  const iterations = { iteration_type: 'fixed', iteration_value: '2' };
  main.dispatch(saveFlowConfiguration([0], { iterations }));
  await shows(place, '| F');
  await click('Actions for step 1');
  await click('Replace flow by its steps');
  await shows(place, '| x y');
  await vi.waitFor(() => expect(place.textContent).toContain('Its steps run once now.'));
});

test('a step above the cursor is played by itself, and stays in sight while recording goes on where it was', async () => {
  const runStep = vi.fn(async () => ({ level: 'success' }) as const);
  const names = Array.from({ length: 60 }, (_, at) => `s${at}`);
  const { main, place } = await openTrainer({ test: [named(...names)], runStep });
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [60] });
  await vi.waitFor(() => expect(place.querySelector('[data-testid=cursor]')).not.toBeNull());
  const list = place.querySelector('[data-virtuoso-scroller]')!;
  await expect.poll(() => list.scrollTop).toBeGreaterThan(0);
  await expect
    .poll(() => {
      list.scrollTop = 0;
      return place.querySelector('[aria-label="Actions for step 2"]');
    })
    .not.toBeNull();
  await click('Actions for step 2');
  await click('Play this step');
  await vi.waitFor(() => expect(runStep).toHaveBeenCalledOnce());
  await vi.waitFor(() => expect(getNextStepIndex(main.getState())).toEqual([60]));
  for (let frame = 0; frame < 8; frame++) await new Promise(requestAnimationFrame);
  expect(list.scrollTop).toBe(0);
});

test('the keys that are told below the list do not cover the cursor at its end', async () => {
  const names = Array.from({ length: 40 }, (_, at) => `s${at}`);
  const { main, place } = await openTrainer({ test: [named(...names)] });
  main.dispatch(setStepCursor({ stepIndex: [39] }));
  for (const key of ['Tab', 'Shift+Tab', 'ArrowDown']) await press(key);
  const keys = [...place.querySelectorAll('p')].find(({ textContent }) => textContent.includes('Ctrl S'))!;
  await vi.waitFor(() => {
    const cursor = rowOf(place, 's39').querySelector('[data-testid=cursor]')!;
    expect(getComputedStyle(keys).visibility).toBe('visible');
    expect(cursor.getBoundingClientRect().bottom).toBeLessThanOrEqual(keys.getBoundingClientRect().top);
  });
});

test('the list has the keyboard when the row that had it is scrolled away', async () => {
  const names = Array.from({ length: 60 }, (_, at) => `s${at}`);
  const { main, place } = await openTrainer({ test: [named(...names)] });
  (await control('Actions for step 1')).focus();
  place.querySelector('[data-virtuoso-scroller]')!.scrollTop = 1500;
  await vi.waitFor(() => expect(place.querySelector('[aria-label="Actions for step 1"]')).toBeNull());
  await press('ArrowDown');
  await vi.waitFor(() => expect(getNextStepIndex(main.getState())).toEqual([1]));
});

test('the list has the keyboard again when the message of a run is closed', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b')] });
  main.dispatch(setReplayResponse({ level: 'error', message: 'No such page' }));
  await click('Close message');
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).toBeNull());
  await press('ArrowDown');
  await shows(place, 'a | b');
});

test('what a run says of a step goes with the step', async () => {
  const runStep = vi.fn(async () => ({ level: 'error', status: 'failure', message: 'Not there' }) as const);
  const { main, place } = await openTrainer({ test: [named('a', 'b')], runStep });
  await click('Actions for step 1');
  await click('Play this step');
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')?.textContent).toContain('Step 1 failed'));
  main.dispatch(deleteStep([0]));
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).toBeNull());
});

test('a click on a step unfolds what else there is to know of it, without a change to save', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b')] });
  await shows(place, '| a b');
  const sentence = () => rowOf(place, 'a').querySelector<HTMLElement>('[aria-expanded]')!;
  sentence().click();
  await vi.waitFor(() => expect(rowOf(place, 'a').textContent).toContain('No additional info for step'));
  expect(main.getState().recordingState.present.testPristine).toBe(true);
  sentence().click();
  await vi.waitFor(() => expect(rowOf(place, 'a').textContent).not.toContain('No additional info'));
});

test('what is dragged lands where the bar was', async () => {
  const { main, place } = await openTrainer({
    test: [named('a', 'b'), namedFlow('F', 'x', 'y'), named('c')],
  });
  main.dispatch(toggleFlow([2], false));
  await shows(place, '| a b F( x y ) c');
  const held = await drag(rowOf(place, 'a'));
  await held.over(rowOf(place, 'x'));
  await vi.waitFor(() => expect(rowOf(place, 'x').querySelector('.step-row-droppable-below')).toBeTruthy());
  expect(place.querySelectorAll('[class*=droppable]')).toHaveLength(1);
  await held.drop();
  await shows(place, '| b F( x a y ) c');
  expect(place.querySelectorAll('[class*=droppable]')).toHaveLength(0);

  // Below the last row there is only room.
  for (const [element, list] of [
    [place.querySelector('[data-testid=cursor]')!, 'b F( x a y ) c |'],
    [rowOf(place, 'b'), 'F( x a y ) c b |'],
  ] as const) {
    const held = await drag(element);
    await held.over(place.querySelector('[data-virtuoso-scroller]')!);
    await vi.waitFor(() => expect(rowOf(place, 'c').querySelector('.step-row-droppable-below')).toBeTruthy());
    await held.drop();
    await shows(place, list);
  }
});

test('the room above the first row belongs to it, and rows can be dragged whatever else is selected', async () => {
  const { place } = await openTrainer({ test: [named('a', 'b'), namedFlow('F', 'x'), named('c')] });
  await shows(place, '| a b F c');
  await press('Control+a');
  await vi.waitFor(() => expect(place.querySelectorAll('li :checked')).toHaveLength(4));
  await press('Escape');
  getSelection()!.selectAllChildren(document.body);
  const held = await drag(rowOf(place, 'c').firstElementChild!);
  await held.over(rowOf(place, 'a').querySelector('[data-testid=list-edge]')!);
  await vi.waitFor(() => expect(rowOf(place, 'a').querySelector('.step-row-droppable')).toBeTruthy());
  await held.drop();
  await shows(place, 'c | a b F');
  await press('Control+a');
  await vi.waitFor(() => expect(place.querySelectorAll('li :checked')).toHaveLength(4));
  await press('Delete');
  await vi.waitFor(() => expect(place.querySelectorAll('li')).toHaveLength(0));
});

test('the heading takes all of an open flow along; its edge lets steps out once the user knows who loses them', async () => {
  const { main, place } = await openTrainer({
    test: [namedFlow('F', 'x', 'y', 'z'), named('a', 'b')],
  });
  main.dispatch(toggleFlow([0], false));
  const { importedFlowInfo } = getFlowSteps(main.getState());
  const [key = ''] = Object.keys(importedFlowInfo);
  main.dispatch(receiveFlows([], { [key]: { count: 2 } }));
  await shows(place, '| F( x y z ) a b');
  const move = async (element: Element, to: string) => {
    const held = await drag(element);
    await held.over(rowOf(place, to));
    await held.drop();
  };
  const edge = () => place.querySelector('[title^="Drag to take"]')!;
  await move(edge().closest('li')!, 'a');
  await shows(place, '| a F( x y z ) b');
  for (const copy of [duplicateFlowItem([1, 0]), bulkDuplicateSelectedSteps()]) {
    main.dispatch(selectStepForBulkAction({ stepIndex: [1, 1] }));
    main.dispatch(copy);
    await click('Cancel');
    await shows(place, '| a F( x y z ) b');
  }
  main.dispatch(clearAllSelectedSteps());
  const atCursor = () => place.querySelector('[data-testid=cursor]')?.textContent;
  expect(atCursor()).not.toContain('other tests');
  main.dispatch(setStepCursor({ stepIndex: [1, 1] }));
  await vi.waitFor(() => expect(atCursor()).toContain('also for 2 other tests'));
  main.dispatch(setStepCursor({ stepIndex: [0] }));
  for (const [answer, list] of [
    ['Cancel', '| a F( x y z ) b'],
    ['Take 2 steps out', '| a x y F( z ) b'],
  ] as const) {
    await move(edge(), 'y');
    await vi.waitFor(() => expect(document.body.textContent).toContain('2 other tests use this flow'));
    await click(answer);
    await shows(place, list);
  }
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull());
  main.dispatch(deleteStep([3, 0]));
  await shows(place, '| a x y F( ) b');
});

test('whoever opens a test reads that what they do in the page comes after the step that opens it', async () => {
  const { place } = await openTrainer({ test: [['visit_url("https://shop.example")'], named('a')] });
  const atCursor = () => place.querySelector('[data-testid=cursor]')?.textContent;
  await click('Rec');
  await vi.waitFor(() => expect(atCursor()).toBe('recording after step 1'));
  await press('ArrowDown');
  await vi.waitFor(() => expect(atCursor()).toBe('recording here'));
});

test('a flow that cannot run here says so in its row', async () => {
  const check = { flow_type: 'broken_links', invariant_id: 'c', description: 'Links', reusable: true };
  const { place } = await openTrainer({
    test: [check],
    session: { journey: { flows: ['c', '6f1e'] } } as never,
  });
  await shows(place, '| Links A deleted shared flow');
  expect(place.textContent).toMatch(/runs only in the cloud.*A run of this test fails here/);
});

test('keys, and the menu in their place, take back the last edit and repeat it', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b')] });
  main.dispatch(deleteStep([0]));
  await shows(place, '| b');
  await press('Control+z');
  await shows(place, '| a b');
  await press('Control+Shift+Z');
  await shows(place, '| b');
  await press('Undo');
  await shows(place, '| a b');
});

test('a selection is dragged together', async () => {
  const { place } = await openTrainer({ test: [named('a', 'b', 'c', 'd')] });
  await click('Select step 1');
  await click('Select step 3');
  const held = await drag(rowOf(place, 'a'));
  await held.over(rowOf(place, 'd'));
  await held.drop();
  await shows(place, '| b d a c');
});

test('a drop is refused when the dragged step is no longer where it was taken', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b', 'c', 'd')] });
  await shows(place, '| a b c d');
  const held = await drag(rowOf(place, 'b'));
  main.dispatch(deleteStep([0]));
  await shows(place, '| b c d');
  await held.over(rowOf(place, 'd'));
  await held.drop();
  await shows(place, '| b c d');
});

test('in a long test, only the rows concerned change while recording and dragging', async () => {
  const names = Array.from({ length: 1000 }, (_, at) => `s${at}`);
  const { main, place } = await openTrainer({ test: [named(...names)] });
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [1000] });
  await vi.waitFor(() => expect(readList(place)).toMatch(/s999 \|$/));
  const known = new Set(place.querySelectorAll('li'));
  const changed = new Set<string | undefined>();
  const watch = new MutationObserver(records => {
    for (const { target } of records) {
      const row = (target instanceof Element ? target : target.parentElement!).closest('li');
      if (row?.isConnected && known.has(row)) changed.add(row.textContent!.match(/s\d+/)?.[0]);
    }
  });
  watch.observe(place.querySelector('ul')!, { subtree: true, childList: true, attributes: true });

  main.dispatch(placeFlowItem({ action: 'echo', listener: 'echo', message: 'new' } as never));
  await vi.waitFor(() => expect(readList(place)).toMatch(/s999 new \|$/));
  expect([...changed]).toEqual(['s999']);

  changed.clear();
  const held = await drag(rowOf(place, 's990'));
  await held.over(rowOf(place, 's992'));
  await held.over(rowOf(place, 's993'));
  await held.drop();
  await vi.waitFor(() => expect(readList(place)).toContain('s989 s991 s992 s993 s990 s994'));
  expect([...changed].sort()).toEqual(['s990', 's991', 's992', 's993']);
});

function isCursorInSight(place: HTMLElement): boolean {
  const list = place.querySelector('[data-virtuoso-scroller]')!.getBoundingClientRect();
  const cursor = place.querySelector('[data-testid=cursor]')?.getBoundingClientRect();
  return cursor !== undefined && cursor.top >= list.top && cursor.bottom <= list.bottom;
}

test('the cursor stays in sight, also beside the message of a run', async () => {
  const names = Array.from({ length: 60 }, (_, at) => `s${at}`);
  const runStep = async () => ({ level: 'success', status: 'Passed' }) as const;
  const { main, place } = await openTrainer({ test: [named(...names)], runStep });
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [30] });
  await expect.poll(() => isCursorInSight(place)).toBe(true);
  main.dispatch(setReplayResponse({ level: 'error', message: 'The page\nis\nnot\nthere' }));
  await expect.poll(() => place.querySelector('[role=alert]')).not.toBeNull();
  await expect.poll(() => isCursorInSight(place)).toBe(true);
  const list = place.querySelector('[data-virtuoso-scroller]')!;
  list.scrollTop = 0;
  await expect.poll(() => isCursorInSight(place)).toBe(false);
  main.dispatch(setReplayResponse({ level: 'error', message: 'Gone' }));
  await expect.poll(() => place.querySelector('[role=alert]')?.textContent).toContain('Gone');
  for (let frame = 0; frame < 8; frame++) await new Promise(requestAnimationFrame);
  expect(list.scrollTop).toBe(0);
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [9] });
  await expect.poll(() => isCursorInSight(place)).toBe(true);

  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [57] });
  await click('Play from the cursor');
  await vi.waitFor(() => expect(place.textContent).toContain('Passed'));
  await expect.poll(() => isCursorInSight(place)).toBe(true);
  for (const message of ['new', 'newer', 'newest']) {
    main.dispatch(trainerNavigation(getEchoCreationPath()));
    await vi.waitFor(() => expect(place.querySelector('[data-testid=cursor]')).toBeNull());
    main.dispatch(placeFlowItem({ action: 'echo', listener: 'echo', message } as never));
    main.dispatch(trainerNavigation(getRootPath()));
    await expect.poll(() => isCursorInSight(place)).toBe(true);
  }
});

test('the cursor is in sight behind a new condition at the end of a long test', async () => {
  const names = Array.from({ length: 60 }, (_, at) => `s${at}`);
  const runStep = async () => ({ level: 'success', status: 'Passed' }) as const;
  const { main, place } = await openTrainer({ test: [named(...names)], runStep });
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [60] });
  await expect.poll(() => isCursorInSight(place)).toBe(true);
  main.dispatch(trainerNavigation(getEchoCreationPath()));
  await vi.waitFor(() => expect(place.querySelector('[data-testid=cursor]')).toBeNull());
  const condition = {
    listener: 'evaluate-js-snippet',
    snippet: { body: 'MQ==' },
    wrapNextStepInConditional: true,
    wrapNextStepInConditionalType: 'IF',
  };
  main.dispatch(placeFlowItem(condition as never, undefined, false));
  await main.dispatch(tryNextStep(trainingContext));
  main.dispatch(trainerNavigation(getRootPath()));
  await vi.waitFor(() => expect(getNextStepIndex(main.getState())).toEqual([61]));
  for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
  expect(isCursorInSight(place)).toBe(true);
});

test('a long list is where it was when a form is left', async () => {
  const names = Array.from({ length: 300 }, (_, at) => `s${at}`);
  const runStep = vi.fn(async () => ({ level: 'error', status: 'failure', message: 'Not there' }) as const);
  const { main, mirror, place } = await openTrainer({ test: [named(...names)], runStep });
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [10] });
  void mirror.dispatch(playStep([10]));
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).not.toBeNull());
  const list = () => place.querySelector('[data-virtuoso-scroller]');
  const settle = async () => {
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
  };
  for (const scrollTop of [1000, 4000, 9000]) {
    await settle();
    list()!.scrollTop = scrollTop;
    await settle();
    main.dispatch(trainerNavigation(getEchoCreationPath()));
    await vi.waitFor(() => expect(list()).toBeNull());
    main.dispatch(trainerNavigation(getRootPath()));
    await expect.poll(() => Math.abs((list()?.scrollTop ?? 0) - scrollTop)).toBeLessThan(34);
  }
});

test('the running step says what is looked for, and no longer than it runs', async () => {
  const { main, place } = await openTrainer({ test: [named('a', 'b')] });
  main.dispatch(setTargetIndex(2));
  main.dispatch(setRunningStep([0]));
  main.dispatch(setFindAttempt(say`Looking for ${quoted('Buy')}`));
  await vi.waitFor(() => expect(rowOf(place, 'a').textContent).toContain('Looking for “Buy”'));
  expect(rowOf(place, 'b').textContent).not.toContain('Looking');
  main.dispatch(setRunningStep([1]));
  await vi.waitFor(() => expect(place.textContent).not.toContain('Looking'));
});

test('a step that waits for an element tells how long, also where no attribute is waited for', async () => {
  const wait =
    'find_one({selector_type: "element", tag_name: "button", text: "a", uuid: "a"}, {"waitUntil":{"timeoutSeconds":60}}).evaluate_presence("present").assert()';
  const { place } = await openTrainer({ test: [[wait]] });
  const row = await vi.waitUntil(() => place.querySelector('li:has([aria-expanded])'));
  row.querySelector<HTMLElement>('[aria-expanded]')!.click();
  await expect.poll(() => row.textContent).toContain('up to 60 seconds');
});
