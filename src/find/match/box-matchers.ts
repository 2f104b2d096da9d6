/*
 * Compares elements by where they stand and how large they are. Each of the four box values has a
 * NumberMatcher of its own, and similarity combines their answers into 1 or 0. The configured
 * version puts a list of target descriptors in the recorded selector's place and runs the same
 * comparison against them until one fits.
 */
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import type { PropertyPreferences } from '../types.ts';
import {
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
} from './attribute-details.ts';
import { BaseMatcher } from './base-matcher.ts';
import { NumberMatcher } from './matchers.ts';

const DEFAULT_LOCATION_THRESHOLD_PIXELS = 5;
const DEFAULT_SIZE_THRESHOLD_PIXELS = 5;

/** Two boxes are aligned when they share a row or a column, and a width or a height. */
export class BoundingBoxAlignmentMatcher extends BaseMatcher {
  private readonly xMatcher: NumberMatcher;
  private readonly yMatcher: NumberMatcher;
  private readonly widthMatcher: NumberMatcher;
  private readonly heightMatcher: NumberMatcher;

  constructor(
    readonly locationThresholdPixels = DEFAULT_LOCATION_THRESHOLD_PIXELS,
    readonly sizeThresholdPixels = DEFAULT_SIZE_THRESHOLD_PIXELS,
  ) {
    // Naming all four keys makes canMatchBy demand a complete box, although one value of each pair
    // is enough for a match.
    super({ attributeCanonicalId: 'selector_bounding_box_alignment' }, [
      'bounding_x',
      'bounding_y',
      'bounding_width',
      'bounding_height',
    ]);
    this.xMatcher = within(locationThresholdPixels, BOUNDING_X_ATTRIBUTE_DETAILS);
    this.yMatcher = within(locationThresholdPixels, BOUNDING_Y_ATTRIBUTE_DETAILS);
    this.widthMatcher = within(sizeThresholdPixels, BOUNDING_WIDTH_ATTRIBUTE_DETAILS);
    this.heightMatcher = within(sizeThresholdPixels, BOUNDING_HEIGHT_ATTRIBUTE_DETAILS);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    // The candidate is checked as well, which the base class does not do, so a box with a missing
    // value never matches.
    if (!this.canMatchBy(recorded, preferences) || !this.canMatchBy(candidate, preferences)) return 0;
    const matches = (matcher: NumberMatcher) => matcher.areMatched(recorded, candidate, preferences);
    // With the default of 5 pixels, boxes at x 100 and 103 with widths 80 and 84 match, however
    // far apart their y and height are.
    const isAligned = matches(this.xMatcher) || matches(this.yMatcher);
    const isSized = matches(this.widthMatcher) || matches(this.heightMatcher);
    return isAligned && isSized ? 1 : 0;
  }
}

/** Half of the way to no similarity is the threshold itself. */
function within(pixels: number, details: typeof BOUNDING_X_ATTRIBUTE_DETAILS): NumberMatcher {
  // For 5 pixels the similarity runs out at a difference of 10 and is 0.5 at 5, which still
  // passes. The details must have a selectorKey, since nothing checks it at run time.
  return new NumberMatcher(details, details.selectorKey!, 0.5, 2 * pixels);
}

/** Tells whether a candidate is aligned with any of its targets, whatever selector it is asked about. */
export class ConfiguredBoundingBoxAlignmentMatcher extends BoundingBoxAlignmentMatcher {
  private readonly configuredTargetDescriptors: FindDescriptor[];

  constructor(
    targetDescriptors: readonly FindDescriptor[],
    locationThresholdPixels?: number,
    sizeThresholdPixels?: number,
  ) {
    super(locationThresholdPixels, sizeThresholdPixels);
    // Takes a copy, so that targets added later do not end up in the caller's array.
    this.configuredTargetDescriptors = [...targetDescriptors];
  }

  addTargetDescriptor(descriptor: FindDescriptor): void {
    this.configuredTargetDescriptors.push(descriptor);
  }

  override similarity(
    _recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
  ): number {
    // Each target is compared under its own preferences, not the caller's. Without targets the
    // answer is 0.
    const isAligned = this.configuredTargetDescriptors.some(
      ({ selector, configuration }) =>
        super.similarity(selector, candidate, configuration?.propertyPreferences) === 1,
    );
    return Number(isAligned);
  }
}
