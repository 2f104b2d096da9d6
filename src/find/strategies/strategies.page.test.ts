/*
 * Runs whole finds against real elements in the document. A test usually builds a page, records a
 * selector from it, changes the page and then checks which element is found, by which strategy and
 * whether that counts as a heal. The shared find helper creates a fresh configuration for each
 * call and can pretend that part of the time has already gone by, which reaches later phases
 * without waiting for them. Recording has to come before the change, because the selector is read
 * from the live element.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { type ElementSelector, type FindDescriptor, PropertyComparator } from '../../model/page/index.ts';
import {
  createFindSummaryStrategy,
  createLocalExecutionStrategy,
  createRepeatedElementStrategy,
  createUnifiedExecutionStrategy,
  elementToSelector,
  FindAction,
  FindExecutionConfiguration,
  type FindStrategy,
  getNowInMillis,
  LastDitchStrategy,
  withSigns,
} from '../index.ts';
import { createDefaultModel } from '../match/default-model.ts';

const element = (query: string) => document.querySelector<HTMLElement>(query)!;
const record = (target: Element, uuid: string): ElementSelector => ({ ...elementToSelector(target), uuid });

/**
 * The default strategy is built from the descriptor of the same call, so a model or an override in
 * it takes part in the choice. Passing undefined keeps that default while the later arguments are
 * set.
 */
function find(
  descriptor: FindDescriptor,
  strategy: FindStrategy = createUnifiedExecutionStrategy(undefined, descriptor),
  budgetMs = 400,
  passedMs = 0,
) {
  // The limit covers both spans: with 5000 ms passed and a budget of 400 it is 5400, counted from
  // a start 5000 ms ago, which leaves 400 ms.
  const configuration = new FindExecutionConfiguration(passedMs + budgetMs, getNowInMillis() - passedMs);
  configuration.isReported = true;
  return new FindAction(strategy, 30_000).execute(descriptor, configuration, true);
}

// Without arguments replaceChildren empties the body, so elements of one test cannot become
// candidates in the next.
afterEach(() => document.body.replaceChildren());

test('An element that appears while the page loads is found as soon as it is there', async () => {
  document.body.innerHTML = '<button>Pay</button>';
  const selector = record(element('button'), 'pay');
  // The exact phase gets as long as the budget, so a find that sat out the phase would take about
  // 50 seconds and break the limit of 20 checked below.
  const findModel = { ...createDefaultModel(selector, 'NORMAL'), exact_phase_timeout_ms: 50_000 };
  document.body.replaceChildren();
  // The timer is set before the find starts, so the button comes into the page while the find is
  // already looking.
  setTimeout(() => document.body.insertAdjacentHTML('beforeend', '<button>Pay</button>'), 150);
  const result = await find({ selector, findModel }, undefined, 50_000);
  expect(result.strategyId).toBe('ModelExactFindStrategy');
  expect(result.findDigest!.find_end_time - result.findDigest!.find_start_time).toBeLessThan(20_000);
});

test.each([
  ['an editor', '<div contenteditable class="editor" id="ed$">'],
  ['a file', '<input type="file" id="$" name="file_$">'],
])('An id that the page draws anew holds up nobody who looks for %s', async (_name, html) => {
  // Replaces the dollar sign wherever it stands, so for the file field id and name change
  // together. The heading comes first, which makes the last child of the body the target.
  const show = (id: string) => {
    document.body.innerHTML = `<h1>Note</h1>${html.replaceAll('$', id)}`;
    return document.body.lastElementChild as HTMLElement;
  };
  const target = show('dwzn60');
  const selector = withSigns(record(target, 'it'), target);
  const foundElement = show('f1dedu');
  const strategyId = 'ModelExactFindStrategy';
  // One drawn id in place of another still counts as an exact find, not as a heal.
  expect(await find({ selector }, undefined, 2000)).toMatchObject({
    foundElement,
    strategyId,
    isHeal: false,
  });
  // This id reads as a word, so it is a real difference and the exact strategy must not take the
  // element.
  show('summary');
  expect(await find({ selector }, undefined, 2000)).not.toMatchObject({ strategyId });
});

test('An element under a new name is not taken while the recorded one may still come', async () => {
  const field = (label: string) => `<label>${label} <input></label>`;
  document.body.innerHTML = field('User');
  const selector = withSigns(record(element('input'), 'user'), element('input'));
  document.body.innerHTML = field('E-mail or user');
  // With 5000 ms already spent the field with the changed label is accepted, as a heal.
  expect(await find({ selector }, undefined, 2000, 5000)).toMatchObject({ success: true, isHeal: true });
  // Nothing in the page tells of it before.
  setTimeout(() => document.body.insertAdjacentHTML('beforeend', field('User')), 300);
  // With only 3000 ms spent the changed field has to be held back long enough for the recorded
  // one, added after 300 ms, to win. The selector picks the input of the second label.
  expect(await find({ selector }, undefined, 9000, 3000)).toMatchObject({
    foundElement: element('label + label input'),
    isHeal: false,
  });
});

describe('A target inside an ancestor', () => {
  const row = (name: string) => `<li class="row"><b>${name}</b> <button>Edit</button></li>`;

  // Records the button and its row as a pair: findable_ancestor_uuid on the target names the uuid
  // of the auxiliary descriptor. The row is the first whose text starts with the name, so Guest 3
  // is found before Guest 30.
  function recordRow(name: string): FindDescriptor {
    const ancestor = [...document.querySelectorAll('li')].find(li => li.textContent?.startsWith(name))!;
    const selector = { ...record(ancestor.querySelector('button')!, 'edit'), findable_ancestor_uuid: 'row' };
    return {
      selector: { ...selector, relative_xpath: './button[1]' },
      auxiliaryDescriptors: [{ selector: record(ancestor, 'row') }],
    };
  }

  // Both strategy trees have to give the same answer, including the auxiliary result for the row.
  test.each([
    ['unified', createUnifiedExecutionStrategy],
    ['local', createLocalExecutionStrategy],
  ])('is found in its own row of a reordered list (%s)', async (_name, createTree) => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob', 'Cleo'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    // Appending an element that is already in the page moves it, so the order becomes Bob, Cleo,
    // Ann. Cleo now stands where Bob was recorded, and a find that went by position would take the
    // wrong button.
    element('ul').append(element('li'));
    const result = await find(descriptor, createTree(undefined, descriptor), 400, 5000);
    expect(result.foundElement?.parentElement?.textContent).toContain('Bob');
    expect(result.foundSelector).toMatchObject({
      findable_ancestor_uuid: 'row',
      relative_xpath: './button[1]',
    });
    expect(result.auxiliaryFindResults?.row).toMatchObject({ success: true, isHeal: false });
  });

  test('is found in the last row, also when that is not the recorded one any more', async () => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    // Without ascending, positions count from the end, so 1 means the last row.
    descriptor.auxiliaryDescriptors![0]!.configuration = { ordinalPreference: { position: 1 } };
    element('ul').insertAdjacentHTML('beforeend', row('Cleo'));
    const result = await find(descriptor);
    expect(result.foundElement?.parentElement?.textContent).toContain('Cleo');
    expect(result.isHeal).toBe(false);

    // With 80 more rows the list has 83, and the last one still has to be reached.
    const more = Array.from({ length: 80 }, (_, at) => row(`Guest ${at}`));
    element('ul').insertAdjacentHTML('beforeend', more.join(''));
    const { foundElement } = await find(descriptor, undefined, 2000);
    expect(foundElement?.parentElement?.textContent).toContain('Guest 79');
  });

  const isCleo = { intended: true, comparator: PropertyComparator.CONTAINS, value: 'Cleo' };
  // Two ways to ask for the same row: Cleo's is the last one, and it is also the one that contains
  // the name.
  const [last, cleo] = [{ ordinalPreference: { position: 1 } }, { propertyPreferences: { text: isCleo } }];
  // These targets either have nothing to tell them apart or carry a value that depends on the row.
  // The recorded link is /1 and the wanted one /3, yet such a difference is no heal once the row
  // is settled.
  test.each([
    ['a box that says nothing', last, () => '<input type="checkbox">'],
    ['a link with an address of its own', last, (at: number) => `<a href="/${at}">Open</a>`],
    ['a field that has got another number', cleo, (at: number) => `<input name="item-${at}">`],
  ])('is no heal in the row that the user asks for: %s', async (_name, configuration, toTarget) => {
    const show = (names: string[]) => {
      const rows = names.map((name, at) => `<li class="row">${toTarget(at)} ${name}</li>`);
      document.body.innerHTML = `<ul>${rows.join('')}</ul>`;
    };
    show(['Ann', 'Bob', 'Cleo']);
    const [target, row] = [element('li:nth-child(2) > *'), element('li:nth-child(2)')];
    const descriptor: FindDescriptor = {
      selector: { ...withSigns(record(target, 'target'), target), relative_xpath: './*[1]' },
      auxiliaryDescriptors: [{ selector: record(row, 'row'), configuration }],
      findOptions: { autoHealOptions: { isAutoHealAuthorized: false } },
    };
    // The new first row shifts the others down by one, so Cleo's target is built with 3 where the
    // recorded one had 1.
    show(['Zoe', 'Ann', 'Bob', 'Cleo']);
    const result = await find(descriptor, undefined, 2000);
    expect(result).toMatchObject({ foundElement: element('li:last-child > *'), isHeal: false });
  });

  test('is waited for in the row that the user asks for, though others have one like it', async () => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    const text = { intended: true, comparator: PropertyComparator.CONTAINS, value: 'Cleo' };
    descriptor.auxiliaryDescriptors![0]!.configuration = { propertyPreferences: { text } };
    // Until this fires, the page holds only buttons in rows that the user did not ask for, and
    // each looks like the recorded one.
    setTimeout(() => element('ul').insertAdjacentHTML('beforeend', row('Cleo')), 300);
    const { foundElement } = await find(descriptor, undefined, 20_000);
    expect(foundElement?.parentElement?.textContent).toContain('Cleo');
  });

  test('is waited for until it shows its text again, though others show it already', async () => {
    document.body.innerHTML = ['Ann', 'Bob'].map(name => `<p>${name} <output>Done</output></p>`).join('');
    const own = element('p:last-child output');
    const selector = { ...withSigns(record(own, 'status'), own), relative_xpath: './output[1]' };
    const descriptor = {
      selector,
      auxiliaryDescriptors: [{ selector: record(element('p:last-child'), 'row') }],
      configuration: { propertyPreferences: { text: { intended: true } } },
    };
    // Ann's output goes on showing Done while Bob's shows something else, so taking whichever has
    // the text would give the wrong element. The output element itself stays the same, which is
    // why it can be compared by identity.
    own.replaceChildren('Working');
    setTimeout(() => own.replaceChildren('Done'), 300);
    expect((await find(descriptor, undefined, 20_000)).foundElement).toBe(own);
  });

  test('is looked for in the last row when the list has been filled', async () => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    descriptor.auxiliaryDescriptors![0]!.configuration = { ordinalPreference: { position: 1 } };
    // At first Bob's row is the last and has a matching button. The find must not settle on it
    // within these 300 ms.
    setTimeout(() => element('ul').insertAdjacentHTML('beforeend', row('Cleo')), 300);
    const { foundElement } = await find(descriptor, undefined, 20_000);
    expect(foundElement?.parentElement?.textContent).toContain('Cleo');
  });

  test('is found in the last of rows that have nothing in common but their list', async () => {
    const plain = (name: string) => `<li><b>${name}</b> <button>Edit</button></li>`;
    // The rows have no class, and the closing one has no button. Since only rows that hold a
    // target count, the last is Dee and not More.
    document.body.innerHTML = `<ul>${['Ann', 'Bob', 'Cleo', 'Dee'].map(plain).join('')}<li>More</li></ul>`;
    const descriptor = recordRow('Bob');
    descriptor.auxiliaryDescriptors![0]!.configuration = { ordinalPreference: { position: 1 } };
    const { foundElement } = await find(descriptor, undefined, 2000);
    expect(foundElement?.parentElement?.textContent).toContain('Dee');
  });

  test('is looked for in no more rows of a long list than have to be counted', async () => {
    const rows = Array.from({ length: 300 }, (_, at) => row(`Guest ${at}`));
    // The last of the 301 rows has no button. Counted from the end, Guest 299 is the first with a
    // target and Guest 298 the second.
    document.body.innerHTML = `<ul>${rows.join('')}<li class="row"><b>Nobody</b> Free</li></ul>`;
    const descriptor = recordRow('Guest 3');
    descriptor.auxiliaryDescriptors![0]!.configuration = { ordinalPreference: { position: 2 } };
    const { foundElement, auxiliaryFindResults } = await find(descriptor, undefined, 20_000);
    expect(foundElement?.parentElement?.textContent).toContain('Guest 298');
    const { validCandidates, invalidCandidates } = auxiliaryFindResults!.row!.findCandidates;
    // Only three rows were examined: the one without a button, which is invalid, and the two that
    // had to be counted. The other 298 do not show up in the evaluation.
    expect([validCandidates.length, invalidCandidates.length]).toEqual([2, 1]);
  });

  test('is found at once in the row that the user asks for', async () => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob', 'Cleo'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    // The exact phase would last 50 seconds while the helper leaves 400 ms, so the row has to be
    // found by the exact strategy without the phase running out.
    const findModel = {
      ...createDefaultModel(descriptor.selector, 'NORMAL'),
      exact_phase_timeout_ms: 50_000,
    };
    const text = { intended: true, comparator: PropertyComparator.CONTAINS, value: 'Cleo' };
    descriptor.auxiliaryDescriptors![0]!.configuration = { propertyPreferences: { text } };
    // The model goes in by a copy of the descriptor, so the default strategy is created with it.
    const result = await find({ ...descriptor, findModel });
    expect(result.foundElement?.parentElement?.textContent).toContain('Cleo');
    expect(result).toMatchObject({ isHeal: false, strategyId: 'ModelExactFindStrategy' });
  });

  test('is not taken from the row that took the place of its own', async () => {
    document.body.innerHTML = `<ul>${['Ann', 'Bob', 'Cleo'].map(row).join('')}</ul>`;
    const descriptor = recordRow('Bob');
    // Cleo moves up to the second place, so both the position of the row and the button in it fit
    // the recording. Failing is right here, because the name of the row does not.
    element('li:nth-child(2)').remove();
    expect(await find(descriptor, undefined, 400, 5000)).toMatchObject({ success: false });
  });

  test('is looked for alone where the ancestor is gone', async () => {
    document.body.innerHTML = `<ul>${row('Ann')}</ul>`;
    const descriptor = recordRow('Ann');
    // Neither the list nor a row is left, only a button with the recorded text.
    document.body.innerHTML = '<p><button>Edit</button></p>';
    const result = await find(descriptor);
    expect(result.foundElement).toBe(element('button'));
    // The target is found although its row is reported as failed, and the new selector keeps the
    // recorded relative path.
    expect(result.auxiliaryFindResults?.row).toMatchObject({ success: false });
    expect(result.foundSelector?.relative_xpath).toBe('./button[1]');
    expect(result.logs?.map(({ message }) => message).join()).toContain('without taking the ancestor');
  });
});

describe('A repeated element', () => {
  const item = (text: string) => `<li class="item" style="height: 20px">${text}</li>`;

  // Four items are in the list: the third from the start is c and the last is d. Positions 5 and 0
  // name no item, so nothing is found, and a failure is no heal either.
  test.each([
    [{ position: 3, ascending: true }, 'c'],
    [{ position: 1 }, 'd'],
    [{ position: 5, ascending: true }, undefined],
    [{ position: 0, ascending: true }, undefined],
  ])('is found by its position %j', async (ordinalPreference, expected) => {
    // The paragraph shares the class but stands outside the list. If it were counted, the last
    // position would give x instead of d.
    document.body.innerHTML = `<ul>${['a', 'b', 'c', 'd'].map(item).join('')}</ul><p class="item">x</p>`;
    const descriptor = { selector: record(element('li'), 'item'), configuration: { ordinalPreference } };
    const result = await find(descriptor, createRepeatedElementStrategy(), 200);
    expect(result.foundElement?.textContent).toBe(expected);
    expect(result.isHeal).toBe(false);
  });

  test('is counted among those with its icon, which have nothing else in common', async () => {
    // The buttons have no text, id or class, so the drawing in them is what makes them a group.
    document.body.innerHTML = '<p><button><svg><path d="M0 0h9" /></svg></button></p>'.repeat(5);
    const configuration = { ordinalPreference: { position: 1 } };
    const result = await find({ selector: record(element('button'), 'icon'), configuration });
    expect(result.foundElement).toBe(element('p:last-child button'));
  });

  test('is counted in its own component', async () => {
    document.body.innerHTML = '<x-list></x-list><x-list></x-list><x-list></x-list>';
    const hosts = [...document.querySelectorAll('x-list')];
    for (const [at, host] of hosts.entries()) {
      // The text of an item tells its component: c1 is the third item of the second list. Counting
      // across the whole page would give c2.
      host.attachShadow({ mode: 'open' }).innerHTML = ['a', 'b', 'c'].map(name => item(name + at)).join('');
    }
    const descriptor = {
      selector: record(hosts[1]!.shadowRoot!.querySelector('li')!, 'item'),
      shadowParents: [record(hosts[1]!, 'host')],
      configuration: { ordinalPreference: { position: 1 } },
    };
    expect((await find(descriptor)).foundElement?.textContent).toBe('c1');
  });

  test('is the last of a grid, though that shares little with the recorded card', async () => {
    const style = 'display: inline-block; width: 100px; height: 50px';
    const card = (name: string) =>
      `<p class="card" style="${style}" id="${name}" title="${name}" data-testid="${name}">Card ${name}</p>`;
    // Three cards of 100 px fit into 330 px, so d wraps below a. It is in line neither by row nor
    // by column with the recorded c, only by way of a, which shares a row with c. The spaces
    // between the cards allow the wrap.
    document.body.innerHTML = `<main style="width: 330px">${['a', 'b', 'c', 'd'].map(card).join(' ')}</main>`;
    const descriptor = {
      selector: record(element('#c'), 'card'),
      configuration: { ordinalPreference: { position: 1 } },
    };
    expect((await find(descriptor, createRepeatedElementStrategy(), 200)).foundElement?.id).toBe('d');
  });
});

// The recorded selector is read when this is called, so the output has to be in the page by then.
// The key in properties is the uuid of the element whose text is awaited.
describe('A value that the user waits for', () => {
  const waitFor = (value: string, timeoutSeconds: number): FindDescriptor => ({
    selector: record(element('output'), 'status'),
    configuration: { propertyPreferences: { text: { intended: true, value } } },
    findOptions: { waitUntil: { timeoutSeconds, properties: { status: ['text'] } } },
  });

  test('ends the wait when it shows, and is no heal', async () => {
    document.body.innerHTML = '<output id="status">Loading</output>';
    const descriptor = waitFor('Ready', 50);
    // Within the wait of 50 seconds the text changes once, from the recorded Loading to the value
    // asked for.
    setTimeout(() => element('output').replaceChildren('Ready'), 150);
    const result = await find(descriptor);
    expect(result).toMatchObject({ success: true, isHeal: false, strategyId: 'WaitUntilFindStrategy' });
    // The time in the log is the one from the wait options, not the budget of the helper.
    expect(result.logs?.some(({ message }) => message.startsWith('Waiting up to 50 seconds for'))).toBe(true);
  });
});

test.each([
  ['data-kind', 'c'],
  ['width', '30'],
  ['style', 'color: red'],
])('An element can be asked for by its %s', async (attribute, value) => {
  const canvas = (is: string) => `<canvas ${attribute}="${is}"></canvas>`;
  // The first canvas is the recorded one and 80 with another value lie between it and the wanted
  // one, so looking at only the first few candidates would miss it.
  document.body.innerHTML = canvas('1') + canvas('2').repeat(80) + canvas(value);
  const configuration = { propertyPreferences: { [attribute]: { intended: true, value } } };
  const result = await find({ selector: record(element('canvas'), 'chart'), configuration });
  expect(result).toMatchObject({ success: true, isHeal: false });
  expect(result.foundElement).toBe(element('canvas:last-child'));
});

// The long text puts 400 characters before the wanted part, which is also asked for in lower case
// although the page has a capital. In the last case the hidden word must not count as part of the
// text.
test.each([
  ['stands at the end of a long text', `${'word '.repeat(80)} Total: 12`, { value: 'total: 12' }],
  ['has quotes', 'Say "yes" now', { value: 'Say "yes"' }],
  ['is all that can be seen', 'Three <i hidden>new</i>', { value: 'Three', comparator: undefined }],
])('A text that the user asks for may be one that %s', async (_name, shown, wish) => {
  document.body.innerHTML = `<p>One</p><p>Two</p><p>${shown}</p>`;
  // The wish is spread last, so its undefined comparator replaces CONTAINS and the last case does
  // not ask for a mere part of the text.
  const text = { intended: true, comparator: PropertyComparator.CONTAINS, ...wish };
  const descriptor = {
    selector: record(element('p'), 'p'),
    configuration: { propertyPreferences: { text } },
  };
  const result = await find(descriptor as FindDescriptor);
  expect(result).toMatchObject({ success: true, isHeal: false });
  expect(result.foundElement).toBe(element('p:last-child'));
});

test.each([
  ['the whole of its text', (n: number) => `<button>Card ${n}</button>`, { text: { value: 'Card 4' } }],
  [
    'a part of its text',
    (n: number) => `<button>Card ${n}</button>`,
    { text: { value: '4', comparator: PropertyComparator.CONTAINS } },
  ],
  [
    'the label around it',
    (n: number) => `<label>Size ${n} <select><option>Any</option></select></label>`,
    { label: { value: 'Size 4' } },
  ],
  [
    'the text that names it',
    (n: number) => `<p id="name">Guest ${n}</p><input aria-labelledby="name">`,
    { label: { value: 'Guest 4' } },
  ],
])('What the user asks for by %s may be in another component', async (_name, toHtml, wishes) => {
  document.body.innerHTML = '<x-card></x-card>'.repeat(5);
  const roots = Array.from(document.querySelectorAll('x-card'), host => host.attachShadow({ mode: 'open' }));
  for (const [at, root] of roots.entries()) root.innerHTML = toHtml(at);
  // Takes the first and the fifth of the five. The index starts at 0, so the fifth component is
  // the one that shows 4.
  const [recorded, , , , wanted] = roots.map(root => root.querySelector('button, select, input')!);
  const propertyPreferences = Object.fromEntries(
    Object.entries(wishes).map(([key, wish]) => [key, { intended: true, ...wish }]),
  );
  const descriptor = {
    selector: record(recorded!, 'card'),
    shadowParents: [record(element('x-card'), 'host')],
    configuration: { propertyPreferences },
  };
  expect(await find(descriptor)).toMatchObject({ foundElement: wanted, isHeal: false });
});

describe('What earlier finds have learned:', () => {
  test('the newest accepted selector is tried before the recorded one', async () => {
    document.body.innerHTML = '<button id="old">Save</button><button id="new">Store</button>';
    const [recorded, healed] = ['#old', '#new'].map(query => record(element(query), 'save'));
    const override = { selector: healed!, selector_variant_id: 'healed', created_time: 2 };
    // The refused entry is newer, 3 against 2, so going by time alone would bring back the old
    // button. The other entry has no accepted field and still counts as accepted.
    const refused = { selector: recorded!, selector_variant_id: 'refused', created_time: 3, accepted: false };
    const result = await find({ selector: recorded!, overrides: [refused, override] });
    expect(result.foundElement?.id).toBe('new');
    expect(result.findDigest).toMatchObject({ selector_variant_id: 'healed', selector_update_type: 'none' });
  });

  test('a model that does without the text takes no other element for it', async () => {
    document.body.innerHTML = '<button class="main">Save</button>';
    const selector = record(element('button'), 'save');
    // The model expects nothing but the class, which both buttons have.
    const attributes = [
      { attribute_id: 'class', is_expected_exact_phase: true, is_expected_consistent_phase: true },
    ];
    const findModel = { attributes, exact_phase_timeout_ms: 100, consistent_phase_timeout_ms: 200 };
    expect((await find({ selector, findModel })).success).toBe(true);
    // A shallow clone keeps the attributes but not the text and is a new node, so only the class
    // still speaks for it.
    element('button').replaceWith(element('button').cloneNode());
    element('button').replaceChildren('Delete');
    expect((await find({ selector, findModel })).success).toBe(false);
  });

  // Tells how an earlier find succeeded: by the id, with one candidate. The cases below add or
  // leave out how well the matchers agreed.
  const summary = {
    find_strategy_id: 'ModelExactFindStrategy',
    locators_candidate_count: { 'IdLocator[id]': 1 },
    located_with_properties: ['id'],
  };
  // In all three cases the unchanged button is found first. Once the text differs, only the
  // summary that lists the id as matched lets the button through, because the id still fits.
  test.each([
    [
      'a summary of what matched',
      [{ ...summary, matcher_similarity: { id: 1 } }],
      'FindSummaryStrategy',
      true,
    ],
    ['a summary without matches', [summary], 'FindSummaryStrategy', false],
    ['no summary', [], 'XPathFindStrategy', false],
  ])('with %s, a changed text is accepted or not', async (_name, findSummaries, strategyId, accepted) => {
    document.body.innerHTML = '<button id="save">Save</button>';
    const selector = record(element('button'), 'save');
    const strategy = createFindSummaryStrategy();
    expect(await find({ selector, findSummaries }, strategy)).toMatchObject({ success: true, strategyId });
    element('button').replaceChildren('Store');
    expect((await find({ selector, findSummaries }, strategy)).success).toBe(accepted);
  });

  test('with nothing learned the last attempt accepts only the recorded element', async () => {
    document.body.innerHTML = '<button id="save" hidden>Save</button>';
    const selector = record(element('button'), 'save');
    // The button is hidden, and the last attempt takes it all the same.
    expect((await find({ selector }, new LastDitchStrategy())).success).toBe(true);
    // One added attribute is enough to make it differ from the recorded element.
    element('button').setAttribute('name', 'other');
    expect((await find({ selector }, new LastDitchStrategy())).success).toBe(false);
    // An override in the descriptor means that something has been learned, even if it was refused,
    // and the same changed button is now accepted.
    const overrides = [{ selector, accepted: false }];
    expect((await find({ selector, overrides }, new LastDitchStrategy())).success).toBe(true);
  });
});

test('The advanced attempt takes the text that the service judged to mean the same', async () => {
  document.body.innerHTML = '<a href="#1">Log in</a><a href="#2">Imprint</a>';
  // Written by hand, since the page never held this link: neither the text nor the ninth position
  // exists there.
  const selector = {
    uuid: 'login',
    tag_name: 'a',
    text: 'Sign in',
    visible: 'true',
    xpath: '//html[1]/a[9]',
  };
  // Links the text in the page to the recorded one. Imprint is not listed, so nothing speaks for
  // the second link.
  const judged = [{ id: '1', text: 'Log in', match: true, similarity: 0.9 }];
  const descriptor: FindDescriptor = {
    selector,
    evaluation: {
      primaryTextAttributeId: 'innerText',
      attributeEvaluation: [{ id: 'innerText', weight: 1 }],
      candidatesTextEvaluation: { attribute_id: 'innerText', candidate_text_matches: judged },
    },
  };
  // The third argument is set only in this test, which expects the advanced strategy to be the one
  // that answers.
  const result = await find(descriptor, createUnifiedExecutionStrategy(400, descriptor, true));
  expect(result.foundElement?.textContent).toBe('Log in');
  expect(result).toMatchObject({ isHeal: true, strategyId: 'AdvancedAutoHealFindStrategy' });
});
