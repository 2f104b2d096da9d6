import {
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import type { PropertyPreferences } from '../types.ts';
import { CLASS_ATTRIBUTE_DETAILS } from './attribute-details.ts';
import { BaseMatcher } from './base-matcher.ts';

const states = [
  'active|blank|blurred|busy|checked|closed|collapsed|current|dirty|disabled|dragging|empty|enabled|expanded|filled',
  'focus|focused|focus-?visible|focus-?within|highlight|highlighted|hover|hovered|invalid|loading|off|on|open|opened',
  'pressed|pristine|selected|touched|untouched|valid',
].join('|');

/** As pages name the state that an element is in: "ui-state-hover", "is-active", "Mui-focused", "-selected-". */
const state = new RegExp(`(?:^|[-_])(?:${states})[-_]*$`, 'i');
/** Names that style libraries make of the style itself, which changes with the state. */
const madeOfStyle = /^(?:css|emotion)-[a-z0-9]+(?:-|$)/;

const namesIn = (classes: string): string =>
  classes
    .split(/\s+/)
    .filter(name => name && !state.test(name) && !madeOfStyle.test(name))
    .sort()
    .join(' ');

/** The pointer, the focus and what somebody has typed change an element's classes, and leave it the same element. */
export class ClassMatcher extends BaseMatcher {
  constructor() {
    super(CLASS_ATTRIBUTE_DETAILS, ['class_name']);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    // What the user demands is taken at its word.
    const isOwnWish =
      preferences?.class_name || getComparator('class_name', preferences) !== PropertyComparator.EQUALS;
    if (isOwnWish || !recorded || !candidate) return super.similarity(recorded, candidate, preferences);
    const [then, now] = [recorded, candidate].map(each => getEffectiveSelectorValue('class_name', each));
    return then && namesIn(then) === namesIn(now ?? '') ? 1 : 0;
  }
}
