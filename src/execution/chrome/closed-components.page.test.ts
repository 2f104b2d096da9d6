import { expect, test } from 'vitest';
import { closedComponentsSource } from './closed-components.ts';

/** What a page hears of a press in a component of its own, and of one on what it shows there. */
function pressInside(): string[] {
  document.body.innerHTML = '<div><b>Words</b></div>';
  const host = document.querySelector('div')!;
  const root = host.attachShadow({ mode: 'closed' });
  root.innerHTML = '<p><slot></slot></p><button>Go</button>';
  const heard = [String(host.shadowRoot)];
  const note = (event: Event) => heard.push(event.composedPath().map(String).join());
  for (const place of [root, document.body]) place.addEventListener('click', note);
  for (const element of [root.querySelector('button')!, document.querySelector('b')!]) element.click();
  document.body.removeEventListener('click', note);
  return heard;
}

test('a component that comes closed looks to the page as it would without us', () => {
  const before = pressInside();
  document.head.append(Object.assign(document.createElement('script'), { text: closedComponentsSource }));
  expect(pressInside()).toEqual(before);
});
