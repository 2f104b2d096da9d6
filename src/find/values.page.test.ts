/*
 * Checks what `ask` answers about a recorded text after the page has changed. In the table of
 * cases, a question for `value` must lead to the element that now holds the value of the same
 * thing, or to nothing if that thing has gone, while one for `presence` succeeds only if that
 * element still has the recorded text. Small builders turn names and values into markup of
 * different shapes, and the cases set a page before against a page after. The tests below the
 * table cover ids, web components, buttons and values that come late. They share one document, so
 * a descriptor has to be recorded before the next page is drawn.
 */
import { afterEach, expect, test } from 'vitest';
import { ask, record } from './testing/record-and-replay.ts';

// Whatever a test leaves in the body could be found by the next one, since both would look at the
// same document.
afterEach(() => document.body.replaceChildren());

/** For what is not there. */
const briefMs = 700;

type Pair = [label: string, value: string];
/**
 * Labels and values alternate as siblings, so `dd:nth-of-type(2)` is the value of the second pair,
 * whatever the number of `dt` between them.
 */
const list = (...pairs: Pair[]) =>
  `<h1>Order 12</h1><dl>${pairs.map(([label, value]) => `<dt>${label}</dt><dd>${value}</dd>`).join('')}</dl>`;
/**
 * The label is bare text in the same paragraph as the value; only the value has an element of its
 * own.
 */
const lines = (...pairs: Pair[]) =>
  pairs.map(([label, value]) => `<p>${label}: <b>${value}</b></p>`).join('');
/**
 * The value comes first and its label after it, so the text that precedes the second value is the
 * label of the first figure.
 */
const figures = (...pairs: Pair[]) =>
  pairs.map(([label, value]) => `<div><div class="value">${value}</div><div>${label}</div></div>`).join('');
/**
 * The heading is a row too: `tr:nth-child(3)` is the second of the given rows, and
 * `td:nth-child(3)` in it is the payment.
 */
const table = (...rows: string[][]) => {
  const toRow = (cells: readonly string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`;
  return `<table><tr><th>No</th><th>Who</th><th>Payment</th><th>Delivery</th></tr>${rows.map(toRow).join('')}</table>`;
};
/**
 * Each sign is split at its space, so a name must be a single word: `Bedrooms 2` gives the icon's
 * label `Bedrooms` and the visible count `2`. The name is never text on the page.
 */
const rooms = (...signs: string[]) =>
  signs
    .map(sign => sign.split(' '))
    .map(([name, count]) => `<p><i role="img" aria-label="${name}"></i><span>${count}</span></p>`)
    .join('');
/**
 * Name and value share one text node, as in `Severity: High`, so no element holds the value alone.
 */
const facts = (...texts: string[]) => `<ul>${texts.map(text => `<li>${text}</li>`).join('')}</ul>`;
const messages = (...texts: string[]) => texts.map(text => `<div class="message">${text}</div>`).join('');
/**
 * No text is marked as a label; what a span means follows only from its place and from the other
 * texts of its row.
 */
const entries = (...rows: string[][]) =>
  rows.map(texts => `<p>${texts.map(text => `<span>${text}</span>`).join('')}</p>`).join('');
/**
 * The first text becomes the bold name and the rest become `i`. Dropping a middle text moves the
 * later ones up: without `2 notes`, the first `i` of Plan is `2 Aug`, which must not be taken for
 * the count.
 */
const files = (...rows: string[][]) =>
  rows
    .map(([name, ...texts]) => `<li><b>${name}</b>${texts.map(text => `<i>${text}</i>`).join('')}</li>`)
    .join('');
/**
 * Two rows for each doctor, and the name cell spans both. The Friday row therefore has just two
 * cells of its own, and its hour is `td:nth-child(2)` although it stands in the third column. With
 * the heading as row 1, Cole's Friday is row 5 as the second doctor and row 7 as the third.
 */
const doctors = (...hours: Pair[]) => {
  const toLines = ([name, hours]: Pair) =>
    `<tr><td rowspan="2">${name}</td><td>Monday</td><td>8</td></tr><tr><td>Friday</td><td>${hours}</td></tr>`;
  return `<table><tr><th>Who</th><th>Day</th><th>From</th></tr>${hours.map(toLines).join('')}</table>`;
};
/**
 * The label `Town` is the same everywhere; only the heading, which stands outside the `dl`, tells
 * whose town it is.
 */
const addresses = (...towns: Pair[]) =>
  towns.map(([whose, town]) => `<h3>${whose}</h3><dl><dt>Town</dt><dd>${town}</dd></dl>`).join('');
/**
 * Every animal weighs `4 kg`, so label and value are alike in all entries and only the name in the
 * `li` tells them apart. Once Luna has gone, Kiki's equal weight must not be taken for hers.
 */
const animals = (...kinds: Pair[]) =>
  kinds
    .map(([name, kind]) => `<ul><li>${name}</li>${lines(['Kind', kind], ['Weight', '4 kg'])}</ul>`)
    .join('');
/**
 * The title is the text of a button in a header, not a heading, and the state is the last line of
 * the part below it.
 */
const panels = (...states: Pair[]) => {
  const toPanel = ([title, state]: Pair) =>
    `<div><header><button>${title}</button></header><div>${lines(['Due', '4 May'], ['State', state])}</div></div>`;
  return states.map(toPanel).join('');
};
/**
 * The count has no label. In its case Ann takes over both `See you` and `4` from Bob, so the name
 * alone leads to Bob's new count `7`.
 */
const chats = (...talks: string[][]) => {
  const toTalk = ([who, last, count]: string[]) =>
    `<div><b>${who}</b><div><span>${last}</span><i>${count}</i></div></div>`;
  return talks.map(toTalk).join('');
};
/**
 * A team's name stands over its entries, and an entry is a row of unlabelled texts. Both the entry
 * and the team can change their order or their members between two pages.
 */
const teams = (...all: [name: string, ...people: string[][]][]) => {
  const toEntry = (texts: string[]) =>
    `<div class="entry">${texts.map(text => `<div>${text}</div>`).join('')}</div>`;
  const toTeam = ([name, ...people]: (typeof all)[number]) =>
    `<div class="team"><h2>${name}</h2>${people.map(toEntry).join('')}</div>`;
  return all.map(toTeam).join('');
};
/**
 * The same markup as `teams`, laid side by side, so entries of different teams stand at the same
 * height without belonging to one row.
 */
const lanes = (...all: Parameters<typeof teams>) => `<div style="display: flex">${teams(...all)}</div>`;
/**
 * The article is the value of an input and no text of the row, so reading `textContent` of the
 * line gives the sum alone.
 */
const bill = (...articles: Pair[]) => {
  const toLine = ([name, sum]: Pair) => `<tr><td><input value="${name}"></td><td>${sum}</td></tr>`;
  return `<table><tr><th>Article</th><th>Sum</th></tr>${articles.map(toLine).join('')}</table>`;
};
const parcels = (...states: Pair[]) =>
  states.map(([name, state]) => `<section class="parcel"><h3>${name}</h3><p>${state}</p></section>`).join('');
/**
 * A sum is struck through if another follows it, so just the last one counts: `€ 40`, `€ 32` draws
 * the first with a line through it and the second without. A single sum is never struck.
 */
const prices = (...all: string[][]) =>
  all
    .map(([name, ...sums]) => {
      const toPrice = (sum: string, at: number) =>
        `<span class="price" ${sums[at + 1] ? 'style="text-decoration: line-through"' : ''}>${sum}</span>`;
      return `<div class="card"><h3>${name}</h3>${sums.map(toPrice).join(' ')}</div>`;
    })
    .join('');
/**
 * Only `Vegan` gets the additional class `tag-on`, so its class differs from that of the marks
 * beside it.
 */
const marks = (...texts: string[]) =>
  `<h1>Bread</h1><p>${texts.map(text => `<span class="tag${text === 'Vegan' ? ' tag-on' : ''}">${text}</span>`).join('')}</p>`;
/**
 * The link is the file's name and the size follows it. The size `120 KB` passes to `old.pdf` in
 * its case, and must not pull the name along.
 */
const papers = (...rows: Pair[]) =>
  `<ul>${rows.map(([name, size]) => `<li><a href="#">${name}</a> <i>${size}</i></li>`).join('')}</ul>`;
/**
 * A second field also brings a Help button, so the later step differs in its fields and in its
 * buttons. `needed` is declared further down, which works because nothing calls `wizard` before
 * the cases are built.
 */
const wizard = (step: string, ...fields: string[]) =>
  `<form><p>${step}</p>${needed(...fields)}<button>Pay</button>${fields[1] ? '<button type="button">Help</button>' : ''}</form>`;
/**
 * The spans are plain siblings and pairs exist only through the layout: two columns of `9em` put
 * the first and second text on one line, the third and fourth on the next.
 */
const grid = (...texts: string[]) =>
  `<div style="display: grid; grid-template-columns: 9em 9em">${texts.map(text => `<span>${text}</span>`).join('')}</div>`;
/**
 * The star becomes an element of its own, `<b>*</b>`, which the case can record. `replace` with a
 * string changes the first star only.
 */
const needed = (...names: string[]) =>
  names.map(name => `<label>${name.replace('*', '<b>*</b>')}<input></label>`).join('');
/**
 * The hint is a placeholder, not text, and an error paragraph is drawn only where a second string
 * is given. `['Phone']` yields a lone input.
 */
const hints = (...fields: string[][]) =>
  fields.map(([hint, error]) => `<input placeholder="${hint}">${error ? `<p>${error}</p>` : ''}`).join('');
/**
 * A row takes several pairs, so the value in the last cell belongs to the `th` right before it and
 * not to the first one of its row.
 */
const pairs = (...rows: Pair[][]) => {
  const toRow = (row: Pair[]) =>
    `<tr>${row.map(([label, value]) => `<th>${label}</th><td>${value}</td>`).join('')}</tr>`;
  return `<table>${rows.map(toRow).join('')}</table>`;
};
/**
 * Only the day is bold, so `b` asks for the date on which the first book is due. `V. Woolf` stays
 * while the title changes from `Waves` to `Years`; the author alone must not make it the same
 * book.
 */
const books = (...all: string[][]) =>
  all
    .map(([name, who, day]) => `<div><h3>${name}</h3><p>${who}</p><p class="due">Due <b>${day}</b></p></div>`)
    .join('');
/**
 * The initials stand before the name and change together with it: `PV` gives way to `OB`. Taken
 * for a label, they would make the new name a value of something else.
 */
const account = (name: string, letters: string, ...others: string[]) =>
  `<header><span class="face">${letters}</span><span class="me">${name}</span></header>${others.map(other => `<p><span>${other}</span></p>`).join('')}`;
/**
 * The text below the tabs is the same for any names, so an added tab is the only difference
 * between two pages.
 */
const tabs = (...names: string[]) =>
  `<div>${names.map(name => `<button role="tab">${name}</button>`).join('')}</div><div><p>Nothing to do today</p></div>`;
/**
 * Notices come between the list and the total, all with the class `n`. The first `p` of the page
 * is therefore the first notice, and another one before it moves it to `p:nth-of-type(2)`.
 */
const notices = (...texts: string[]) =>
  `<h1>Pay</h1><ul><li>Tent</li></ul>${texts.map(text => `<p class="n">${text}</p>`).join('')}<p>Total 12</p>`;
/**
 * Number, name, payment and delivery. Ann and Bob agree in the last two, so only the first two
 * cells tell their rows apart.
 */
const [ann, bob, cid] = [
  ['1', 'Ann', 'Paid', 'Open'],
  ['2', 'Bob', 'Paid', 'Open'],
  ['3', 'Cid', 'Open', 'Open'],
];

/** `then`: where the value stands now; none where what it was the value of has gone. */
const cases: [name: string, before: string, after: string, query: string, then?: string | null][] = [
  [
    'another thing says it now',
    list(['Status', 'Paid'], ['Delivery', 'Open']),
    list(['Status', 'Open'], ['Delivery', 'Paid']),
    'dd',
  ],
  [
    'it stands elsewhere',
    list(['Status', 'Paid'], ['Sum', '4']),
    list(['Deposit', 'Paid'], ['Status', 'Open'], ['Sum', '4']),
    'dd',
    'dd:nth-of-type(2)',
  ],
  [
    'it has gone',
    list(['Status', 'Paid'], ['Deposit', 'None'], ['Sum', '4']),
    list(['Deposit', 'Paid'], ['Sum', '4']),
    'dd',
    null,
  ],
  [
    'sums below each other',
    lines(['Net', '10.00'], ['Total', '12.00']),
    lines(['Net', '12.00'], ['Total', '14.40']),
    'p:last-child b',
  ],
  [
    'its label stands below it',
    figures(['Returns', '3'], ['Open', '7']),
    figures(['Returns', '7'], ['Open', '3']),
    '.value',
  ],
  [
    'another column says it',
    table(ann, bob, cid),
    table(ann, ['2', 'Bob', 'Open', 'Paid'], cid),
    'tr:nth-child(3) td:nth-child(3)',
  ],
  [
    'its row has moved',
    table(ann, bob, cid),
    table(cid, ann, ['2', 'Bob', 'Lost', 'Open']),
    'tr:nth-child(3) td:nth-child(3)',
    'tr:nth-child(4) td:nth-child(3)',
  ],
  ['its row has gone', table(ann, bob, cid), table(ann, cid), 'tr:nth-child(3) td:nth-child(3)', null],
  [
    'a number that is drawn anew',
    '<p>Your order is <b>AB-1044-X</b>.</p>',
    '<p>Your order is <b>ZK-2210-Q</b>.</p>',
    'b',
  ],
  ['the title of a page', '<h1>Edit profile</h1><p>Kay</p>', '<h1>Profile saved</h1><p>Kay</p>', 'h1'],
  [
    'what only an icon names',
    rooms('Bedrooms 2', 'Bathrooms 1', 'Parking 2'),
    rooms('Parking 2', 'Bedrooms 1', 'Bathrooms 2'),
    'span',
    'p:nth-child(2) span',
  ],
  [
    'a name in the same text',
    facts('Severity: High', 'Priority: Low'),
    facts('Priority: High', 'Severity: Low'),
    'li',
    'li:nth-child(2)',
  ],
  [
    'a cell spans its line and others',
    doctors(['Abel', '9'], ['Cole', '14']),
    doctors(['Abel', '14'], ['Eder', '14'], ['Cole', '15']),
    'tr:nth-child(5) td:nth-child(2)',
    'tr:nth-child(7) td:nth-child(2)',
  ],
  [
    'the heading over it has gone',
    addresses(['Billing', 'Bonn'], ['Delivery', 'Ulm']),
    addresses(['Billing', 'Ulm']),
    'dl:last-child dd',
    null,
  ],
  [
    'its part is opened by its title',
    panels(['Loan', 'Open'], ['Lease', 'Signed']),
    panels(['Loan', 'Signed'], ['Fee', 'Signed'], ['Lease', 'Ended']),
    'body > div:last-child p:last-child b',
  ],
  [
    'what stood beside it is said by another',
    chats(['Ann', 'Hello', '2'], ['Bob', 'See you', '4']),
    chats(['Bob', 'Really', '7'], ['Ann', 'See you', '4']),
    'body > div:last-child i',
    'i',
  ],
  [
    'another entry is of its kind',
    animals(['Luna', 'Cat'], ['Bruno', 'Dog']),
    animals(['Kiki', 'Cat'], ['Bruno', 'Dog']),
    'p:last-child b',
    null,
  ],
  [
    'its time has changed',
    entries(['10:20', 'KN 88', 'Gate 3'], ['10:45', 'VX 5', 'Gate 7']),
    entries(['10:45', 'VX 5', 'Gate 3'], ['11:10', 'KN 88', 'Gate 9']),
    'span:last-child',
    'p:last-child span:last-child',
  ],
  [
    'a message has gone, and an entry says it',
    `<div class="message">Sent</div>${table(ann, bob)}`,
    table(ann, ['2', 'Bob', 'Paid', 'Sent']),
    '.message',
    null,
  ],
  [
    'the last text of its row has gone',
    entries(['12', 'Ann', 'Late'], ['14', 'Bob', 'Late']),
    entries(['12', 'Ann'], ['14', 'Bob', 'Late']),
    'span:last-child',
    null,
  ],
  [
    'only a number names its row',
    entries(['5015', 'Sent'], ['5016', 'Open']),
    entries(['5014', 'Sent'], ['5015', 'Lost'], ['5016', 'Sent']),
    'span:last-child',
    'p:nth-child(2) span:last-child',
  ],
  [
    'a size is called as many as there are of another',
    entries(['38', '9'], ['39', '22'], ['40', '31']),
    entries(['38', '22'], ['39', '17'], ['40', '39']),
    'p:nth-child(2) span:last-child',
  ],
  [
    'its card went to another lane',
    lanes(['New', ['Roof', 'Tom', '3 days'], ['Wall', 'Pia', '1 day']], ['Done', ['Door', 'Tom', '2 days']]),
    lanes(['New', ['Wall', 'Pia', '3 days']], ['Done', ['Door', 'Tom', '3 days'], ['Roof', 'Jan', '5 days']]),
    '.entry > :last-child',
    '.team:last-child .entry:last-child > :last-child',
  ],
  [
    'each team has as many people',
    teams(
      ['Early', ['Ann', 'Cook', 'Ill'], ['Bob', 'Cook', 'In']],
      ['Late', ['Cid', 'Cook', 'In'], ['Eve', 'Cook', 'In']],
    ),
    teams(
      ['Early', ['Bob', 'Cook', 'Ill'], ['Ann', 'Cook', 'In']],
      ['Late', ['Cid', 'Cook', 'Ill'], ['Eve', 'Cook', 'In']],
    ),
    '.entry > :last-child',
    '.entry:last-child > :last-child',
  ],
  [
    'a text in the middle of its row has gone',
    files(['Plan', '2 notes', '2 Aug'], ['Offer', '1 note', '4 Aug']),
    files(['Plan', '2 Aug'], ['Offer', '2 notes', '4 Aug']),
    'i',
    null,
  ],
  [
    'its article is written in a field',
    bill(['Oak', '12.00'], ['Tin', '8.00'], ['Ink', '5.00']),
    bill(['Tin', '9.00'], ['Oak', '8.00'], ['Ink', '12.00']),
    'td:last-child',
    'tr:nth-child(3) td:last-child',
  ],
  [
    'the line whose article was written in a field has gone',
    bill(['Oak', '12.00'], ['Tin', '8.00'], ['Ink', '5.00']),
    bill(['Tin', '12.00'], ['Ink', '5.00']),
    'td:last-child',
    null,
  ],
  [
    'it has company by now',
    parcels(['Oak board', 'Sent']),
    parcels(['Blue lamp', 'Sent'], ['Oak board', 'Lost']),
    'p',
    '.parcel:last-child p',
  ],
  [
    'it is the only one left',
    parcels(['Blue lamp', 'Open'], ['Oak board', 'Sent']),
    parcels(['Oak board', 'Lost']),
    '.parcel:last-child p',
  ],
  ['one digit is another one', lines(['Backup', '12 May']), lines(['Backup', '13 May']), 'b'],
  [
    'what it cost before stands beside it',
    prices(['Lamp', '€ 40'], ['Chair', '€ 70']),
    prices(['Chair', '€ 70'], ['Lamp', '€ 40', '€ 32']),
    '.price',
    '.card:last-child .price:last-child',
  ],
  [
    'its price from before has gone',
    '<h1>Lamp</h1><b class="price old">€ 40</b> <b class="price">€ 32</b>',
    '<h1>Lamp</h1><b class="price">€ 40</b>',
    'b',
    null,
  ],
  [
    'its class is a word of it',
    '<h1>Lamp</h1><p class="stock in">In stock</p>',
    '<h1>Lamp</h1><p class="stock out">Sold out</p>',
    'p',
  ],
  [
    'a grid has no rows',
    grid('Host', 'a.io', 'Port', '80'),
    grid('Port', '443', 'Host', 'b.io'),
    'span:nth-child(2)',
    'span:last-child',
  ],
  [
    'its label says more by now',
    list(['Phone', '555'], ['Fax', '777']),
    list(['Phone number', '555'], ['Fax', '777']),
    'dd',
  ],
  ['a star has gone to another field', needed('Name*', 'Fax'), needed('Name', 'Fax*'), 'b', null],
  [
    'the field above it has only a hint',
    hints(['Email', 'Required'], ['Phone']),
    hints(['Email'], ['Phone', 'Required']),
    'p',
    null,
  ],
  [
    'two of them stand in each line',
    pairs(
      [
        ['Payment', 'Paid'],
        ['Delivery', 'Open'],
      ],
      [
        ['Carrier', 'DHL'],
        ['Gift', 'No'],
      ],
    ),
    pairs(
      [
        ['Note', 'Open'],
        ['Payment', 'Paid'],
      ],
      [
        ['Delivery', 'Lost'],
        ['Carrier', 'DHL'],
      ],
    ),
    'td:last-child',
    'tr:last-child td',
  ],
  [
    'a title is no value of the state below it',
    parcels(['Order 71', 'Paid'], ['Order 72', 'Open']),
    parcels(['Order 72', 'Paid'], ['Order 71', 'Open']),
    'h3',
    '.parcel:last-child h3',
  ],
  ['nothing but its numbers', grid('Line 4, column 12', 'UTF-8'), grid('Line 9, column 1', 'UTF-8'), 'span'],
  [
    'more marks stand beside it',
    marks('Fresh', 'Vegan'),
    marks('Fresh', 'New', 'Rye', 'Vegan'),
    'span:last-child',
    'span:last-child',
  ],
  [
    'a file is not that of its size',
    papers(['cv.pdf', '120 KB']),
    papers(['old.pdf', '120 KB'], ['cv.pdf', '131 KB']),
    'a',
    'li:last-child a',
  ],
  ['a field below it is no label', wizard('Step 2 of 4', 'Town'), wizard('Step 3 of 4', 'Card', 'Name'), 'p'],
  ['a field above a button is no label', wizard('1', 'Town'), wizard('2', 'Card', 'Name'), 'button'],
  [
    'who wrote a book is not its title',
    books(['Waves', 'V. Woolf', '12 June'], ['Howards End', 'E. Forster', '19 June']),
    books(['Years', 'V. Woolf', '26 June'], ['Howards End', 'E. Forster', '19 June']),
    'b',
    null,
  ],
  [
    'initials are no label',
    account('Petra Vance', 'PV', 'Owen Bright'),
    account('Owen Bright', 'OB', 'Petra Vance'),
    '.me',
  ],
  ['a tab is no label', tabs('Mine', 'Team'), tabs('Mine', 'Team', 'Shared'), 'p'],
  [
    'another notice has come before it',
    notices('Code SPRING applied'),
    notices('Free delivery applied', 'Code SPRING applied'),
    'p',
    'p:nth-of-type(2)',
  ],
  [
    'a heading is not called by a count below it',
    parcels(['Income', '41 people gave'], ['Volunteers', '38 people helped us']),
    parcels(
      ['Income', '44 people gave'],
      ['Donors', '12 people gave'],
      ['Volunteers', '45 people helped us'],
    ),
    '.parcel:last-child h3',
    '.parcel:last-child h3',
  ],
  [
    'an entry is known by its words',
    messages('Loading', 'Saved'),
    messages('Loading', 'Sending', 'Saved'),
    '.message:nth-child(2)',
    '.message:nth-child(3)',
  ],
];

test.each(cases)(
  'A value that is asked for is that of the same thing: %s',
  async (_name, before, after, query, then = query) => {
    document.body.innerHTML = before;
    // `querySelector` takes the first match, so a plain query such as `dd` means the first value
    // of the page.
    const recorded = document.querySelector(query)!;
    const descriptor = record(recorded);
    // On the unchanged page the answer has to be the very element that was recorded; otherwise the
    // case would prove nothing about the change.
    expect((await ask('value', descriptor)).foundElement).toBe(recorded);
    // Replaces all elements. `recorded` is detached from here on and serves only for its text.
    document.body.innerHTML = after;
    // The default for `then` fills in for undefined alone, so a case without a fifth entry uses
    // `query` again, while null stays null and means that nothing may be found.
    const value = then === null ? undefined : document.querySelector(then)!;
    const found = await ask('value', descriptor, value ? undefined : briefMs);
    expect(found.foundElement).toBe(value);
    // A changed value is no heal, and neither is an empty answer.
    expect(found.isHeal).toBe(false);
    // Compares the old text with the text at the expected place. `12 May` that became `13 May` is
    // not there any more; `Vegan` that only moved is. Without an expected element the left side is
    // undefined, which equals no text.
    const isThere = value?.textContent === recorded.textContent;
    expect((await ask('presence', descriptor, isThere ? undefined : briefMs)).success).toBe(isThere);
  },
);

// The counterpart to the cases above: here the element has an id that names what it is, so the
// question for presence succeeds in spite of the new text and reports the change through `isHeal`.
test('A text that its id gives away is told as changed when it says something else', async () => {
  document.body.innerHTML = '<p>Status: <b id="status">Paid</b></p>';
  const descriptor = record(document.querySelector('b')!);
  // Only the text is exchanged; the element, its id and the label before it remain.
  document.querySelector('b')!.textContent = 'Open';
  expect(await ask('presence', descriptor)).toMatchObject({ success: true, isHeal: true });
});

test('A value in a web component', async () => {
  document.body.innerHTML = '<div></div>';
  // Queries on the document do not reach into a shadow root, so the test keeps `root` and searches
  // from there.
  const root = document.querySelector('div')!.attachShadow({ mode: 'open' });
  root.innerHTML = list(['Status', 'Paid'], ['Delivery', 'Open']);
  const descriptor = record(root.querySelector('dd')!);
  root.innerHTML = list(['Status', 'Open'], ['Delivery', 'Paid']);
  expect((await ask('value', descriptor)).foundElement).toBe(root.querySelector('dd'));
  // `Paid` is still on the page, but Delivery says it now, so the recorded status is no longer
  // present.
  expect((await ask('presence', descriptor, briefMs)).success).toBe(false);
});

type Component = (...texts: string[]) => string;
/**
 * `inner` goes into the shadow root, `light` stays outside it as children of the tag, which slots
 * can show. The template becomes a shadow root only if the parser is told to allow that.
 */
const component = (tag: string, inner: string, light = '') =>
  `<${tag}><template shadowrootmode="open">${inner}</template>${light}</${tag}>`;
/**
 * The shapes differ in where the border of a component runs between name and value. In the first,
 * every card repeats the id `state`, which is valid because each shadow root has ids of its own,
 * but it cannot tell the cards apart.
 */
const components: [name: string, toRow: Component][] = [
  ['each card is one', (name, value) => component('x-card', `<h3>${name}</h3><b id="state">${value}</b>`)],
  [
    'one in another',
    (name, value) => component('x-card', `<h3>${name}</h3>${component('x-chip', `<b>${value}</b>`)}`),
  ],
  ['its label stands outside', (name, value) => `<p>${name} ${component('x-chip', `<b>${value}</b>`)}</p>`],
  [
    'both are given to it',
    (name, value) =>
      component('x-row', '<slot name="of"></slot> <slot></slot>', `<i slot="of">${name}</i><b>${value}</b>`),
  ],
];

test.each(components)('A value in web components: %s', async (_name, toRow) => {
  // `setHTMLUnsafe` turns the templates into shadow roots; with `innerHTML` they would stay inert
  // templates and `valuesIn` would find nothing inside them.
  const show = (...rows: [string, string][]) =>
    document.body.setHTMLUnsafe(rows.map(row => toRow(...row)).join(''));
  // Collects the `b` elements in page order and steps into each open shadow root it meets, at any
  // depth. Elements that are neither a `b` nor a host add nothing.
  const valuesIn = (part: ParentNode): Element[] =>
    Array.from(part.querySelectorAll('*')).flatMap(each =>
      each.localName === 'b' ? each : each.shadowRoot ? valuesIn(each.shadowRoot) : [],
    );
  show(['Delivery', 'Open'], ['Payment', 'Paid']);
  const descriptor = record(valuesIn(document)[1]!);
  // Payment moves from second to first and says `Late`, while Return now has the recorded `Paid`.
  // The value must come from Payment, at index 0, and the presence of `Paid` must fail.
  show(['Payment', 'Late'], ['Return', 'Paid'], ['Delivery', 'Open']);
  expect((await ask('value', descriptor)).foundElement).toBe(valuesIn(document)[0]);
  expect((await ask('presence', descriptor, briefMs)).success).toBe(false);
  // Payment has gone altogether, and the remaining row says its old text. Delivery's value must
  // not stand in for it.
  show(['Delivery', 'Paid']);
  expect((await ask('value', descriptor, briefMs)).success).toBe(false);
});

// Unlike the `status` text above, a message is what it says: the same id and role do not keep it
// present, not even when the new text contains the old word.
test('A message that says another thing is another one, though it has its id', async () => {
  const showMessage = (text: string) => {
    document.body.innerHTML = `<p id="toast" role="status">${text}</p>`;
    return document.querySelector('p')!;
  };
  const descriptor = record(showMessage('Saved'));
  showMessage('Not saved');
  expect((await ask('presence', descriptor, briefMs)).success).toBe(false);
});

test('A button is there, wherever it stands among others', async () => {
  const showButtons = (...names: string[]) => {
    // The class contains the number of buttons, so it turns from `x2` into `x3` and helps as
    // little as the position does: `Pay` goes from first to last.
    document.body.innerHTML = names.map(name => `<button class="x${names.length}">${name}</button>`).join('');
  };
  showButtons('Pay', 'Back');
  const descriptor = record(document.querySelector('button')!);
  showButtons('Help', 'Back', 'Pay');
  expect((await ask('presence', descriptor)).foundElement?.textContent).toBe('Pay');
});

test('A value that the page is still about to show is waited for', async () => {
  document.body.innerHTML = list(['Status', 'Paid']);
  const descriptor = record(document.querySelector('dd')!);
  document.body.innerHTML = list(['Status', 'Loading']);
  // The question is asked while the page still says `Loading`. The `dd` itself stays and only its
  // content changes after 100 ms, so an answer given at once would carry the wrong text.
  setTimeout(() => document.querySelector('dd')!.replaceChildren('Open'), 100);
  expect((await ask('value', descriptor)).foundSelector?.text).toBe('Open');
});
