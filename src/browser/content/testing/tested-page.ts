import { afterEach, vi } from 'vitest';

/** What the script in the page has told the main process. */
// biome-ignore lint/suspicious/noExplicitAny: messages of all kinds, of which each test knows its own
export const sent: any[] = [];
window.__vornSendMessageToMain = async message => void sent.push(message);

afterEach(() => {
  document.body.replaceChildren();
  sent.length = 0;
  vi.useRealTimers();
});

export const show = (html: string) => {
  document.body.innerHTML = html;
};

export const find = <Kind extends Element = HTMLElement>(query: string) =>
  document.querySelector<Kind>(query)!;
