import { afterEach, beforeEach, expect, test } from 'vitest';
import { LastingChange } from './lasting-change.ts';
import { pageRhythm } from './page-rhythm.ts';
import { find, show } from './testing/tested-page.ts';
import { WheelTurn } from './wheel-turn.ts';

beforeEach(() => pageRhythm.register());
afterEach(() => pageRhythm.unregister());

const list = '<ul><li>Tea</li><li>Milk</li></ul>';

test.each<[what: string, html: string, change: () => unknown, lasts: boolean]>([
  ['an entry that has gone', list, () => find('li').remove(), true],
  ['an entry elsewhere', list, () => find('ul').append(find('li')), true],
  ['a list that is drawn anew', list, () => show(list), false],
  [
    'a drawing that has moved',
    '<svg><path d="M0 0h50v50z"/></svg>',
    () => find('path').setAttribute('d', 'M9 9h50v50z'),
    true,
  ],
  [
    'a button that lit up',
    '<b>Save</b>',
    () => ['lit', ''].map(name => find('b').setAttribute('class', name)),
    false,
  ],
  ['a ring around the focus', '<b>Save</b>', () => find('b').setAttribute('class', 'has-focus'), false],
  ['what nobody sees', '<b hidden>0</b>', () => find('b').append('1'), false],
])('%s lasts: %s', (_what, html, change, lasts) => {
  show(html);
  const watched = new LastingChange();
  change();
  expect(watched.end()).toBe(lasts);
});

const tall = '<i style="display: block; height: 999px; width: 999px"></i>';
const canvas =
  '<canvas width="200" height="200" style="position: sticky; top: 0; left: 0; display: block"></canvas>';
const down = () => (find('div').scrollTop = 50);
const aside = () => (find('div').scrollLeft = 50);

test.each<[what: string, inside: string, scroll: () => unknown, isTaken: boolean, hasEffect: boolean]>([
  ['scrolls a list', tall, down, false, false],
  ['scrolls a wide table', tall, aside, false, false],
  ['scrolls a list that turns it itself', tall, down, true, false],
  ['shows other rows of a grid on a canvas', canvas + tall, down, false, true],
  ['goes on in a drawing', `<svg width="999" height="190"></svg>`, aside, false, true],
  ['goes on in a time line that turns it itself', tall, aside, true, true],
  [
    'draws a time line larger',
    tall,
    () => [aside(), find('i').setAttribute('style', 'display: block; width: 1999px; height: 999px')],
    true,
    true,
  ],
])('whether a wheel that %s does more than scroll', (_what, inside, scroll, isTaken, hasEffect) => {
  show(`<div style="overflow: auto; width: 200px; height: 200px">${inside}</div>`);
  const { left, top } = find('div').getBoundingClientRect();
  const event = new WheelEvent('wheel', { clientX: left + 20, clientY: top + 20, cancelable: true });
  const turn = new WheelTurn(event);
  if (isTaken) find('div').addEventListener('wheel', it => it.preventDefault());
  find('div').dispatchEvent(event);
  scroll();
  expect(turn.hasEffect(true, false)).toBe(hasEffect);
});
