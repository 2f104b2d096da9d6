/*
 * Changes a small page between the steps of a simulated pointer and checks what is then said of
 * its elements. One group puts a change between seeArrival and endArrival, or under a real hover,
 * and expects describeElement to keep passing looks and tips out of a description. The other
 * passes elements to a HoverOpeners in the order in which the pointer meets them and asks
 * openersOf what brought something up. Whether a change stands before or after a pass decides
 * which element it is put down to, so the order of these lines is the test itself.
 */
import { expect, test, vi } from 'vitest';
import { hover } from '../../../test/page/person.ts';
import { ElementFullSelectorCache } from '../../find/index.ts';
import { ContentStore } from './content-store.ts';
import { HoverOpeners } from './hover-openers.ts';
import { endArrival, seeArrival } from './pointer-classes.ts';
import { RecordingHandlers } from './recording-handlers.ts';
import { describeAtRest, describeElement } from './records/element-description.ts';
import { find, show } from './testing/tested-page.ts';

// A text that arrives with the pointer counts only where the element had none: "Sales" stays
// "Sales" without the "it", an empty link becomes "it", and the absolutely positioned "60" leaves
// the text undefined.
test.each([
  ['a sign', 'Sales', '<i>it</i>', 'Sales'],
  ['all that it says', '', '<i>it</i>', 'it'],
  ['a tip above it', '', '<i style="position: absolute">60</i>', undefined],
])('an element that has got %s as the pointer came to it', (_, before, brought, known) => {
  show('<p></p>');
  const root = find('p').attachShadow({ mode: 'open' });
  root.innerHTML = `<a id="it">${before}</a>`;
  const link = root.querySelector('a')!;
  seeArrival(link, null);
  link.insertAdjacentHTML('beforeend', brought);
  endArrival();
  const { elementSelectors } = describeElement(link, new ElementFullSelectorCache());
  // The selectors may be one object or a list; wrapping and flattening gives the first either way.
  expect([elementSelectors].flat()[0]!.text).toBe(known);
});

// Both days read "3", so only the titles of their cells, May 3 and June 3, can tell them apart.
// The class must change before endArrival to count as part of the arrival at the cell.
test('a day that lights up under the pointer is told from its namesake by what its cell is called', () => {
  const month = '<table><tr><td title="May 3"><b>3</b></td></tr></table>';
  show(`${month}${month.replace('May', 'June')}`);
  const [day, cell] = [find('b'), find('td')];
  seeArrival(cell, null);
  cell.className = 'lit';
  endArrival();
  seeArrival(day, cell);
  const { elementSelectors } = describeElement(day, new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]).toMatchObject({ stands_by: 'may 3' });
});

test('what the knob of a switch looks like under the pointer is no mark of it, though the pointer has come over the words beside it', () => {
  show('<label>Dark <i class="knob"></i></label><label>Loud <i class="knob"></i></label>');
  const [words, knob] = [find('label'), find('i')];
  seeArrival(words, null);
  // The knob changes while the pointer is over the words, before its own arrival begins. Its new
  // class must still be left out once the pointer goes on to it.
  knob.className = 'knob-lit';
  endArrival();
  seeArrival(knob, words);
  const { elementSelectors } = describeElement(knob, new ElementFullSelectorCache());
  const { class_name, own_mark } = [elementSelectors].flat()[0]!;
  expect([class_name, own_mark]).toEqual([undefined, undefined]);
});

test('a box that lights up under the pointer is told from the others as if it did not', () => {
  show('<ul><li>One <input type="checkbox"></li><li>Two <input type="checkbox"></li></ul>');
  const box = find('input');
  const read = () => {
    const { elementSelectors } = describeElement(box, new ElementFullSelectorCache());
    // The uuid is blanked on both sides, so that the comparison rests on the other properties
    // alone.
    return { ...[elementSelectors].flat()[0]!, uuid: undefined };
  };
  const before = read();
  seeArrival(box, null);
  for (const each of [box, find('li')]) each.className = 'x-state-lit';
  endArrival();
  expect(read()).toEqual(before);
});

test('what a page puts in once the pointer has only passed is a part of its elements', async () => {
  show('<p>Rome <b></b></p><i style="position: fixed; top: 200vh">Beside the page</i>');
  // Only the timeout functions are faked, and before the handlers start, so that runAllTimers can
  // end their waits at once. The idle callback stays real and has to be awaited below.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  for (const place of ['p', 'i']) await hover(find(place));
  vi.runAllTimers();
  await new Promise(resolve => requestIdleCallback(resolve));
  find('b').innerHTML = '<u>Sunny</u>';
  // Mutation observers are called in a microtask, so one turn lets them hear of the new text
  // before it is described.
  await Promise.resolve();
  const { elementSelectors } = describeElement(find('p'), new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]!.text).toBe('Rome Sunny');
  handlers.stop();
});

test('a cross that takes the place of an arrow under the pointer has come with what it lies in', async () => {
  show('<p><b>Rome</b><i>v</i></p>');
  const [town, arrow] = [find('b'), find('i')];
  const openers = new HoverOpeners();
  for (const element of [town, arrow]) openers.pass(element);
  // Setting outerHTML takes the old arrow out of the page, so the cross is a new element that has
  // to be looked up. Its opener is the paragraph around both, not the town that was passed first.
  arrow.outerHTML = '<u>x</u>';
  openers.pass(find('u'));
  expect(openers.openersOf(find('u'))).toEqual([find('p')]);
  openers.forget();
});

test('entries that light up under the pointer have not opened each other, and a menu has its opener', () => {
  show('<ul><li>One<li>Two</ul><button>More</button><menu hidden><li>Three<li>Four</menu>');
  const [one, two, more, three, four] = ['ul li', 'ul li + li', 'button', 'menu li', 'menu li + li'].map(
    find,
  );
  const openers = new HoverOpeners();
  const go = (element: HTMLElement) => {
    // The pass comes before the change, as a page lights up an entry only once the pointer is
    // there. Going from one to two thus takes the class from one after two has been passed.
    openers.pass(element);
    find('.lit')?.classList.remove('lit');
    element.classList.add('lit');
    if (element === more) find('menu').hidden = false;
  };
  for (const each of [one, two, one, two, more, three, four, three, four, more, four]) go(each!);
  expect([one, two, more].map(each => openers.openersOf(each!))).toEqual([[], [], []]);
  expect([three, four].map(each => openers.openersOf(each!))).toEqual([[more], [more]]);
  openers.forget();
});

test('a menu in an entry that the page draws anew under the pointer is opened by that entry', () => {
  show('<nav><b>File</b><b>View</b></nav>');
  const openers = new HoverOpeners();
  openers.pass(find('b + b'));
  // The entry passed above is gone after this. The expected opener is the new element in its
  // place, which is why it is passed again before the menu's entry.
  find('nav').innerHTML = '<b>File</b><b>View<menu><li>Zoom</menu></b>';
  for (const query of ['b + b', 'li']) openers.pass(find(query));
  expect(openers.openersOf(find('li'))).toEqual([find('b + b')]);
  openers.end();
});

test('the frame of a menu that a press has opened has opened nothing, though the menu still moves', () => {
  show(
    '<section><div><menu><li>Copy</li><li>Move to<menu hidden><b>Archive</b></menu></li></menu></div></section>',
  );
  const openers = new HoverOpeners();
  openers.press();
  openers.pass(find('section'));
  // A change of style after the section was passed must not make the section an opener. The inner
  // menu, shown after "Move to" was passed, does get that entry as its opener.
  find('menu').style.opacity = '1';
  for (const query of ['li', 'li + li']) openers.pass(find(query));
  find('menu menu').hidden = false;
  openers.pass(find('b'));
  expect([find('li'), find('b')].map(each => openers.openersOf(each))).toEqual([[], [find('li + li')]]);
  openers.end();
});

test('an entry that a list has lit up by itself has not been opened by the one that the pointer came to before', () => {
  show('<ul><li>One<li class="lit">Two</ul>');
  const [one, two] = [find('li'), find('li + li')];
  const openers = new HoverOpeners();
  openers.pass(one);
  // The second entry loses its class while the pointer is still on the first, which alone must not
  // link the two.
  two.className = '';
  openers.pass(two);
  expect(openers.openersOf(two)).toEqual([]);
  openers.end();
});

test('what a list tells screen readers of the entry that lights up is no part of its text', () => {
  const unseen = 'style="position: absolute; left: -999px"';
  show(
    `<div role="listbox"><p role="option"><b aria-hidden="true">Rome</b><i ${unseen}>Rome, 1 of 2</i></p></div>`,
  );
  const { elementSelectors } = describeElement(find('p'), new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]!.text).toBe('Rome');
});

test('a menu that has waited empty in the page belongs to the entry at which it was filled', () => {
  show('<ul><li>One<li>Two</ul>');
  const [one, two] = [find('li'), find('li + li')];
  const openers = new HoverOpeners();
  openers.pass(one);
  // The menu is added while the pointer is on the first entry but filled on the second. Filling it
  // decides, and neither the way back over the first entry nor the later class on its content may
  // change that.
  document.body.append(document.createElement('menu'));
  openers.pass(two);
  find('menu').innerHTML = '<b>Three</b>';
  // On its way into the menu the pointer crosses another entry.
  openers.pass(one);
  find('b').className = 'lit';
  openers.pass(find('b'));
  expect(openers.openersOf(find('b'))).toEqual([two]);
  openers.end();
});

test.each([
  ['in its row', 'td + td', false, undefined, ['td']],
  ['beside the table', 'section', false, 'tr', []],
  ['beside the table, in a component', 'section', true, 'tr', []],
])('a button that a page lays %s has come with the pointer', (_, place, isInComponent, entry, shownBy) => {
  show('<section><table><tr><td>Rome<td><tr><td>Oslo<td></table></section>');
  const openers = new HoverOpeners();
  const [town, layer] = [find('td'), document.createElement(isInComponent ? 'div' : 'button')];
  const button = isInComponent
    ? layer.attachShadow({ mode: 'open' }).appendChild(document.createElement('button'))
    : layer;
  openers.pass(town, [town]);
  button.textContent = 'Delete';
  layer.style.cssText = 'position: absolute; top: 9px';
  find(place).append(layer);
  openers.pass(button, [button]);
  const found = openers.entryOf(button)?.entry;
  // Without an expected entry the found one must itself be undefined. Otherwise it has to lie in
  // the first row, and a missing one fails, since contains gives false for it.
  const isEntry = entry ? find(entry).contains(found!) : found;
  expect(isEntry).toBe(entry && true);
  expect(openers.openersOf(button)).toEqual(shownBy.map(each => find(each)));
  openers.end();
});

test('a tip that comes up in a button is no part of its name, a text that takes the place of another is', () => {
  show('<button><svg width="9" height="9"></svg></button>');
  const [button, cache] = [find('button'), new ElementFullSelectorCache()];
  const text = () => [describeElement(button, cache).elementSelectors].flat()[0]!.text;
  // The resting state, an icon without words, has to be described first: the appended tip is
  // judged against it. Replacing the children removes icon and tip together, and then the new text
  // counts.
  describeAtRest(button, cache);
  button.append('Delete it');
  expect(text()).toBeUndefined();
  button.replaceChildren('Continue');
  expect(text()).toBe('Continue');
});

// The same rule written flat, nested in a media rule, and with a media rule inside it. In
// pointer-styles, collect resolves them to "li:hover a", ":is(li):hover a" and ":is(:is(li):hover)
// a".
test.each([
  'li:hover a { display: inline }',
  '@media all { li { &:hover a { display: inline } } }',
  'li { @media all { :is(&:hover) a { display: inline } } }',
])('what "%s" shows is no part of a name, but is known where it is pressed itself', async rule => {
  show(`<style>a { display: none } ${rule}</style><ul><li><b>Rome</b> <a>Only this</a><li>Oslo</ul>`);
  await hover(find('li'));
  const textOf = (element: Element) => {
    const { elementSelectors } = describeElement(element, new ElementFullSelectorCache());
    return [elementSelectors].flat()[0]!.text;
  };
  await vi.waitFor(() => expect(find('a').checkVisibility()).toBe(true));
  // For the row the link is something that only the hover shows, so its words are left out. The
  // link itself lies in what the rule shows, so the rule stays in force while it is read.
  expect([find('li'), find('a')].map(textOf)).toEqual(['Rome', 'Only this']);
  // Reading must leave the page as it was: a display value taken out and not put back would hide
  // the link here.
  expect(find('a').checkVisibility()).toBe(true);
});
