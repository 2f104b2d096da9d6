/*
 * Checks the overlay bookkeeping of the reducer and the geometry of element boxes and drawn
 * selections, without a device or a window. The overlay cases run real start and end messages
 * through the reducer table, so both halves are tested together. The geometry cases share one
 * image of 400 by 300 pixels, on which the expected numbers are based.
 */
import { expect, test, vi } from 'vitest';
import { stepInfoCaptureEndMessage, stepInfoCaptureStartMessage } from './actions.ts';
import {
  calculateSelectBoxInfo,
  computeLocationValuesFromParsedElement,
  type MobileClickPoint,
} from './geometry.ts';
import { MobileTrainingMessageTypes as Type } from './messages.ts';
import type { PageSourceElement } from './page-source.ts';
import { getMobileTrainingInitialState, mobileCases } from './reducer.ts';

const reduce = (state: ReturnType<typeof getMobileTrainingInitialState>, action: { type: string }) =>
  mobileCases[action.type]!(state, action);

// Each row gives the title, the kinds opened in order, the kind that ends, and the kinds still
// open afterwards.
test.each([
  ['its own kind, however it is written', [Type.TAP, Type.SCROLL], 'SCROLL', [Type.TAP]],
  ['the oldest of two', [Type.TAP, undefined, Type.TAP], Type.TAP, [undefined, Type.TAP]],
  ['one without a kind', [Type.TAP, undefined], undefined, [Type.TAP]],
  ['the newest, where none is of the kind', [Type.TAP, Type.SCROLL], Type.OPEN_APP, [Type.TAP]],
  ['nothing where nothing is open', [], Type.TAP, []],
])('the end of a gesture uncovers %s', (_, open, ended, left) => {
  const before = open.reduce(
    (state, type) =>
      reduce(state, stepInfoCaptureStartMessage({ overlayTextKey: '', showSpinner: true }, type)),
    getMobileTrainingInitialState(),
  );
  // The cast lets rows pass undefined or the upper-case 'SCROLL', which the enum type would
  // refuse.
  const { stepInfoCapture } = reduce(before, stepInfoCaptureEndMessage(ended as Type));
  expect(stepInfoCapture.steps.map(({ triggeringType }) => triggeringType)).toEqual(left);
  expect(stepInfoCapture.inProgress).toBe(left.length > 0);
  // Guards against a reducer that changes the list in place: the state from before the end must
  // still hold all entries.
  expect(before.stepInfoCapture.steps).toHaveLength(open.length);
});

const image = { width: 400, height: 300 };
/**
 * Having `bounds` sends the element down the Android path; the iOS helper below has none and
 * relies on `type` and its numbers.
 */
const android = (bounds: string) => ({ type: 'a', xpath: '/a/b', bounds }) as PageSourceElement;
const ios = (x: number, y: number, width: number, height: number) =>
  ({ type: 'XCUIElementTypeButton', xpath: '/a/b', x, y, width, height }) as PageSourceElement;

// All rows use a factor of 0.5. Bounds from -20 to 50 become -10 to 25, so clipping leaves a width
// of 25 and showing everything keeps 35. An x of 700 with width 400 becomes 350 to 550, of which
// 50 fit. An x of 900 lands at 450, beyond the image. The last row fails to parse, as the second
// corner may not be negative.
test.each([
  ['to scale', android('[0,0][800,600]'), false, { top: 0, left: 0, width: 400, height: 300 }],
  ['cut at the left edge', android('[-20,100][50,300]'), false, { top: 50, left: 0, width: 25, height: 100 }],
  [
    'whole, if one wants it',
    android('[-20,100][50,300]'),
    true,
    { top: 50, left: -10, width: 35, height: 100 },
  ],
  ['cut at the right edge', ios(700, 0, 400, 20), false, { top: 0, left: 350, width: 50, height: 10 }],
  ['not, beside the screen', ios(900, 0, 50, 20), false, undefined],
  ['not, where it is hidden', { ...ios(0, 0, 50, 20), visible: 'false' }, false, undefined],
  ['not, where its place makes no sense', android('[0,0][-5,-5]'), false, undefined],
])('the box of an element is drawn %s', (_, element, showsAll, box) => {
  // The row that cannot be parsed logs an error, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const drawn = computeLocationValuesFromParsedElement(element, 0.5, image, showsAll, 1);
  // The path '/a/b' splits into three parts, hence a depth of 2; the guard keeps undefined for
  // rows without a box.
  expect(drawn).toEqual(box && { ...box, xPathDepth: 2 });
});

test('a box is the same whichever way it is drawn, and ends at the edge of the screen', () => {
  // The shares are not clamped here, so a point outside the image goes beyond 0 to 1 and the
  // function under test has to limit it.
  const point = (x: number, y: number): MobileClickPoint => ({
    x,
    y,
    xPercent: x / image.width,
    yPercent: y / image.height,
    timestamp: 0,
    trainingImageInfo: { ...image, renderedScaleFactor: 1 },
  });
  const [a, b] = [point(100, 60), point(300, 150)];
  const box = calculateSelectBoxInfo([a], b);
  expect(box).toMatchObject({ xPercent: 0.25, yPercent: 0.2, widthPercent: 0.5, heightPercent: 0.3 });
  // Once a released point is given, the current pointer at 0, 0 must have no influence.
  expect(calculateSelectBoxInfo([b, a], point(0, 0))).toEqual(box);
  // The end at 900, -50 is pulled to 400, 0, so the width runs from 0.25 to 1.
  expect(calculateSelectBoxInfo([a], point(900, -50))).toMatchObject({ x2: 400, y1: 0, widthPercent: 0.75 });
});
