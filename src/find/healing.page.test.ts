/*
 * Records an element of a small page, changes the page and checks both which element is found and
 * how the find judges it. All tests but the last record with `elementToSelector` on the live
 * element, which has to happen before the change, and then search through `findAgain`. There the
 * node itself outlives the change, so results can be compared with it by identity. A result tells
 * by `isUpdate` that the element no longer fits its record, and by `isHeal` that the difference
 * was a matter for healing.
 */
import { afterEach, describe, expect, test } from 'vitest';
import type { FindDescriptor } from '../model/page/index.ts';
import {
  createLocalExecutionStrategy,
  createUnifiedExecutionStrategy,
  elementToSelector,
  FindAction,
  FindExecutionConfiguration,
  type FindResult,
  type FindStrategy,
  getNowInMillis,
} from './index.ts';
import { record, replay } from './testing/record-and-replay.ts';

const row = (fruit: string) => `
  <li><span>${fruit}</span> <button id="buy-${fruit}" class="buy" data-testid="${fruit}">Buy ${fruit}</button></li>`;
/**
 * The button for pears is the one looked for: it has a neighbour of the same build on either side.
 */
const shop = `
  <h1>Fruit</h1>
  <ul>${['apples', 'pears', 'plums'].map(row).join('')}</ul>
  <form><label for="mail">E-mail</label> <input id="mail" name="mail" placeholder="you@example.com"></form>`;

const element = (query: string) => document.querySelector<HTMLElement>(query)!;
/**
 * Looks the button up by its id on each call, so it gives null once a change has altered that id.
 */
const button = () => element('#buy-pears');

/**
 * Keeps the node itself and only moves it. The wrapper has to take its place first: with the two
 * steps swapped, the wrapper would be put inside itself, which throws.
 */
function wrap(inner: Element): HTMLElement {
  const wrapper = document.createElement('div');
  inner.replaceWith(wrapper);
  wrapper.append(inner);
  return wrapper;
}

/** Late in the find, when nothing waits any more for the page to become what it was: these have changed for good. */
function findAgain(
  descriptor: FindDescriptor,
  strategy: FindStrategy = createUnifiedExecutionStrategy(undefined, descriptor),
): Promise<FindResult> {
  // The start lies 5000 ms back, which makes the find a late one without any waiting: 200 of the
  // 5200 are left.
  const configuration = new FindExecutionConfiguration(5200, getNowInMillis() - 5000);
  const action = new FindAction(strategy, 30_000);
  return action.execute(descriptor, configuration, true);
}

afterEach(() => document.body.replaceChildren());

describe('A recorded button is found again after the page has changed:', () => {
  // A healed element counts as updated too, so `healed` expects both flags and `updated` only
  // `isUpdate`. Of these changes, just those that touch the text are healed.
  const changes: [change: string, apply: () => void, verdict: 'unchanged' | 'updated' | 'healed'][] = [
    ['nothing', () => {}, 'unchanged'],
    ['id', () => button().setAttribute('id', 'x17'), 'updated'],
    ['class', () => button().setAttribute('class', 'css-1qf'), 'updated'],
    ['text', () => button().replaceChildren('Order pears'), 'healed'],
    ['position', () => element('h1').style.setProperty('padding', '90px'), 'updated'],
    ['wrapper added', () => wrap(button()), 'updated'],
    ['sibling inserted', () => element('ul').insertAdjacentHTML('afterbegin', row('figs')), 'updated'],
    ['list reordered', () => element('ul').append(element('li')), 'updated'],
    [
      'id, class and text at once',
      () => {
        button().replaceChildren('Order pears');
        button().setAttribute('class', 'css-1qf');
        // Comes last, as `button()` finds nothing once the id is another.
        button().setAttribute('id', 'x17');
      },
      'healed',
    ],
  ];

  test.each(changes)('%s', async (_change, apply, verdict) => {
    document.body.innerHTML = shop;
    const recorded = button();
    const selector = { ...elementToSelector(recorded), uuid: 'recorded' };
    apply();
    const result = await findAgain({ selector });
    expect(result.foundElement).toBe(recorded);
    // Read from the element after the change: the result must describe it as it is now, yet keep
    // the `uuid` of the record.
    expect(result.foundSelector).toEqual({ ...elementToSelector(recorded, undefined, 'recorded', false) });
    expect({ isHeal: result.isHeal, isUpdate: result.isUpdate }).toEqual({
      isHeal: verdict === 'healed',
      isUpdate: verdict !== 'unchanged',
    });
  });
});

test('An element that has moved is told by its own id, not by who stands in its place now', async () => {
  const files = ['a', 'b', 'c', 'd'].map(name => `<li><button data-testid="delete-${name}">×</button></li>`);
  document.body.innerHTML = `<ul>${files.join('')}</ul>`;
  const recorded = element('[data-testid=delete-c]');
  const selector = { ...elementToSelector(recorded), uuid: 'recorded' };
  // The order becomes b, c, d, a. The recorded button is now second, and `delete-d` stands in the
  // third place with the same text.
  element('ul').append(element('li'));
  expect(await findAgain({ selector })).toMatchObject({ foundElement: recorded, isHeal: false });
});

describe('A button that is gone', () => {
  // In the second loss the button is looked up again while it is still in the wrapper, and then
  // goes into the shadow root, where queries on the document no longer reach it. Two other buy
  // buttons remain in both cases, and neither may be taken.
  const losses: [loss: string, apply: () => void][] = [
    ['removed', () => button().remove()],
    ['moved into a shadow root', () => wrap(button()).attachShadow({ mode: 'open' }).append(button())],
  ];

  test.each(losses)('(%s) is not replaced by one that resembles it', async (_loss, apply) => {
    document.body.innerHTML = shop;
    const selector = { ...elementToSelector(button()), uuid: 'recorded' };
    apply();
    expect(await findAgain({ selector })).toMatchObject({ success: false, isHeal: false });
  });
});

test('A changed element is refused where healing is not allowed', async () => {
  document.body.innerHTML = shop;
  const selector = { ...elementToSelector(button()), uuid: 'recorded' };
  // The same change is healed when nothing forbids it.
  button().replaceChildren('Order pears');
  const autoHealOptions = { isAutoHealAuthorized: false };
  const refused = await findAgain({ selector, findOptions: { autoHealOptions } });
  // `isHeal` stays true on a refusal, which sets it apart from an element that is gone.
  expect(refused).toMatchObject({ success: false, isHeal: true });
  expect(refused.foundElement).toBeUndefined();
  expect(refused.logs?.some(({ type }) => type === 'auto_heal_rejected')).toBe(true);
});

test.each([
  ['unified', createUnifiedExecutionStrategy],
  ['local', createLocalExecutionStrategy],
])('A button inside a shadow root is found again through its host (%s)', async (_name, createTree) => {
  document.body.innerHTML = `<fruit-row></fruit-row><fruit-row title="Pears"></fruit-row>`;
  for (const host of document.querySelectorAll('fruit-row')) {
    // Both buttons are alike, so only the host can tell them apart, by its title.
    host.attachShadow({ mode: 'open' }).innerHTML = '<div><button>Buy</button></div>';
  }
  const host = element('[title]');
  const recorded = host.shadowRoot!.querySelector('button')!;
  const descriptor = {
    selector: { ...elementToSelector(recorded), uuid: 'recorded' },
    shadowParents: [{ ...elementToSelector(host), uuid: 'host' }],
  };
  // Done after recording, so the host has a parent it didn't have before, while its title is as it
  // was.
  wrap(host).className = 'row';
  const result = await findAgain(descriptor, createTree(undefined, descriptor));
  expect(result.foundElement).toBe(recorded);
  expect(result.isHeal).toBe(false);
});

test('A part that each of two calendars has is looked for in its own one', async () => {
  document.body.innerHTML =
    '<main><trip-from><day-list></day-list></trip-from><trip-to><day-list></day-list></trip-to></main>';
  for (const host of document.querySelectorAll('day-list')) {
    host.attachShadow({ mode: 'open' }).innerHTML = '<button>18</button>';
  }
  // The two hosts have no attributes and the same content; what differs is the element around
  // each.
  const host = element('trip-to day-list');
  const recorded = host.shadowRoot!.querySelector('button')!;
  const descriptor = {
    selector: { ...elementToSelector(recorded), uuid: 'recorded' },
    shadowParents: [{ ...elementToSelector(host), uuid: 'host' }],
  };
  // Moves the first trip behind the second, so the recorded host goes from second to first.
  // Counting hosts would lead to the other calendar.
  element('main').append(element('trip-from'));
  const result = await findAgain(descriptor, createUnifiedExecutionStrategy(undefined, descriptor));
  expect(result.foundElement).toBe(recorded);
});

test('What sends the only form is known by that, whatever it is called in the next release', async () => {
  const form = (field: string, button: string) => `<form><label>${field} <input></label>${button}</form>`;
  document.body.innerHTML = form('Email', '<button id="submit">Log in</button>');
  const descriptor = record(document.querySelector('button')!);
  // The id, text and parent of the button are all different now, and it has gained a class. The
  // form with its one field is what remains.
  document.body.innerHTML = form('Email', '<div><button id="b-1" class="go">Sign in</button></div>');
  const { foundElement, isHeal } = await replay(descriptor);
  expect([foundElement?.textContent, isHeal]).toEqual(['Sign in', true]);
});
