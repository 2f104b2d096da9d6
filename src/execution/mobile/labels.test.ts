import { expect, test } from 'vitest';
import { createLabelReader } from './labels.ts';
import { parsePageSource } from './page-source.ts';
import { createRowReader } from './rows.ts';

/** Line by line: an empty one stands for a gap, and what begins with "#" is written larger. */
function draw(lines: readonly string[]) {
  let top = 0;
  const texts = lines.flatMap(line => {
    const height = line.startsWith('#') ? 30 : 20;
    const y = top;
    top += line ? height + 2 : 15;
    return line.split(' | ').flatMap((text, at) => {
      const bounds = `[${at * 100},${y}][${at * 100 + 90},${y + height}]`;
      return text ? `<a.TextView text="${text.replace('#', '')}" bounds="${bounds}"/>` : [];
    });
  });
  return parsePageSource(`<hierarchy><a.View bounds="[0,0][400,900]">${texts.join('')}</a.View></hierarchy>`);
}

test.each<[string, string[], string, object | undefined]>([
  ['on one line', ['Status | Paid', 'Deposit | Open'], 'Open', { text: 'Deposit' }],
  ['of what words of a state name', ['Payment | Paid', 'Delivery | Open'], 'Open', { text: 'Delivery' }],
  ['each under its label', ['Name', 'Ann', '', 'Host', 'Bob', '', 'City', 'York'], 'York', { text: 'City' }],
  ['larger than its label', ['#Thank you', '', 'Order', '#AB-1044-X'], 'AB-1044-X', { text: 'Order' }],
  ['over what it counts', ['#This week', '', '3 | 7', 'Lost | Won'], '7', { text: 'Won' }],
  ['under a title', ['#Order 1044', 'Thank you.'], 'Thank you.', { text: 'Order 1044', isTitle: true }],
  ['an entry of a list', ['#To do', '', 'Milk', 'Bread', 'Eggs'], 'Bread', undefined],
  ['the last of two entries', ['#To do', '', 'Milk', 'Bread'], 'Bread', undefined],
  ['the head of a column', ['Name | State | Day', 'Ann | Paid | Monday'], 'State', undefined],
  ['a label itself', ['Name', 'Ann', '', 'Host', 'Bob'], 'Host', undefined],
])('What a text is the value of: %s', (_, lines, text, label) => {
  const screen = draw(lines);
  const element = Object.values(screen).find(each => each.text === text)!;
  const [found] = createLabelReader(screen, createRowReader(screen))(element);
  expect(found).toEqual(label && { isTitle: false, ...label });
});
