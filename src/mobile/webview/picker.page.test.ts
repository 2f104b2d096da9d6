import { afterEach, expect, test, vi } from 'vitest';
import { click } from '../../../test/page/person.ts';
import { VORN_OVERLAY_ID } from '../../model/page/dom/index.ts';
import { startPicker } from './picker.ts';

const overlay = () => document.getElementById(VORN_OVERLAY_ID)!;

function load(html: string): HTMLElement {
  document.body.innerHTML = html;
  startPicker();
  return document.querySelector<HTMLElement>('[id=wanted]')!;
}

afterEach(() => {
  vi.restoreAllMocks();
  globalThis.__vornixInit = undefined;
  globalThis.__vornix = undefined;
  document.body.replaceChildren();
});

test('a click describes what lies below, once, and then the page can be used', async () => {
  const used = vi.fn();
  const button = load('<button id="wanted">Accept the terms</button><button>Decline</button>');
  button.addEventListener('click', used);
  await click(button);
  const picker = globalThis.__vornix!;
  const { webViewDescriptor, elementBoundingClientRect } = picker.getLastWebViewDescriptor()!;
  expect(used).not.toHaveBeenCalled();
  expect(webViewDescriptor.webView).toMatchObject({
    descriptor: { findType: 'find_one', findTarget: { selector: { text: 'Accept the terms' } } },
    url: location.href,
  });
  expect(elementBoundingClientRect.width).toBe(button.getBoundingClientRect().width);
  expect(picker.getLastWebViewDescriptor()).toBeUndefined();
  await click(button);
  expect(used).toHaveBeenCalledOnce();
  picker.reset();
  await click(button);
  expect(used).toHaveBeenCalledOnce();
});

test('one of many equal elements is described with its row', async () => {
  const row = (at: number) => `<li><span>Article ${at}</span> <button>Add</button></li>`;
  load(`<ul>${[1, 2, 3, 4, 5].map(row).join('')}</ul>`);
  await click(document.querySelectorAll('button')[2]!);
  const { findTarget } =
    globalThis.__vornix!.getLastWebViewDescriptor()!.webViewDescriptor.webView.descriptor;
  expect(findTarget.auxiliaryDescriptors).toEqual([
    { selector: expect.objectContaining({ text: expect.stringContaining('Article 3') }) },
  ]);
});

test('put in twice while the page loads, it begins once, and is refused from then on', () => {
  const readyState = vi.spyOn(document, 'readyState', 'get').mockReturnValue('loading');
  load('<p>Terms</p>');
  startPicker();
  expect(overlay()).toBeNull();
  readyState.mockReturnValue('interactive');
  document.dispatchEvent(new Event('DOMContentLoaded'));
  expect(document.querySelectorAll(`[id="${VORN_OVERLAY_ID}"]`)).toHaveLength(1);
  expect(startPicker).toThrow('Script already loaded and initialized');
});

test('a page without a visual viewport is as wide as its window', async () => {
  vi.spyOn(window, 'visualViewport', 'get').mockReturnValue(null);
  await click(load('<p id="wanted">Terms</p>'));
  expect(globalThis.__vornix!.lastWebViewDescriptor!.window).toEqual({
    visualViewportScale: 1,
    visualViewportWidth: window.outerWidth,
    visualViewportOffsetLeft: 0,
    visualViewportOffsetTop: 0,
  });
});
