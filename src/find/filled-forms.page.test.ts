/*
 * Checks that a field is found again by what stands around it, however its value has changed. A
 * case draws a page, records one field with `record`, draws the page anew and expects `replay` to
 * return the node of the new drawing. By then the recorded node has left the document, so the
 * descriptor alone carries over what is known of it. Recording must therefore come before the
 * second drawing.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { ask, record, replay } from './testing/record-and-replay.ts';

afterEach(() => document.body.replaceChildren());

type Field = [name: string, value: string];

/** As different makers write a field; `value` is written by a server, or kept there by a framework. */
const ways: Record<string, (field: Field) => string> = {
  'a label for it': ([name, value]) =>
    `<p><label for="${name}">${name}</label> <input id="${name}" class="it" value="${value}"></p>`,
  'a label around it': ([name, value]) => `<label>${name} <input class="it" value="${value}"></label>`,
  'a name that is read out': ([name, value]) =>
    `<div><input class="it" aria-label="${name}" value="${value}"></div>`,
  'a hint': ([name, value]) => `<input class="it" placeholder="${name}" value="${value}">`,
  'a text before it': ([name, value]) => `<p>${name}: <input class="it" value="${value}"></p>`,
  'a line of a list': ([name, value]) =>
    `<li class="form-row"><label>${name}</label><input class="it" value="${value}"></li>`,
  'an editor': ([name, value]) =>
    `<div class="field"><span>${name}</span><div class="it editor" contenteditable style="min-height: 1em">${value}</div></div>`,
  'a button that opens a list': ([name, value]) =>
    `<div><span>${name}</span><button class="it" role="combobox">${value || 'Choose'}</button></div>`,
  'a choice beside its field': ([name, value]) =>
    `<div><label for="${name}">${name}</label><div><b>${value}</b><input id="${name}" class="it" role="combobox"></div></div>`,
};
/**
 * Each box gets the finished markup of all three fields. With `a line of a list` in `a row`, the
 * class `form-row` stands on two levels, on the box and on each field.
 */
const around: Record<string, (fields: string) => string> = {
  'a form': fields => `<form>${fields}<button>Save</button></form>`,
  'a box of the page': fields => `<div class="card">${fields}<button>Save</button></div>`,
  'a row': fields => `<div class="form-row" style="display: flex">${fields}</div>`,
};

/**
 * Draws three fields and returns the middle one, so that a field built alike stands on either
 * side. This counts on each way putting the class `it` on exactly one element per field: a way
 * with none or two would shift index 1 to another field. `values` needs one entry for each name.
 */
const show = (draw: (field: Field) => string, box: (fields: string) => string, values: readonly string[]) => {
  const names = ['First name', 'Last name', 'Town'];
  document.body.innerHTML = `<h1>Profile</h1>${box(names.map((name, at) => draw([name, values[at]!])).join(''))}`;
  return document.querySelectorAll('.it')[1]!;
};

const ann = ['Ann', 'Lee', 'York'];
/**
 * Only the middle value belongs to the field that is looked for. In the last case it was recorded
 * with `Lee` and now holds `Ann`, while `Lee` stands in the first field: a search that went by the
 * value would take that one.
 */
const records: [change: string, before: readonly string[], after: readonly string[]][] = [
  ['that of somebody else', ann, ['Raj', 'Patel', 'Hull']],
  ['nothing', ann, ['', '', '']],
  ['something for the first time', ['', '', ''], ann],
  ['what stood in the field before it', ann, ['Lee', 'Ann', 'York']],
];

// Nine ways with four records give 36 tests, and each goes through the three boxes. The name of
// the box is passed to `expect`, as the title of a failed test doesn't tell it.
describe.each(Object.keys(ways))('A field is the same whatever is written in it: %s', way => {
  test.each(records)('%s', async (_change, before, after) => {
    for (const [name, box] of Object.entries(around)) {
      const descriptor = record(show(ways[way]!, box, before));
      const field = show(ways[way]!, box, after);
      expect((await replay(descriptor)).foundElement, name).toBe(field);
      expect((await ask('value', descriptor)).foundElement, name).toBe(field);
    }
  });
});

test('What an open list offers names no field, as that is another thing with each letter', () => {
  const readRow = (entries: string[]) => {
    const options = entries.map(entry => `<div role="option">${entry}</div>`);
    document.body.innerHTML = `<form><div><label>Purpose</label><input></div><div><label>Destination</label>
      <div role="combobox"><div tabindex="0"><select hidden></select><div></div></div>
        <div><input class="search" aria-label="false" placeholder="Type to search"><div role="listbox">${options.join('')}</div></div></div>
      <input aria-label="autocomplete"></div></form>`;
    // Just the properties that tell of the surroundings are compared.
    const { own_row, row_linkage, lone_row, stands_by } = record(document.querySelector('.search')!).selector;
    return { own_row, row_linkage, lone_row, stands_by };
  };
  // The lists differ in their number of entries as well as in their words, so neither may leave a
  // mark on what is recorded.
  expect(readRow(['No results found'])).toEqual(readRow(['Antwerp', 'Barcelona']));
});

// The third id is that of the recorded line. `ekxqzab` is the one without a digit, and in the
// second case the id of six characters falls to a neighbour.
test.each([
  ['as long', ['ecm9487', 'e29d7ol', 'es2jf2u'], ['eihn6f1', 'elx87lj', 'er8ej2o']],
  ['shorter', ['ecm9487', 'e29d7ol', 'es2jf2u'], ['eqjc1xz', 'eqnupi', 'e5qnupi']],
  ['without a digit by chance', ['ecm9487', 'e29d7ol', 'ekxqzab'], ['e9hn6fq', 'elx87lj', 'er8ej2o']],
])('The empty line of a table is found whose ids are drawn anew: %s', async (_kind, before, after) => {
  // Between two drawings the ids alone change: the third line keeps its name `costs[2][what]`, its
  // empty value and its place.
  const show = (ids: string[]) => {
    const lines = ids.map((id, at) => {
      const value = ['Hotel', 'Ticket', ''][at];
      return `<tr><td><input id="${id}-what" name="costs[${at}][what]" value="${value}"></td><td><button>✕</button></td></tr>`;
    });
    document.body.innerHTML = `<h1>Journey</h1><table><tr><th>What</th><th>Remove</th></tr>${lines.join('')}</table><button>Add a cost</button>`;
    return document.querySelectorAll('input')[2]!;
  };
  const step = record(show(before));
  const now = show(after);
  expect((await replay(step)).foundElement).toBe(now);
});
