import { afterEach, describe, expect, test } from 'vitest';
import { record, replay } from './testing/record-and-replay.ts';

afterEach(() => document.body.replaceChildren());

/** "…" is what the data says, `it` marks the element. */
async function find(html: string, before: string, after: string) {
  const show = (data: string) => {
    document.body.innerHTML = `<header><a href="/">Start</a></header><main>${html.replaceAll('…', data)}</main>`;
    const it = document.querySelector('[it]')!;
    it.removeAttribute('it');
    return it;
  };
  const descriptor = record(show(before));
  const expected = show(after);
  return { foundElement: (await replay(descriptor)).foundElement, expected };
}

type Case = [page: string, html: string, before: string, after: string];

describe('The only row of a list is not taken for another one:', () => {
  const cases: Case[] = [
    [
      'a key',
      '<div class="api-keys"><div class="api-key"><code>…</code><button it>Test</button></div></div>',
      'ci-server',
      'laptop',
    ],
    [
      'a coupon below the title of the cart',
      '<div><h2>Total</h2><p><span>Code …</span> <button it>Remove</button></p></div>',
      'SPRING',
      'WELCOME',
    ],
    [
      'a credit card',
      '<div><div class="pm"><span>Visa</span> <span>•••• …</span> <button it>Delete</button></div></div>',
      '4242',
      '0341',
    ],
    [
      'a person in a table without a separate head',
      '<table><tr><th>Name</th><th></th></tr><tr><td>…</td><td><button it>Edit</button></td></tr></table>',
      'Ann Bell',
      'Hugo Weiss',
    ],
    [
      'an order that only its number names',
      '<div class="orders"><div class="order">#… <button it>Pack</button></div></div>',
      '10481',
      '10977',
    ],
    [
      'a file between links',
      '<ul><li><span>…</span> <a href="#">View</a> <a href="#" it>Share</a></li></ul>',
      'offer.pdf',
      'photo.png',
    ],
  ];
  test.each(cases)('%s', async (_page, html, before, after) => {
    expect((await find(html, before, after)).foundElement).toBeUndefined();
    const same = await find(html, before, before);
    expect(same.foundElement).toBe(same.expected);
  });
});

describe('What is no list is found whatever it is about:', () => {
  const cases: Case[] = [
    ['a product', '<h1>…</h1><p>€ 79</p><button it>Add to cart</button>', 'Oak shelf', 'Pine table'],
    [
      'a question before something is deleted',
      '<div role="dialog"><h2>Delete …?</h2><button it>Delete</button></div>',
      'user 1204',
      'user 1377',
    ],
    [
      'what was done last',
      '<div role="status"><span>… was deleted</span> <button it>Undo</button></div>',
      'Kay',
      'Hugo',
    ],
    ['who is logged in', '<div><b>…</b> <button it>Log out</button></div>', 'Ann Bell', 'Hugo Weiss'],
    [
      'a step of several',
      '<section><h2>…</h2><button>Back</button><button it>Next</button></section>',
      'Your address',
      'Your wishes',
    ],
    [
      'a form',
      '<form><h2>…</h2><input><button type="button" it>Cancel</button></form>',
      'Ann Bell',
      'Hugo Weiss',
    ],
  ];
  test.each(cases)('%s', async (_page, html, before, after) => {
    const { foundElement, expected } = await find(html, before, after);
    expect(foundElement).toBe(expected);
  });
});
