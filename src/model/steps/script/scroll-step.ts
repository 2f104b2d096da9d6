import { fieldsOf, type Phrase, phraseOf, say } from '../../page/index.ts';
import type {
  ScrollDeviceDescriptor,
  ScrollStepDescriptor,
  ScrollToElementDescriptor,
  ScrollWithinElementDescriptor,
  Swipe,
} from './mobile-descriptors.ts';
import { targetPhrase } from './mobile-sentence.ts';
import { MobileStep } from './mobile-steps.ts';
import { ScrollDirection, ScrollType } from './vocabulary.ts';

export function isScrollToElementStepDescriptor(
  descriptor: unknown,
): descriptor is ScrollToElementDescriptor {
  const d = fieldsOf(descriptor);
  return Boolean(
    d.scrollType === ScrollType.ScrollToElement && d.scrollDirection && d.targetElementDescriptor,
  );
}

export function isScrollWithinElementStepDescriptor(
  descriptor: unknown,
): descriptor is ScrollWithinElementDescriptor {
  const d = fieldsOf(descriptor);
  return Boolean(d.scrollType === ScrollType.ScrollWithinElement && d.scrollDirection && d.find);
}

export function isScrollDeviceStepDescriptor(descriptor: unknown): descriptor is ScrollDeviceDescriptor {
  const d = fieldsOf(descriptor);
  return Boolean(d.scrollType === ScrollType.ScrollDeviceScreen && d.scrollDirection);
}

export class ScrollStep extends MobileStep<ScrollStepDescriptor> {
  static override readonly stepName = 'Scroll';
  static override readonly yamlZereZuzezoNames = [ScrollStep.stepName];
  static override readonly code = 'scroll';

  override sentence(): Phrase {
    const { descriptor } = this;
    const direction = phraseOf(descriptor.scrollDirection);
    if (isScrollToElementStepDescriptor(descriptor)) {
      const element = targetPhrase(descriptor.targetElementDescriptor) ?? say`the element`;
      return say`<b>Scroll</b> ${direction} to ${element}`;
    }
    if (isScrollWithinElementStepDescriptor(descriptor)) {
      return say`<b>Scroll</b> ${direction} within ${targetPhrase(descriptor.find) ?? say`the element`}`;
    }
    return say`<b>Scroll</b> ${direction} on the device screen`;
  }
}

/** A finger that moves up pushes the content up: the screen scrolls down. The percentage is the way it goes. */
export function getScrollDirectionAndPercentageFromCoordinates({ from, to }: Swipe): {
  scrollDirection: ScrollDirection;
  scrollPercentage: number;
} {
  const across = to.xPercent - from.xPercent;
  const along = to.yPercent - from.yPercent;
  const isVertical = Math.abs(along) >= Math.abs(across);
  const way = isVertical ? along : across;
  const [backwards, forwards] = isVertical
    ? [ScrollDirection.Up, ScrollDirection.Down]
    : [ScrollDirection.Left, ScrollDirection.Right];
  return {
    scrollDirection: way > 0 ? backwards : forwards,
    scrollPercentage: Math.round(Math.abs(way) * 1000) / 1000,
  };
}
