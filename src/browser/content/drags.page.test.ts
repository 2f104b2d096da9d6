import { expect, test, vi } from 'vitest';
import { DraggedThing, getTextAround, getTextFromElement, membersOf } from '../../model/page/dom/index.ts';
import { DraggedEntry } from './dragged-entry.ts';
import { PageChange } from './page-change.ts';
import { sendOnceAnswered } from './records/send-once-answered.ts';
import { find, sent, show } from './testing/tested-page.ts';

test('an entry that is dragged by its handle lands on another one, whatever room the list makes for it', () => {
  show('<ul style="margin: 0"><li><i>=</i> One<li><i>=</i> Two<li id="it"><i>=</i> Three</ul>');
  const [list, one, two, three] = ['ul', 'li', 'li + li', '#it'].map(query => find(query));
  const entry = new DraggedEntry(find('i'));
  const { x, y, height } = three!.getBoundingClientRect();
  list!.append(one!);
  expect(entry.targetAt(x + 50, y + height / 2)).toMatchObject({ element: list, isOther: false });
  expect(entry.targetAt(x + 50, y - height / 2)).toEqual({ element: three, isOther: true });
  expect(entry.pathBefore(three!, '//body[1]/ul[1]/li[2]')).toBe('//body[1]/ul[1]/li[3]');
  expect(entry.pathBefore(two!.firstElementChild!, '//ul[1]/li[1]/i[1]')).toBe('//ul[1]/li[2]/i[1]');
});

test('a bar that is drawn anew at the pointer lies on its line', () => {
  const bar = (left: number) =>
    `<b style="position: absolute; left: ${left}px; width: 90px; height: 20px"><u></u><i>Plates</i></b>`;
  show(`<section style="position: relative"><p style="height: 20px"></p><div>${bar(0)}</div></section>`);
  const entry = new DraggedEntry(find('i'));
  find('section div').innerHTML = bar(40);
  const { left, top } = find('p').getBoundingClientRect();
  find('b').style.top = `${top - find('section').getBoundingClientRect().top}px`;
  expect(entry.targetAt(left + 50, top + 9)).toEqual({ element: find('p'), isOther: true });
});

test('a row that has taken an entry in hides what all rows lie on, though these have made room, too', () => {
  const row = 'style="position: relative; margin: 0; height: 30px"';
  show(`<section style="position: absolute; inset: 0"></section>
    <main style="position: relative"><p ${row}><i>One</i></p><p ${row}></p></main>`);
  const entry = new DraggedEntry(find('i'));
  find('p + p').append(find('i'));
  find('main').style.top = '9px';
  const { left, top } = find('p + p').getBoundingClientRect();
  expect(entry.targetAt(left + 80, top + 20)).toEqual({ element: find('p + p'), isOther: false });
});

test('an entry that is dragged by a handle in a component lands on another one, not on its own handle', () => {
  show('<p>Ann <span></span></p><p id="it">Ben <span></span></p>');
  for (const handle of document.querySelectorAll('span'))
    handle.attachShadow({ mode: 'open' }).innerHTML = '<b>=</b>';
  const [ann, ben] = [find('p'), find('#it')];
  const entry = new DraggedEntry(find('span').shadowRoot!.querySelector('b')!);
  const { left, top } = find('#it span').getBoundingClientRect();
  ann.style.transform = `translateY(${ben.getBoundingClientRect().top - ann.getBoundingClientRect().top}px)`;
  expect(entry.targetAt(left + 3, top + 9)).toEqual({ element: ben, isOther: true });
});

test('a photo that the page moves below the pressed layer is no place to let go on', () => {
  const layer = 'style="position: absolute; inset: 0"';
  show(
    `<section style="position: relative; width: 200px; height: 200px"><div><img ${layer} width="200" height="200"></div><p ${layer}></p></section>`,
  );
  const { x, y } = find('p').getBoundingClientRect();
  const entry = new DraggedEntry(find('p'));
  entry.begin(new PointerEvent('pointerdown', { clientX: x + 90, clientY: y + 90 }));
  expect(entry.targetAt(x + 130, y + 120).element).toBe(find('img'));
  find('img').style.transform = 'translate(40px, 30px)';
  expect(entry.targetAt(x + 130, y + 120)).toEqual({ element: find('p'), isOther: false });
});

test('an entry lands in the same place of another one, however far their list has scrolled in its component', () => {
  show(`<section>${'<p style="height: 40px; margin: 0">Entry</p>'.repeat(9)}</section>`);
  const root = find('section').attachShadow({ mode: 'open' });
  root.innerHTML = '<div style="height: 120px; overflow: auto"><slot></slot></div>';
  const entry = new DraggedEntry(find('p'));
  entry.begin(new PointerEvent('pointerdown'));
  root.querySelector('div')!.scrollTop = 80;
  const fourth = find('p:nth-child(4)');
  const { left, top } = fourth.getBoundingClientRect();
  const place = entry.placeIn(fourth, new PointerEvent('pointerup', { clientX: left, clientY: top + 10 }));
  expect(place).toEqual({ x: 0, y: 25 });
});

test('text that an editor marks itself is marked up to a word, and not up to the mark that it draws', () => {
  const mark = '<u style="position: absolute; inset: 0"></u>';
  show(
    `<section style="position: relative; cursor: text"><div>${mark}</div><p style="position: relative"><b>total</b> <i>price</i></p></section>`,
  );
  const entry = new DraggedEntry(find('i'));
  find('div').innerHTML = mark;
  const { right, left, top } = find('i').getBoundingClientRect();
  expect(entry.targetAt(right - 3, top + 5)).toEqual({ element: find('i'), isOther: true });
  expect(entry.targetAt(left - 9, top + 5)).toEqual({ element: find('b'), isOther: true });
  expect(entry.targetAt(right + 20, top - 12).element).toBe(find('i'));
});

test('what is dropped on a line of a grid lies on what is below', () => {
  show(
    '<svg width="90" height="90"><rect width="90" height="90"/><path d="M50 0v90" stroke="red"/></svg><i>Card</i>',
  );
  const { x, y } = find('svg').getBoundingClientRect();
  expect(new DraggedEntry(find('i')).targetAt(x + 50, y + 9).element).toBe(find('rect'));
});

test.each([
  ['the frame of a selection is drawn around cells', 'left: 0; width: 80px', '', 'section'],
  ['a place is marked where it is', 'left: 0; width: 80px; color: red', 'left: 0; width: 80px', 'u'],
  ['a picture makes room', 'left: 0; width: 80px', '<img>', 'u'],
])('a drag that ends where %s', (_, style, before, target) => {
  const [picture, styleBefore] = before.startsWith('<') ? [before, ''] : ['', before];
  show(`<section style="position: relative; width: 90px; height: 90px">
    <div style="position: absolute; height: 80px; ${styleBefore}"><u style="position: absolute; inset: 0">${picture}</u></div>
    </section><i>Cells</i>`);
  const { x, y } = find('section').getBoundingClientRect();
  const entry = new DraggedEntry(find('i'));
  find('div').style.cssText += style;
  expect(entry.targetAt(x + 50, y + 50).element).toBe(find(target));
});

test('what a drag has marked as its place is known by how it looked before', () => {
  show('<i>Card</i><p class="column"></p>');
  const entry = new DraggedEntry(find('i'));
  find('p').className = 'column may-drop';
  expect(entry.classBefore(find('p'))).toBe('column');
  expect(entry.readAsBefore(find('p'), () => [...membersOf(find('p')).classList])).toEqual(['column']);
});

test('a place to drop on is read as if the drag had drawn nothing, and the page hears nothing of that', async () => {
  show('<section><div>Monday</div><div id="it"></div></section><i>Card</i>');
  const [week, day] = [find('section'), find('#it')];
  const entry = new DraggedEntry(find('i'));
  week.insertAdjacentHTML('afterbegin', '<div>Card at ten</div>');
  const changed = vi.fn();
  const observer = new MutationObserver(changed);
  observer.observe(document, { subtree: true, childList: true, attributes: true });
  const read = () => [getTextFromElement(week), getTextAround(day, week).before];
  expect(entry.readAsBefore(day, read)).toEqual(['Monday', 'Monday']);
  expect(read()).toEqual(['Card at ten Monday', 'Card at ten Monday']);
  expect(entry.pathBefore(day, '//section[1]/div[3]')).toBe('//section[1]/div[2]');
  await Promise.resolve();
  expect(changed).not.toHaveBeenCalled();
  observer.disconnect();
  entry.forget();
});

test('what a page draws anew in a drag stands there as before', () => {
  show('<section><b>Payroll</b></section><i>Card</i>');
  const [day, entry] = [find('section'), new DraggedEntry(find('i'))];
  for (const time of [9, 10]) day.innerHTML = `<b>Payroll</b><b>Card at ${time}</b>`;
  expect(entry.readAsBefore(day, () => getTextFromElement(day))).toBe('Payroll');
  entry.forget();
});

test.each([
  ['writes into', (cell: Element, text: string) => Object.assign(cell.firstChild!, { data: text })],
  ['fills anew', (cell: Element, text: string) => Object.assign(cell, { innerHTML: text })],
])('an entry says what it did before, though its list %s the numbers in a drag', async (_, write) => {
  show('<table><tr><td>1<td><b>Ann</b> Lee<tr><td>2<td>Ben<tr><td>3<td>Cy</table>');
  const [ann, ben, cy] = [1, 2, 3].map(at => find(`tr:nth-child(${at})`)) as [Element, Element, Element];
  const entry = new DraggedEntry(cy);
  for (const [order, count] of [[[ann, cy, ben], 3] as const, [[cy, ann, ben], 3] as const]) {
    ann.parentElement!.append(...order);
    for (const [at, row] of order.slice(0, count).entries()) write(row.querySelector('td')!, `${at + 1}`);
    for (const row of order) row.className = 'moves';
    await Promise.resolve();
  }
  const read = (row: Element) =>
    entry.readAsBefore(row, () => [getTextFromElement(row), getTextAround(row).after]);
  expect(read(ann)).toEqual(['1 Ann Lee', '2 Ben']);
  expect(getTextFromElement(ann)).toBe('2 Ann Lee');
  entry.forget();
});

test('the place that a page keeps free for a card says nothing of another list that it has come to', () => {
  show('<section><b>Card</b></section><ul><li>One</li></ul>');
  const [card, list] = [find('b'), find('ul')];
  const entry = new DraggedEntry(card);
  const room = card.cloneNode(true) as Element;
  const read = (element: Element) => entry.readAsBefore(element, () => getTextFromElement(element));
  card.replaceWith(room);
  document.body.append(card);
  list.prepend(room);
  expect(read(list)).toBe('One');
  find('section').append(room);
  expect(read(find('section'))).toBe('Card');
  entry.forget();
});

test.each([
  ['does nothing', () => {}, { hasMoved: false }],
  ['answers it', () => find('p').append('dropped'), { outcome: { changed: 'target', way: 1 } }],
  ['shows it at the pointer alone', () => document.body.append('Card'), {}],
])('a drag tells whether the page %s', async (_, answer, told) => {
  show('<i>Card</i><p></p>');
  const thing = new DraggedThing(find('i'));
  thing.aimAt(find('p'));
  sendOnceAnswered({ listener: 'release' } as never, thing, new PageChange());
  answer();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toEqual({ listener: 'release', ...told });
});

test('what a drag has changed does not count as the work of a clock because it is looked at for longer', async () => {
  show('<i>Card</i><p></p>');
  const thing = new DraggedThing(find('i'));
  thing.aimAt(find('p'));
  const change = { end: vi.fn().mockReturnValueOnce(true).mockReturnValue(false) };
  sendOnceAnswered({ listener: 'release' } as never, thing, change as never);
  find('p').append('dropped');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toMatchObject({ outcome: { changed: 'target' } });
});
