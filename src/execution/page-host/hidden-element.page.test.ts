import { afterEach, expect, test } from 'vitest';
import { record } from '../../find/testing/record-and-replay.ts';
import { placeToShow } from './hidden-element.ts';

afterEach(() => document.body.replaceChildren());

const arrow = '<svg width="14" height="14" viewBox="0 0 20 20"><path d="m9 13 7-5-6 3z"/></svg>';
/** A menu for the name that shows under the pointer, and one that looks the same for the sum. */
const row = (name: string) => `
  <div class="row" style="display: flex">
    <div class="title" style="display: flex; width: 200px; height: 30px">
      <span>${name}</span><div class="more"><button>${arrow}</button></div><div></div><button title="Notes"></button>
    </div>
    <div style="display: flex">
      <div class="sum"><div><button>${arrow}</button></div><div>0.00</div></div><div class="spent">0.00</div>
    </div>
  </div>`;
const show = (names: string[]) => {
  document.body.innerHTML = `<style>.title:not(.pointed) button { display: none }</style>
    <main>${names.map(row).join('')}</main>`;
  return [...document.querySelectorAll('.title')];
};

test('a button that is shrunk until the pointer comes to its head shows only there', () => {
  document.body.innerHTML = '<p>Level <i><button id="it" title="Sort">v</button></i></p>';
  const { selector } = record(document.querySelector('button')!);
  expect(placeToShow(selector)).toBeUndefined();
  document.querySelector('i')!.style.cssText =
    'display: inline-block; overflow: hidden; transform: scale(0.01)';
  const { x, y } = placeToShow(selector)!;
  expect(document.elementFromPoint(x, y)).toBe(document.querySelector('p'));
});

test.each([[['Food', 'General', 'Bills']], [['Food', 'Petrol', 'General', 'Bills']]])(
  'an arrow that waits for the pointer is not taken for the one that shows in its row: %s',
  names => {
    const [, title] = show(['Food', 'General', 'Bills']);
    title!.classList.add('pointed');
    const { selector } = record(title!.querySelector('.more button')!);
    const titles = show(names);
    const { x, y } = placeToShow(selector)!;
    expect(document.elementFromPoint(x, y)?.closest('.title')).toBe(titles[names.indexOf('General')]);
  },
);
