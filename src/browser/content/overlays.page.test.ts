import { expect, test, vi } from 'vitest';
import { click, press } from '../../../test/page/person.ts';
import { elementPhrase } from '../../find/index.ts';
import { createXPathFromElement, VORN_HIGHLIGHT_ID, VORN_OVERLAY_ID } from '../../model/page/dom/index.ts';
import { inEnglish } from '../../model/page/index.ts';
import { ContentStore } from './content-store.ts';
import { handleFrameWindowMessage } from './frame-tracking.ts';
import { QueryOverlayHandler } from './handlers/query-overlay-handler.ts';
import { GROUP_ID } from './overlay/parts.ts';
import { selectOption } from './overlay/select-option.ts';
import { SelectionMode } from './selection-mode.ts';
import { find, sent, show } from './testing/tested-page.ts';
import { TRAINER_FRAME_ACTION, TrainerFrameAction } from './trainer-frames.ts';

test.each([
  ['exact', { value: '{{@user.size}}', text: 'Small' }, 'l', { success: true }],
  ['exact', { value: 'gone', text: 'Very  large' }, 'l', { success: true }],
  ['exact', { text: 'gone', position: '2' }, 'l', { success: true }],
  ['exact', { text: 'gone' }, 's', { success: false, message: 'Could not select "gone"' }],
  ['exact', { position: 'x' }, 's', { success: false, message: 'Could not parse "x" into int' }],
  ['any', {}, 'l', { success: true }],
] as const)('an option %s by %o', (type, selector, value, result) => {
  show('<select><option value="s">Small<option value="l"> Very large </select>');
  const select = find<HTMLSelectElement>('select');
  const felt: string[] = [];
  for (const each of ['input', 'change']) document.body.addEventListener(each, () => felt.push(each));
  expect(selectOption(select, type, selector, { 'user.size': { value: 'l' } })).toEqual(result);
  expect([select.value, felt.slice(0, 2)]).toEqual([value, result.success ? ['input', 'change'] : ['input']]);
});

test('a query shows what it finds, and tells the trainer of the element it means', () => {
  show('<ul><li>one</li><li hidden>two</li><li>three</li></ul>');
  const handler = new QueryOverlayHandler(new ContentStore());
  const ask = (css_query: string, type: string) => {
    const primarySelectors = { css_query, value: css_query };
    handler.update({ selectionType: 'element', findDescriptor: { type, primarySelectors } } as never);
    const shown = [...find(`#${GROUP_ID}`).children].map(part => part.textContent);
    return [sent.pop()?.dispatchAction.target, shown];
  };
  handler.register();
  expect(find(`#${VORN_HIGHLIGHT_ID}`).checkVisibility()).toBe(false);
  const last = { tagName: 'li', availableAttrProps: { innerText: 'three' } };
  expect(ask('li', 'find_last')).toMatchObject([last, ['0', '1', '2 elements found']]);
  expect(ask('ul', 'find_all')).toMatchObject([
    { elements: [expect.stringMatching(/ul\[1\]$/)] },
    expect.anything(),
  ]);
  expect(ask('h1', 'find_first')).toMatchObject([{ selectionType: 'element' }, ['0 element found']]);
  // Nobody can finish writing a query without it being wrong at times.
  expect(ask('li[', 'find_first')).toEqual([{}, ['0 element found']]);
  handler.unregister();
  expect(find(`#${VORN_OVERLAY_ID}`)).toBeNull();
});

test('the marks of like elements go with them while the page changes', async () => {
  const row = (name: string) => `<li>${name} <button>Edit</button>`;
  show(`<ul>${row('Ann')}${row('Bob')}</ul>`);
  const handler = new QueryOverlayHandler(new ContentStore());
  handler.register();
  const elementHighlights = [...document.querySelectorAll('button')].map((button, index) => ({
    index,
    role: 'other' as const,
    xpath: createXPathFromElement(button),
  }));
  handler.update({ selectionType: 'element_group', elementHighlights });
  const isOnBob = (bob: Element) => {
    const mark = find(`#${GROUP_ID}`).children[1]!.getBoundingClientRect();
    expect(mark.top).toBeCloseTo(bob.getBoundingClientRect().top, 0);
  };
  const bob = document.querySelectorAll('button')[1]!;
  find('ul').insertAdjacentHTML('afterbegin', row('Cid'));
  await vi.waitFor(() => isOnBob(bob));
  find('ul').innerHTML = ['Eve', 'Dan', 'Cid', 'Ann', 'Bob'].map(row).join('');
  await vi.waitFor(() => isOnBob(document.querySelectorAll('button')[4]!));
  handler.unregister();
});

test('the keyboard picks any element: Tab and the arrows lead to it', async () => {
  show('<header>Shop</header><p hidden>Old</p><ul><li>one <a href="#go">go</a><li id="it">two</ul>');
  const mode = new SelectionMode(new ContentStore());
  mode.pick({ mode: 'assert' });
  for (const key of ['Tab', 'ArrowUp', 'ArrowRight', 'Enter']) await press(key);
  await vi.waitFor(() => expect(sent).toMatchObject([{ availableAttrProps: { id: 'it' } }]));
  for (const key of ['ArrowUp', 'ArrowLeft', ' ']) await press(key);
  await vi.waitFor(() => expect(sent[1]).toMatchObject({ availableAttrProps: { localName: 'header' } }));
  expect(location.hash).toBe('');
  mode.refresh();
  mode.end();
  const heard = vi.fn();
  addEventListener('keydown', heard, { once: true });
  await press('ArrowUp');
  expect(heard).toHaveBeenCalled();
});

test('a picked element is called as a recorded one is, whatever its step will be made of', async () => {
  const row = (name: string) => `<tr><td>${name}</td><td><button>Set</button></td></tr>`;
  show(`<table>${['Oak stool', 'Tea pot', 'Desk lamp', 'Towel', 'Blanket'].map(row).join('')}</table>`);
  const mode = new SelectionMode(new ContentStore());
  mode.pick({ mode: 'assert' });
  find('tr:nth-child(2) button').focus();
  await press('Enter');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  const { chosenElementSelectorCandidate: own, chosenGroupSelectorCandidate: group } =
    sent[0].selectorSearchResult;
  const offered = [sent[0].elementSelectors, own.selector, group.selector].map(each => [each].flat()[0]);
  expect(offered.map(({ spoken_row }) => spoken_row)).toEqual(['Tea pot', 'Tea pot', 'Tea pot']);
  mode.end();
});

test('what lies in a layer above the page is marked, and stays open when it is picked', async () => {
  show('<p>Below</p><div id="menu" popover><button>Rename</button></div>');
  find('#menu').showPopover();
  const mode = new SelectionMode(new ContentStore());
  mode.pick({ mode: 'assert' });
  await click(find('button'));
  await vi.waitFor(() => expect(sent).toMatchObject([{ availableAttrProps: { localName: 'button' } }]));
  expect(find('#menu').matches(':popover-open')).toBe(true);
  const mark = find(`#${VORN_HIGHLIGHT_ID}`);
  mark.style.setProperty('pointer-events', 'auto');
  const { x, y } = find('button').getBoundingClientRect();
  expect(document.elementFromPoint(x + 1, y + 1)).toBe(mark);
  mode.end();
});

const shifts = ['Ann Bell', 'Bob Carter', 'Cora Dent']
  .map(name => `<tr><td>${name}</td><td>09:00</td><td>Ward 3</td></tr>`)
  .join('');
const orders = ['TXU-4411', 'RVK-2093', 'PLO-7719']
  .map(name => `<li><h3>${name}</h3><p>Status: <b>Paid</b></p></li>`)
  .join('');

test.each([
  [
    `<table><tr><th>Name<th>Time<th>Place</tr>${shifts}</table>`,
    'tr:nth-child(3) td:nth-child(2)',
    '"Time" in the row "Bob Carter"',
  ],
  [
    `<table><tr><th>Name<th>Time<th>Place</tr>${shifts}</table>`,
    'tr:nth-child(3) td',
    'the "Bob Carter" cell',
  ],
  [`<ul>${orders}</ul>`, 'li:nth-child(2) b', '"Status" in the row "RVK-2093"'],
  ['<dl><dt>Net total:<dd>40 €</dl>', 'dd', '"Net total"'],
  ['<p>Your order has been sent</p>', 'p', '"Your order has been sent"'],
  ['<button>Ship</button>', 'button', 'the "Ship" button'],
])('what a picked element says is called by what it is of: %#', async (html, query, expected) => {
  show(html);
  const mode = new SelectionMode(new ContentStore());
  mode.pick({ mode: 'assert' });
  await click(find(query));
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  const [selector] = [sent[0].elementSelectors].flat();
  expect(inEnglish(elementPhrase({ selector }, true))).toBe(expected);
  mode.end();
});

test('panels of the trainer move, and stay in their corner when the window changes', () => {
  vi.useFakeTimers();
  show(
    '<iframe id="panel" style="position: fixed; margin: 0; border: 0; left: 40px; top: 30px; width: 100px; height: 50px">',
  );
  const { style } = find('#panel');
  const ask = (frameAction: TrainerFrameAction, more: object) =>
    handleFrameWindowMessage(
      new MessageEvent('message', {
        data: { action: TRAINER_FRAME_ACTION, frameAction, frameName: 'panel', ...more },
        source: window,
      }),
    );
  ask(TrainerFrameAction.TRAINER_DRAG_MOVE, { offsetX: 5, offsetY: -3 });
  ask(TrainerFrameAction.TRAINER_DRAG_MOVE, { offsetX: 5, offsetY: -3 });
  expect([style.left, style.top]).toEqual(['50px', '24px']);

  ask(TrainerFrameAction.TRAINER_SET_SIZE, { width: 200, height: '50%' });
  vi.advanceTimersByTime(800);
  expect([style.width, style.height]).toEqual(['200px', '50%']);
  expect(style.left).toBe(`${innerWidth - 216}px`);

  ask(TrainerFrameAction.TRAINER_TRACK_DRAGGABLE_FRAME, { resizeHandlerOn: true });
  Object.assign(style, { transition: 'none', left: '0px' });
  for (let resize = 0; resize < 3; resize++) dispatchEvent(new Event('resize'));
  expect(style.left).toBe('0px');
  vi.advanceTimersByTime(100);
  expect(style.left).toBe(`${innerWidth - 216}px`);
});
