/*
 * Checks that a recorded element is not confused with its neighbours once the page has changed. A
 * test draws a page, records the marked element, then alters or replaces the page and replays the
 * descriptor. Where the element is hidden or dropped, nothing may be found, however alike the
 * others look; the last three tests make sure that such caution does not lose an element that is
 * still there. Recording has to come before the change, as the descriptor is all that is carried
 * over.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { record, replay } from './testing/record-and-replay.ts';

// The tests share one document, so what one leaves behind could be found by the next.
afterEach(() => document.body.replaceChildren());

function show(html: string): HTMLElement {
  document.body.innerHTML = html;
  const it = document.querySelector<HTMLElement>('[it]')!;
  // The mark goes before anything is recorded; otherwise it could become part of the descriptor
  // and give the element away.
  it.removeAttribute('it');
  return it;
}

const numbers = (count: number) => Array.from({ length: count }, (_, at) => at + 1);
/**
 * The first icon is the marked one. `title` is empty, so `data-tip` and the class of the span are
 * what tells the icons apart.
 */
const icons = (names: string[]) =>
  names
    .map(
      (name, at) =>
        `<a data-toggle="tooltip" title="" data-tip="${name}" ${at ? '' : 'it'}><span class="glyphicon glyphicon-${name}"></span></a>`,
    )
    .join('');

describe('Who stood beside an element is not taken for it when that alone is hidden or has gone:', () => {
  const pages: [taken: string, page: string][] = [
    [
      'the button below a film for the one on it',
      '<div><button class="over" title="Play" it></button></div><div><button title="Play"></button><button title="Mute"></button></div>',
    ],
    ['another icon', `<div><p>Ann</p><footer>${icons(['cog', 'fullscreen', 'lock'])}</footer></div>`],
    [
      'a smaller button of its name',
      '<button class="btn large" it>Button</button> <button class="btn">Button</button> <button class="btn small">Button</button>',
    ],
    [
      'the next star',
      `<p>Stars</p>${'<a href="#" it><i class="star"></i></a>'}${'<a href="#"><i class="star"></i></a>'.repeat(3)}`,
    ],
    [
      'a list with the same choices',
      '<select class="wide" it><option>Tent<option>Torch</select> <select class="wide"><option>Tent<option>Torch</select>',
    ],
  ];

  test.each(pages)('%s', async (_taken, page) => {
    const it = show(page);
    const descriptor = record(it);
    // The same descriptor is tried twice: first the element is still in the document but not
    // shown, then it is out of it, which also moves its neighbours up.
    it.style.display = 'none';
    expect((await replay(descriptor)).foundElement).toBeUndefined();
    it.remove();
    expect((await replay(descriptor)).foundElement).toBeUndefined();
  });
});

describe('What a new release has dropped is nobody else there:', () => {
  // The first row gets `first` besides the common class, so a row's class may change although its
  // place does not.
  const list = (look: string, rows: Record<string, string>) =>
    `<table>${Object.entries(rows)
      .map(([name, button], at) => `<tr class="${at ? look : `${look} first`}"><td>${name}<td>${button}</tr>`)
      .join('')}</table>`;
  // Without `settings`, the links to Data and Logs become direct neighbours.
  const menu = (settings = '') =>
    `<nav><a href="/data">Data</a>${settings}<a href="/logs">Logs</a></nav><p>See <a href="/help">help</a></p>`;
  const pages: [taken: string, before: string, now: string][] = [
    [
      'the button of the next row, of which the first is marked',
      list('', { Ann: '<button it>Edit</button>', Bob: '<button>Edit</button>' }),
      list('row', { Ann: '', Bob: '<button class="small">Edit</button>' }),
    ],
    [
      'another link to the same page, where its neighbours stand together now',
      menu('<a href="/settings" it>Settings</a>'),
      `${menu()}<a href="/settings">defaults</a>`,
    ],
  ];

  test.each(pages)('%s', async (_taken, before, now) => {
    const descriptor = record(show(before));
    document.body.innerHTML = now;
    expect((await replay(descriptor)).foundElement).toBeUndefined();
  });
});

test('The title of a column is not the box that holds its filter, too, by now', async () => {
  const title = (it = '') => `<div class="title" ${it}>Name</div>`;
  const descriptor = record(show(`<div>${title('it')}</div><a>More</a>`));
  // The new box around title and input has the same text, `Name`, as the title itself, and stands
  // where the title was.
  document.body.innerHTML = `<div><div class="head">${title()}<input></div></div><a>More</a>`;
  expect((await replay(descriptor)).foundElement).toBe(document.querySelector('.title'));
});

test('One of several of its name is found where another one only looks different now', async () => {
  const field = (it = '') => `<p>Text</p><input class="plain" placeholder="Text" ${it}>`;
  const it = show(`<div>${field('it')}${field()}${field()}</div><button>Send</button>`);
  const descriptor = record(it);
  document.querySelectorAll('input')[1]!.className = 'wrong';
  // The new checkbox comes before the wanted field, so that one is no longer the first input. The
  // field next to it, now `wrong`, is still not the wanted one.
  it.before(document.createElement('hr'), document.createElement('input'));
  it.previousElementSibling!.setAttribute('type', 'checkbox');
  expect((await replay(descriptor)).foundElement).toBe(it);
});

test('One of several that look the same is found where another one has gone, far from it', async () => {
  // Thirty buttons between the two links keep the second one out of the first one's surroundings.
  const seats = numbers(30).map(seat => `<button>Seat ${seat}</button>`);
  const it = show(`<a href="#" it>More</a> ${seats.join(' ')} <a href="#">More</a>`);
  const descriptor = record(it);
  // Removes the second link, so `More` is unique now although it was not when recorded.
  document.body.lastElementChild!.remove();
  expect((await replay(descriptor)).foundElement).toBe(it);
});
