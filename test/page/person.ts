import { vi } from 'vitest';
import * as browser from 'vitest/browser';
import { runEffects } from './effects.ts';

/**
 * A person at the page in which a test runs. What they do goes through the browser's own input, so it hits what lies
 * on top, moves the focus and does what a click or a key does.
 */

/** The module's types know only the providers that Vitest brings itself. */
const { cdp, page } = browser as unknown as {
  cdp: () => { send(method: string, params: object): Promise<unknown> };
  page: { viewport(width: number, height: number): Promise<void> };
};
const send = (method: string, params: object) => cdp().send(method, params);

/** For what needs more room than the few hundred pixels that a test's page has. */
export const resizeWindow = (width: number, height: number): Promise<void> => page.viewport(width, height);

const keys: Record<string, { code: string; keyCode: number; text?: string }> = {
  Enter: { code: 'Enter', keyCode: 13, text: '\r' },
  Tab: { code: 'Tab', keyCode: 9 },
  Escape: { code: 'Escape', keyCode: 27 },
  ' ': { code: 'Space', keyCode: 32, text: ' ' },
  ArrowLeft: { code: 'ArrowLeft', keyCode: 37 },
  ArrowUp: { code: 'ArrowUp', keyCode: 38 },
  ArrowRight: { code: 'ArrowRight', keyCode: 39 },
  ArrowDown: { code: 'ArrowDown', keyCode: 40 },
  Home: { code: 'Home', keyCode: 36 },
  End: { code: 'End', keyCode: 35 },
  Backspace: { code: 'Backspace', keyCode: 8 },
  Delete: { code: 'Delete', keyCode: 46 },
  Undo: { code: '', keyCode: 0 },
};
const modifierBits: Record<string, number> = { Alt: 1, Control: 2, Meta: 4, Shift: 8 };

const controls = 'button, a, input, textarea, summary, [role], [tabindex]';

function nameOf(element: Element): string {
  const label = (element as HTMLInputElement).labels?.[0]?.textContent;
  const labelledBy = element.getAttribute('aria-labelledby');
  const other = labelledBy && document.getElementById(labelledBy)?.textContent;
  return (element.getAttribute('aria-label') ?? label ?? (other || element.textContent) ?? '').trim();
}

/** The control that has this name for somebody who can't see it. Waits until there is one. */
export const control = (name: string): Promise<HTMLElement> =>
  vi.waitFor(() => {
    const found = [...document.querySelectorAll<HTMLElement>(controls)].findLast(
      element => nameOf(element) === name && element.checkVisibility(),
    );
    if (!found) throw new Error(`Nothing is called "${name}"`);
    return found;
  });

/** The middle of an element, as the page around the test's frame counts. */
function middleOf(element: Element): { x: number; y: number } {
  const frame = window.frameElement?.getBoundingClientRect() ?? { left: 0, top: 0, width: innerWidth };
  const scale = frame.width / innerWidth;
  const box = element.getBoundingClientRect();
  return {
    x: frame.left + (box.left + box.width / 2) * scale,
    y: frame.top + (box.top + box.height / 2) * scale,
  };
}

const nextFrame = () => new Promise(requestAnimationFrame);

/** Something around it is still on its way, or has not begun to come in. */
function isArriving(element: Element): boolean {
  const isMoving = document.getAnimations().some(({ effect, playState }) => {
    const ends = effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
    return playState === 'running' && ends && (effect as KeyframeEffect).target?.contains(element);
  });
  const { left, top, width, height } = element.getBoundingClientRect();
  const hit = document.elementFromPoint(left + width / 2, top + height / 2);
  return isMoving || !(element.parentElement ?? element).contains(hit);
}

/** A busy machine draws fewer of them in the same time. */
const mostFrames = 60;

/** What is just opening moves away from under the pointer. Nobody waits for what never stops, or stays covered. */
async function standsStill(element: Element): Promise<void> {
  let last = '';
  for (let frames = 0; frames < mostFrames; frames += 2) {
    const { x, y } = middleOf(element);
    if (last === `${x} ${y}` && !isArriving(element)) return;
    last = `${x} ${y}`;
    await nextFrame();
    await nextFrame();
  }
}

export async function hover(element: Element): Promise<void> {
  element.scrollIntoView({ block: 'nearest' });
  await standsStill(element);
  await send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...middleOf(element) });
}

/** An element, or the control with the name. */
export async function click(target: Element | string): Promise<void> {
  const element = typeof target === 'string' ? await control(target) : target;
  await hover(element);
  const at = { ...middleOf(element), button: 'left', clickCount: 1 };
  await send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at });
  await send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at });
}

/** One key, such as "Enter" or "Alt+ArrowDown". */
export async function press(combination: string): Promise<void> {
  runEffects();
  const parts = combination.split('+');
  const key = parts.pop()!;
  const modifiers = parts.reduce((bits, name) => bits | modifierBits[name]!, 0);
  const { code, keyCode, text } = keys[key] ?? { code: `Key${key.toUpperCase()}`, keyCode: 0, text: key };
  const common = { key, code, windowsVirtualKeyCode: keyCode, modifiers };
  await send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', ...common, text });
  await send('Input.dispatchKeyEvent', { type: 'keyUp', ...common });
}

export async function type(text: string): Promise<void> {
  await send('Input.insertText', { text });
}

/** Writes as with a Japanese input method: what is typed is a proposal until Enter confirms it. */
export async function compose(text: string): Promise<void> {
  await send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
}

export async function confirmComposition(text: string): Promise<void> {
  const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 229 };
  await send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...enter });
  await send('Input.insertText', { text });
  await send('Input.dispatchKeyEvent', { type: 'keyUp', ...enter });
}

/** Presses on one element, and moves over others one after another. `drop` lets go. */
export async function drag(
  element: Element,
): Promise<{ over(place: Element): Promise<void>; drop(): Promise<void> }> {
  await hover(element);
  let at = middleOf(element);
  const move = (place: { x: number; y: number }) => {
    at = place;
    return send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...at, button: 'left', buttons: 1 });
  };
  await send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at, button: 'left', clickCount: 1 });
  // The browser takes the first few pixels for a click that trembles.
  await move({ x: at.x + 8, y: at.y });
  return {
    over: async place => {
      await move(middleOf(place));
      await move(middleOf(place));
    },
    drop: async () => {
      await send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at, button: 'left', clickCount: 1 });
    },
  };
}
