/*
 * Each test records an element on a small page built in the document body, then asks findUnchanged
 * for it. The first tests expect that very element back, even where neighbours carry the same text
 * or where a part of it has been hidden since. The last table swaps the page between recording and
 * search and expects undefined, which leaves the element to the strategies.
 */
import { afterEach, expect, test } from 'vitest';
import { record } from '../testing/record-and-replay.ts';
import { findUnchanged } from './unchanged-element.ts';

afterEach(() => document.body.replaceChildren());

/**
 * With no id the attribute is left out altogether. As all the buttons say Edit, only the name
 * beside one, or its id, tells it from the others.
 */
const row = (name: string, id = '') => `<li>${name} <button ${id && `id="${id}"`}>Edit</button></li>`;
const list = (...rows: string[]) => `<ul>${rows.join('')}</ul>`;

test.each([
  ['the only one of its name', '<p><button class="a">Save</button></p>', 'button'],
  ['one that has an id', list(row('Ann', 'ann'), row('Bob', 'bob'), row('Cem', 'cem')), '#bob'],
  ['one in a box that says the same', '<div><div>Novel</div></div>', 'div div'],
  ['one in a row', list(row('Ann'), row('Bob'), row('Cem')), 'li + li button'],
])('%s is found the short way', (_name, html, query) => {
  document.body.innerHTML = html;
  const element = document.querySelector(query)!;
  const result = findUnchanged(record(element));
  expect(result).toMatchObject({ success: true, isHeal: false, isUpdate: false });
  // Success alone would not do: in a list, a neighbour with the same text could have been
  // returned.
  expect(result?.foundElement).toBe(element);
});

test('an element that was recorded with what only the pointer shows in it is found the short way', () => {
  document.body.innerHTML = '<p><a>Sales <i>¶</i></a> <a>Stock <i hidden>¶</i></a></p>';
  const [link, sign] = [document.querySelector('a')!, document.querySelector('i')!];
  const descriptor = record(link);
  // Hidden only after recording, so the recorded text holds a sign that the page no longer shows.
  sign.hidden = true;
  expect(findUnchanged(descriptor)?.foundElement).toBe(link);
  // Now the link's own word differs as well, which the hidden sign cannot account for.
  link.firstChild!.nodeValue = 'Sale ';
  expect(findUnchanged(descriptor)).toBeUndefined();
});

test.each([
  ['its name', '<button>Save</button>', '<button>Send</button>'],
  ['another one of its name', '<button>Save</button>', '<button>Save</button><button>Save</button>'],
  ['another one with a hyphen', '<button>E-mail</button>', '<button>E-mail</button><button>E-mail</button>'],
  [
    'another one in capitals',
    '<button>Strasse</button>',
    '<button>Strasse</button><button style="text-transform: uppercase">Straße</button>',
  ],
  [
    'another one with a picture',
    '<button>Print</button>',
    '<button>Print</button><button><img alt="Print"></button>',
  ],
  [
    'another icon of its name',
    '<button aria-label="Öffnen">▸</button>',
    '<button aria-label="Öffnen">▸</button><button aria-label="Öffnen">▸</button>',
  ],
  ['the tooltip of an icon', '<button title="Edit">✎</button>', '<button title="Delete">✎</button>'],
  ['what hides it', '<button>Save</button>', '<button style="display: none">Save</button>'],
  ['its row', list(row('Bob'), row('Ann'), row('Cem')), list(row('Cem'), row('Ann'), row('Bob'))],
])('%s is new: the strategies have to look', (_name, before, after) => {
  document.body.innerHTML = before;
  const descriptor = record(document.querySelector('button')!);
  // All nodes are replaced, so nothing can be found by identity. In the row case, the recorded
  // place still holds an Edit button, but it now belongs to Cem instead of Bob.
  document.body.innerHTML = after;
  expect(findUnchanged(descriptor)).toBeUndefined();
});
