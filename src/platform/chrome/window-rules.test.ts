import { expect, test } from 'vitest';
import { allowedSize, centred, displayAt } from './window-rules.ts';

const display = (x: number, width: number) => ({
  bounds: { x, y: 0, width, height: 1000 },
  workArea: { x, y: 30, width, height: 970 },
});
const free = { minWidth: 0, minHeight: 0, isResizable: true, aspectRatio: 0 };

test.each([
  [
    'too small',
    { width: 700, height: 300 },
    { ...free, minWidth: 800, minHeight: 450 },
    { width: 800, height: 450 },
  ],
  ['fixed', { width: 700, height: 300 }, { ...free, isResizable: false }, { width: 900, height: 600 }],
  [
    'wider, in proportion',
    { width: 1000, height: 600 },
    { ...free, aspectRatio: 2 },
    { width: 1000, height: 500 },
  ],
  [
    'higher, in proportion',
    { width: 900, height: 500 },
    { ...free, aspectRatio: 2 },
    { width: 1000, height: 500 },
  ],
])('a window dragged to a size: %s', (_, now, rules, expected) => {
  expect(allowedSize(now, { width: 900, height: 600 }, rules)).toEqual(expected);
});

test('windows open in the middle of the screen that shows most of them', () => {
  const displays = [display(0, 1600), display(1600, 800)];
  const second = displayAt(displays, { x: 1500, y: 100, width: 400, height: 400 });
  expect(second).toBe(displays[1]);
  expect(displayAt(displays, { x: -500, y: 0, width: 10, height: 10 })).toBe(displays[0]);
  expect(displayAt(displays, { x: 2400, y: 0, width: 10, height: 10 })).toBe(displays[1]);
  expect(centred({ width: 1000, height: 470 }, second)).toEqual({ x: 1600, y: 280, width: 800, height: 470 });
});
