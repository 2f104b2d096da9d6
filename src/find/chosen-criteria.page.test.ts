import { expect, test } from 'vitest';
import { type FindDescriptor, PropertyComparator } from '../model/page/index.ts';
import { createFindOneSelector, Logger, toFindOneDescriptor } from './index.ts';
import { replay } from './testing/record-and-replay.ts';

type Order = [number: number, customer: string];
const pages = {
  rows: (orders: Order[]) => {
    const toRow = ([number, customer]: Order) =>
      `<tr><td>${number}</td><td>${customer}</td><td><button>Ship</button></td></tr>`;
    return `<table><tbody>${orders.map(toRow).join('')}</tbody></table>`;
  },
  cards: (orders: Order[]) => {
    const toCard = ([number, customer]: Order) =>
      `<div class="card"><div><b>${customer}</b> <i>${number}</i></div><div><button>Ship</button></div></div>`;
    return `<div class="all"><div class="grid">${orders.map(toCard).join('')}</div></div>`;
  },
  buttons: (orders: Order[]) =>
    orders.map(([number, customer]) => `<button>Ship ${customer} ${number}</button>`).join(''),
};

const buttonOf = (number: number) =>
  [...document.querySelectorAll('button')].find(button =>
    (button.closest('tr, .card') ?? button).textContent.includes(String(number)),
  )!;

/** In each kind of page, as somebody who picks the button of an order and asks for one of Piotr. */
function pick(number: number): FindDescriptor {
  const search = createFindOneSelector(buttonOf(number), new Logger(), undefined, undefined, undefined, true);
  const { chosenElementSelectorCandidate: own, chosenGroupSelectorCandidate: group = own } = search;
  const descriptor: FindDescriptor = toFindOneDescriptor(structuredClone(group.selector));
  const text = { intended: true, comparator: PropertyComparator.CONTAINS, value: 'Piotr' };
  const chosen = descriptor.auxiliaryDescriptors?.[0] ?? descriptor;
  chosen.configuration = { propertyPreferences: { text } };
  return descriptor;
}

const recorded: Order[] = [
  [11, 'Marta'],
  [12, 'Bram'],
  [15, 'Piotr'],
  [16, 'Nora'],
];

test.each<[string, Order[], number, object | undefined]>([
  [
    'the recorded one, though it stands elsewhere',
    [
      [17, 'Aiko'],
      [18, 'Nora'],
      [19, 'Piotr'],
      [15, 'Piotr'],
    ],
    15,
    undefined,
  ],
  [
    'one of two that are both new, which is told',
    [
      [21, 'Piotr'],
      [22, 'Aiko'],
      [23, 'Bram'],
      [24, 'Nora'],
      [25, 'Piotr'],
    ],
    21,
    { count: 2, position: 1 },
  ],
  [
    'the only one, whatever stands in the old place',
    [
      [31, 'Piotr'],
      [32, 'Aiko'],
      [33, 'Bram'],
      [34, 'Nora'],
    ],
    31,
    undefined,
  ],
])('Of all that the user may mean, a step takes %s', async (_, orders, wanted, alike) => {
  for (const page of Object.values(pages)) {
    document.body.innerHTML = page(recorded);
    const descriptor = pick(15);
    document.body.innerHTML = page(orders);
    const result = await replay(descriptor);
    expect(result).toMatchObject({ foundElement: buttonOf(wanted), isHeal: false });
    expect(result.alike).toEqual(alike);
  }
});
