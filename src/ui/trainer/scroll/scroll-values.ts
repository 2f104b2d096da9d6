/*
 * Translates between the descriptor of a scroll step and the values of its form, and checks those
 * values. The form holds numbers as text and the way in per cent, while the descriptor holds
 * numbers and fractions from 0 to 1. toScrollValues leads into the form, validateScroll judges
 * what is typed, and toScrollDescriptor leads back. For a swipe drawn on the device, toElement
 * converts its points to fractions of an element, and directionOf reads the direction from them.
 */
import type { Bounds, Size } from '../../../mobile/shared/state.ts';
import type { MobileElementSelector, MobileFindDescriptor } from '../../../model/page/index.ts';
import type { AnyFind } from '../../../model/steps/index.ts';
import {
  getScrollDirectionAndPercentageFromCoordinates,
  isScrollToElementStepDescriptor,
  isScrollWithinElementStepDescriptor,
  type ScreenPoint,
  ScrollDirection,
  type ScrollStepDescriptor,
  ScrollType,
  type Swipe,
} from '../../../model/steps/script/index.ts';
import { invalid } from '../../kit/form.tsx';
import { missingFind } from '../forms/step-sentence.ts';
import { toPercent, wrongCount, wrongNumber } from '../forms/typed-numbers.ts';
import { selectorOfFind } from '../mobile-steps/mobile-finds.ts';

/** In per cent of the screen's size, or of the element's. */
const coordinateNames = ['fromXPercent', 'fromYPercent', 'toXPercent', 'toYPercent'] as const;
type Coordinates = Record<(typeof coordinateNames)[number], string>;

export interface ScrollValues extends Coordinates {
  scrollType: ScrollType;
  scrollDirection: ScrollDirection;
  /** Finds; their type has more paths than a form's could follow. */
  scrollWithinTarget?: AnyFind;
  scrollToTarget?: AnyFind;
  /**
   * Kept as the typed text, so that validateScroll can judge it before it becomes a number.
   */
  maxScrollAttempts: string;
}

/** In the order in which they are offered. */
export const scrollDirections = [
  ScrollDirection.Up,
  ScrollDirection.Down,
  ScrollDirection.Right,
  ScrollDirection.Left,
] as const;

export const mostScrollAttempts = 50;
const usualScrollAttempts = 10;

const shownShare = (share: number | undefined): string => (share === undefined ? '' : toPercent(share));

/** Without a way of its own, the finger goes as far as is usual for the direction. */
export const toCoordinates = ({ from, to }: Partial<Swipe>): Coordinates => ({
  fromXPercent: shownShare(from?.xPercent),
  fromYPercent: shownShare(from?.yPercent),
  toXPercent: shownShare(to?.xPercent),
  toYPercent: shownShare(to?.yPercent),
});

/**
 * Fills in what the descriptor lacks. The attempts get the usual 10 for the other kinds too, so
 * that the field holds a valid number as soon as the person changes to scrolling to an element; a
 * stored 0 also becomes 10.
 */
export const toScrollValues = (descriptor: Partial<ScrollStepDescriptor>): ScrollValues => ({
  scrollType: descriptor.scrollType ?? ScrollType.ScrollDeviceScreen,
  scrollDirection: descriptor.scrollDirection ?? ScrollDirection.Down,
  scrollWithinTarget: isScrollWithinElementStepDescriptor(descriptor) ? descriptor.find : undefined,
  scrollToTarget: isScrollToElementStepDescriptor(descriptor)
    ? descriptor.targetElementDescriptor
    : undefined,
  maxScrollAttempts: String(
    (isScrollToElementStepDescriptor(descriptor) && descriptor.maxScrollAttempts) || usualScrollAttempts,
  ),
  ...toCoordinates(descriptor.coordinates ?? {}),
});

/**
 * One filled field is enough to make a way. A typed 0 counts as filled, because the text '0' is
 * not empty.
 */
const hasCoordinates = (values: ScrollValues): boolean => coordinateNames.some(name => values[name]);

export function validateScroll(values: ScrollValues): Partial<Record<keyof ScrollValues, string>> {
  const { scrollType, scrollWithinTarget, scrollToTarget, maxScrollAttempts } = values;
  const isTo = scrollType === ScrollType.ScrollToElement;
  const isWithin = scrollType === ScrollType.ScrollWithinElement;
  // All four are checked together once one of them is filled, since a way needs both of its
  // points. With none filled the results are not used, as a scroll may do without a way.
  const ofCoordinates = coordinateNames.map(name => [name, wrongNumber(values[name], 0, 100)]);
  return {
    ...(hasCoordinates(values) && Object.fromEntries(ofCoordinates)),
    ...(isWithin && !scrollWithinTarget && { scrollWithinTarget: invalid('required') }),
    ...(isTo && !scrollToTarget && { scrollToTarget: invalid('required') }),
    ...(isTo && { maxScrollAttempts: wrongCount(maxScrollAttempts, 1, mostScrollAttempts) }),
  };
}

/**
 * From per cent to fractions: '50' and '80' become 0.5 and 0.8.
 */
const point = (x: string, y: string): ScreenPoint => ({
  xPercent: Number(x) / 100,
  yPercent: Number(y) / 100,
});

/** What belongs to other kinds of scroll is left out. */
export function toScrollDescriptor(values: ScrollValues): ScrollStepDescriptor {
  const { fromXPercent, fromYPercent, toXPercent, toYPercent, scrollDirection } = values;
  // Empty fields give 0 here, because Number('') is 0. The next line keeps such a way out of the
  // step when all four are empty.
  const coordinates = { from: point(fromXPercent, fromYPercent), to: point(toXPercent, toYPercent) };
  const common = { scrollDirection, ...(hasCoordinates(values) && { coordinates }) };
  switch (values.scrollType) {
    case ScrollType.ScrollWithinElement:
      return { ...common, scrollType: values.scrollType, find: values.scrollWithinTarget ?? missingFind };
    case ScrollType.ScrollToElement:
      return {
        ...common,
        scrollType: values.scrollType,
        targetElementDescriptor: values.scrollToTarget ?? missingFind,
        maxScrollAttempts: Number(values.maxScrollAttempts),
      };
    default:
      return { ...common, scrollType: ScrollType.ScrollDeviceScreen };
  }
}

/** Where the element was when it was picked. */
function getMobileElementRect({ android, iOS }: MobileElementSelector): Partial<Bounds> {
  // Each number is taken from the Android selector first and from the iOS one if that has none; it
  // stays undefined when both lack it.
  const fields = ['x', 'y', 'width', 'height'] as const;
  return Object.fromEntries(fields.map(name => [name, android?.rect?.[name] ?? iOS?.rect?.[name]]));
}

/**
 * The share of the length at which a position lies, held between 0 and 1. With a start of 100 and
 * a length of 200, position 200 gives 0.5, and position 50 gives -0.25, which becomes 0. The
 * length must not be 0.
 */
const shareOf = (at: number, start: number, length: number): number =>
  Math.min(Math.max((at - start) / length, 0), 1);

/** What the person has drawn on the screen, as fractions of the element in which it counts. */
export function toElement({ from, to }: Swipe, find: MobileFindDescriptor | undefined, screen: Size): Swipe {
  // The rectangle and the screen's size must be in the same unit, as they are subtracted from each
  // other below.
  const { x, y, width, height } = getMobileElementRect(selectorOfFind(find) ?? {});
  // An x or y of 0 is a real place at the edge and passes; a width or height of 0 could not be
  // divided by. Without a usable rectangle the swipe comes back as it was drawn.
  if (x === undefined || y === undefined || !width || !height) return { from, to };
  const inside = ({ xPercent, yPercent }: ScreenPoint) => ({
    xPercent: shareOf(xPercent * screen.width, x, width),
    yPercent: shareOf(yPercent * screen.height, y, height),
  });
  return { from: inside(from), to: inside(to) };
}

export const directionOf = (swipe: Swipe): ScrollDirection =>
  getScrollDirectionAndPercentageFromCoordinates(swipe).scrollDirection;
