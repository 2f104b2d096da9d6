/*
 * Runs the search for selectors against a small page that is built anew before each test. The
 * first tests go through createFindOneSelector and check which selector, ancestor and group it
 * settles on; the later ones call its helpers directly, from the order of candidates to the hosts
 * of shadow trees. Several expected results depend on the number of rows and the depth of nesting
 * in that page, so changes to it have to be checked against them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getDefaultSelectorEvaluator } from '../../match/default-evaluators.ts';
import { elementToSelector } from '../../match/element-to-selector.ts';
import { Logger } from '../../report/logger.ts';
import {
  createFindOneSelector,
  createSelectorUsingAncestor,
  evaluateShadowParentFindability,
  isInNav,
  isInTable,
} from './index.ts';
import { insertCandidate } from './search.ts';

const element = (query: string) => document.querySelector(query)!;
/**
 * The undefined keeps the default selector builder; the optional numbers are the findability
 * threshold and the timeout in seconds.
 */
const choose = (query: string, ...more: [number?, number?]) =>
  createFindOneSelector(element(query), new Logger(), undefined, ...more);

/**
 * Five rows leave four repeats for any one of them, one more than a group needs.
 */
const names = ['Ann', 'Bob', 'Cy', 'Dee', 'Eve'];
/**
 * The edit buttons are the same in each row, so only the id and the name of the row tell them
 * apart.
 */
const rows = names
  .map(name => `<li class="person" id="${name}"><b>${name}</b><button class="edit">Edit</button></li>`)
  .join('');

beforeEach(() => {
  // The two links read the same, but one lies in a nav. The fixed height gives the list items an
  // even layout, since repeats are also judged by how they line up.
  document.body.innerHTML = `
    <style>li { display: block; height: 30px }</style>
    <nav><div><div><a class="link">Home</a></div></div></nav><a class="link">Home</a>
    <button id="send" name="send">Send message</button>
    <ul>${rows}</ul>
    <table>${names.map(name => `<tr><td>${name}</td><td><i class="x">x</i></td></tr>`).join('')}</table>`;
});

test('an element that stands out is found by its own selector', () => {
  const { chosenElementSelectorCandidate: chosen, ...result } = choose('#send');
  expect(chosen.findability).toBeGreaterThan(0.88);
  expect(chosen.selector).toMatchObject({ id: 'send', app_state: expect.any(Array) });
  expect(result).toMatchObject({ didTimeout: false, otherElementSelectorCandidates: [] });
  expect(result.chosenGroupSelectorCandidate).toBeUndefined();
});

test('a repeated element is found inside the ancestor that tells it apart', () => {
  const result = choose('#Cy .edit');
  // A selector that uses an ancestor is a pair, the target first and the ancestor second.
  const [target, ancestor] = result.chosenElementSelectorCandidate.selector as object[];
  expect(target).toMatchObject({ text: 'Edit', relative_xpath: './button[1]' });
  expect(ancestor).toMatchObject({ id: 'Cy' });
  expect(result.otherElementSelectorCandidates.length).toBeGreaterThan(0);
});

test('a group names all the elements that repeat the recorded one', () => {
  const group = choose('#Cy .edit').chosenGroupSelectorCandidate!;
  const [, ancestor] = group.selector as [object, { repeat_xpaths: string[] }];
  expect(ancestor.repeat_xpaths).toHaveLength(names.length - 1);
  // Cy is the third row and the recorded one, so its path is not among the repeats.
  expect(ancestor.repeat_xpaths).not.toContain('//html[1]/body[1]/ul[1]/li[3]');

  // Without these two only Ann and Bob repeat the row of Cy, which is below the minimum of three.
  element('#Dee').remove();
  element('#Eve').remove();
  expect(choose('#Cy .edit').chosenGroupSelectorCandidate).toBeUndefined();
});

test('the cells of a table are found by their row', () => {
  const { ancestor } = choose('tr:nth-child(2) .x').chosenElementSelectorCandidate;
  expect(ancestor).toBe(element('tr:nth-child(2)'));
});

test('in a menu, and when the time is up, the element stands alone', () => {
  // Only candidates that were rated together with an ancestor have this property.
  expect(choose('nav .link').chosenElementSelectorCandidate).not.toHaveProperty('ancestor');
  // A timeout of -1 second has expired from the start, since even 0 milliseconds are more than
  // -1000.
  const late = choose('#Cy .edit', undefined, -1);
  expect(late.didTimeout).toBe(true);
  expect(late.chosenElementSelectorCandidate).not.toHaveProperty('ancestor');
});

test('an element whose page cannot be asked keeps its selector', () => {
  // The spy works because the code under test gets the same shared evaluator. It is restored
  // before the assertions, so one that fails does not leave it in place for later tests.
  const asked = vi.spyOn(getDefaultSelectorEvaluator(), 'findCandidates').mockImplementation(() => {
    throw new DOMException('refused');
  });
  const result = choose('#send');
  asked.mockRestore();
  // Neither a findability nor similar candidates are made up, and the failure is not reported as a
  // timeout.
  expect(Object.keys(result.chosenElementSelectorCandidate)).toEqual(['selector']);
  expect(result).toMatchObject({ didTimeout: false, otherElementSelectorCandidates: [] });
});

test('menus reach three levels down, tables ten', () => {
  // The nav is the third ancestor of the link, just within reach. The added b pushes it to the
  // fourth, where it is no longer seen.
  expect(isInNav(element('nav .link'))).toBe(true);
  element('nav .link').innerHTML = '<b></b>';
  expect(isInNav(element('nav b'))).toBe(false);
  expect([isInTable(element('.x')), isInTable(element('.edit'))]).toEqual([true, false]);
});

test('candidates stand by how findable they are, at most ten of them', () => {
  const candidate = (findability: number) => ({ selector: {}, findability });
  const [high, low] = [candidate(0.9), candidate(0.5)];
  const equal = candidate(0.9);
  // An equal candidate goes behind the one already there. toBe compares identity, which matters
  // because both have the same content.
  expect(insertCandidate([high, low], equal)[1]).toBe(equal);
  // The low candidate would be the eleventh and is cut off.
  expect(insertCandidate(Array(10).fill(high), low)).not.toContain(low);
});

test('a path from an ancestor needs the ancestor on the way', () => {
  const pathFrom = (xpath: string) =>
    createSelectorUsingAncestor({ xpath: '/a/b/c' }, { xpath })[0].relative_xpath;
  // Only a path that the ancestor's path leads into can be made relative: /a/b leaves ./c, while
  // /a/x is not on the way to /a/b/c.
  expect([pathFrom('/a/b'), pathFrom('/a/x')]).toEqual(['./c', undefined]);
});

test('findability is the lead over the second best', () => {
  const evaluator = getDefaultSelectorEvaluator();
  const logger = new Logger();
  const evaluate = (selector: object, ...queries: string[]) =>
    evaluator.calculateFindability(new Set(queries.map(element)), { selector }, document, logger);
  const button = { tag_name: 'button', class_name: 'edit', text: 'Edit' };
  expect(evaluate({ id: 'send', name: 'send', tag_name: 'button' }, '#send')).toBeCloseTo(0.8808, 4);
  // Both buttons fit the selector equally well, so there is no lead and the result is 0.5.
  expect(evaluate(button, '#Ann .edit', '#Bob .edit')).toBeCloseTo(0.5, 6);
  expect(evaluate({ id: 'send', class_name: '', tag_name: 'button' }, '#send', '#Ann')).toBeCloseTo(
    0.7311,
    4,
  );
  // Cleared so that the first entry read below belongs to the next evaluation.
  logger.clear();
  // A selector with nothing but a path does not throw; it gives 0.5 and leaves a message in the
  // log.
  expect(evaluate({ xpath: '//a' }, '#send')).toBe(0.5);
  expect(logger.getLogs()[0]!.message).toContain('Invalid selector profile matrix (');
  // The bound needs no page, only the selector, and equals what the button reached above with id,
  // name and tag.
  expect(evaluator.maxPossibleFindability({ id: 'a', name: 'b' })).toBeCloseTo(0.8808, 4);
});

test('repeats are aligned and alike, and may lead to further repeats', () => {
  const evaluator = getDefaultSelectorEvaluator();
  // The button is mixed in to show that it is filtered out, while the row that serves as the model
  // stays in.
  const items = new Set([...document.querySelectorAll('li'), element('#send')]);
  const repeats = evaluator.filterToRepeatedElements(items, elementToSelector(element('#Ann')));
  expect(Array.from(repeats, ({ id }) => id)).toEqual(names);
});

test('an element in shadow trees is found through the hosts that stand out', () => {
  // Returns the shadow root, so calls can be nested to put one host inside another.
  const addHost = (root: ParentNode, id: string) => {
    const host = document.createElement('x-card');
    host.id = id;
    root.append(host);
    return host.attachShadow({ mode: 'open' });
  };
  expect(evaluateShadowParentFindability(element('#send'))).toEqual([]);
  const shadowRoot = addHost(document.body, 'only');
  const target = document.createElement('b');
  shadowRoot.append(target);
  // There is a single host on the page and nothing to confuse it with, which gives it high
  // confidence.
  const entry = { target: shadowRoot.host, xpath: '//html[1]/body[1]/x-card[1]', confidenceLevel: 'high' };
  expect(evaluateShadowParentFindability(target)).toEqual([entry]);

  // Both inner hosts have the same id, so the inner one is told apart only through the outer host,
  // which is listed first.
  for (const id of ['one', 'two'])
    addHost(addHost(document.body, id), 'inner').append(document.createElement('i'));
  const inner = element('#two').shadowRoot!.querySelector('#inner')!;
  const entries = evaluateShadowParentFindability(inner.shadowRoot!.querySelector('i')!);
  expect(entries.map(({ target, confidenceLevel }) => [target.id, confidenceLevel])).toEqual([
    ['two', 'high'],
    ['inner', 'high'],
  ]);
});
