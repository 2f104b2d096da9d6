import { afterEach, expect, test } from 'vitest';
import { DraggedThing } from './index.ts';

afterEach(() => document.body.replaceChildren());

const find = (query: string) => document.querySelector<HTMLElement>(query)!;
const style = (text: string) => () => find('#it').setAttribute('style', text);
const say = (query: string, textContent: string) => Object.assign(find(query), { textContent });
const columnOf = (cards: string, at: number) =>
  `<ul${at ? ' id="to"' : ''}>${cards.replace(/\w+/g, '<li>$&</li>')}</ul>`;
const board =
  (...columns: string[]) =>
  () =>
    Object.assign(find('#board'), { innerHTML: columns.map(columnOf).join('') });

const list = '<ul><li id="it">One</li><li id="to">Two</li><li>Three</li></ul>';
const track =
  '<p id="to" style="position: relative; height: 9px"><b id="it" style="position: absolute">o</b></p>';
const atPointer = style('position: relative; top: 50px');

/** What the page does while the button is down, when it takes the drop, and when it does not. */
test.each([
  [
    'the knob of a slider',
    track,
    style('position: absolute; left: 80px'),
    () => {},
    style('position: absolute'),
  ],
  ['an entry of a list', list, atPointer, () => [style('')(), find('#to').after(find('#it'))], style('')],
  [
    'one that goes back slowly',
    list,
    atPointer,
    () => find('#to').after(find('#it')),
    style('position: relative; top: 0; transition: top 150ms'),
  ],
  [
    'one whose places stay',
    list,
    atPointer,
    () => [style('')(), say('#it', 'Two'), say('#to', 'One')],
    style(''),
  ],
  [
    'a card of a board that is drawn anew',
    '<div id="board"></div>',
    () => document.body.append('Ann'),
    board('Ben', 'Cy Ann'),
    board('Ann Ben', 'Cy'),
  ],
  [
    'something that is bought',
    '<i id="it">Lamp</i> <i id="to">Cart: 0</i>',
    () => document.body.append('Lamp'),
    () => say('#to', 'Cart: 1'),
    () => {},
  ],
])('a page takes %s, or puts it back', async (what, html, hold, take, refuse) => {
  const drag = async (end: () => unknown) => {
    document.body.innerHTML = html;
    if (find('#board')) board('Ann Ben', 'Cy')();
    const thing = new DraggedThing(find('#it') ?? find('li'));
    hold();
    thing.aimAt(find('#to'));
    end();
    return { thing, outcome: await thing.outcome(1_000) };
  };
  const { thing, outcome } = await drag(take);
  expect(outcome?.changed).toBe(what.includes('bought') ? 'target' : 'dragged');
  expect(await thing.compare(outcome!, 5_000)).toBe('same');
  const again = await drag(refuse);
  expect(again.outcome).toBeUndefined();
  expect(await again.thing.compare(outcome!, 100)).toBe('back');
  // The last run may have left it so.
  expect(await again.thing.compare({ ...outcome!, way: 9 }, 100)).toBe('done');
  const { x, y } = (find('#it') ?? find('li')).getBoundingClientRect();
  again.thing.aimAt(find('#to'), { x: x + 1, y: y + 1 });
  expect(await again.thing.compare(outcome!, 100)).toBe('done');
});

const entries = (names: string) => names.replace(/\w+/g, '<li>$&</li>');

/** The list before, after, and what is said of it where the fourth one has been recorded between the first two. */
test.each([
  ['between the same ones', 'One Two Three Four', 'One Four Two Three', 'same'],
  ['one place too far down', 'One Two Three Four', 'One Two Four Three', 'misplaced'],
  ['beside one of them, where the other has gone', 'One Five Six Four', 'One Five Four Six', 'elsewhere'],
  ['between two that have changed places', 'Two One Three Four', 'Two Four One Three', 'elsewhere'],
  ['beside one that is new', 'One New Two Three Four', 'One New Four Two Three', 'same'],
  ['in another list', 'Six Seven Eight Four', 'Six Four Seven Eight', 'same'],
])('an entry that now comes to lie %s', async (_, before, after, told) => {
  const drag = (from: string, to: string, isDrawnAnew: boolean) => {
    document.body.innerHTML = `<ol>${entries(from)}</ol>`;
    const [list, rows] = [find('ol'), [...document.querySelectorAll('li')]];
    const thing = new DraggedThing(rows.at(-1)!);
    thing.aimAt(rows[1]!);
    if (isDrawnAnew) list.innerHTML = entries(to);
    else list.append(...to.split(' ').map(name => rows.find(row => row.textContent === name)!));
    return thing;
  };
  for (const isDrawnAnew of [false, true]) {
    const recorded = await drag('One Two Three Four', 'One Four Two Three', isDrawnAnew).outcome(500);
    expect(recorded).toMatchObject({ changed: 'dragged', between: ['One', 'Two'] });
    expect(await drag(before, after, isDrawnAnew).compare(recorded!, told === 'same' ? 5_000 : 500)).toBe(
      told,
    );
  }
});

/** The card is recorded on its way to the list that is called like that, where nobody else is. */
test.each([
  ['the same list', 'Done 2', 'same'],
  ['another one', 'Doing 2', 'misplaced'],
  ['one with a new name', 'Closed', 'same'],
])('a card that comes into %s', async (_, name, told) => {
  const drag = (first: string, second: string, to: string, cards = '') => {
    const column = (title: string, inside: string) =>
      `<section><h2>${title}</h2><ul>${inside}</ul></section>`;
    document.body.innerHTML = column('To do 1', '<li>Ann') + column(first, '') + column(second, cards);
    const thing = new DraggedThing(find('li'));
    const list = [...document.querySelectorAll('h2')].find(({ textContent }) => textContent === to)!
      .nextElementSibling!;
    thing.aimAt(list);
    list.append(find('li'));
    return thing;
  };
  const recorded = await drag('Doing 0', 'Done 0', 'Done 0').outcome(500);
  const [first, second] = name === 'Closed' ? ['Doing 2', 'Closed'] : ['Doing 2', 'Done 2'];
  expect(await drag(first, second, name, '<li>Ben').compare(recorded!, 100)).toBe(told);
});

test('what a palette has put between two blocks comes to lie there again', async () => {
  const drop = (before: string, blocks = 'Picture Text Link') => {
    document.body.innerHTML = `<b>Title</b><ol>${entries(blocks)}</ol>`;
    const target = [...document.querySelectorAll('li')].find(({ textContent }) => textContent === before)!;
    const thing = new DraggedThing(find('b'));
    thing.aimAt(target);
    target.insertAdjacentHTML('beforebegin', '<li>New');
    return thing;
  };
  const recorded = await drop('Text').outcome(500);
  expect(recorded).toMatchObject({ changed: 'target', between: ['Picture', 'Text'] });
  expect(await drop('Text', 'Film Picture Text').compare(recorded!, 500)).toBe('same');
  expect(await drop('Link').compare(recorded!, 500)).toBe('misplaced');
});
