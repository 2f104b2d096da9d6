import type { IconName } from '../../kit/icons.ts';

/** What the engine of the accessibility checks has found on a page, as far as the report shows it. */
export interface CheckResults {
  url?: string;
  passes?: RuleResult[];
  violations?: RuleResult[];
  /** The engine cannot tell; a person has to look. */
  incomplete?: RuleResult[];
  inapplicable?: RuleResult[];
}

export interface RuleResult {
  id?: string;
  /** The rule in one line. */
  help: string;
  description?: string;
  helpUrl?: string;
  impact?: Impact | null;
  nodes?: AffectedElement[];
}

export interface AffectedElement {
  html?: string;
  /** Selectors, one for each frame on the way. */
  target?: unknown[];
  any?: Check[];
  all?: Check[];
  none?: Check[];
}

export interface Check {
  id?: string;
  message?: string;
  data?: unknown;
}

export const impacts = ['critical', 'serious', 'moderate', 'minor'] as const;
export type Impact = (typeof impacts)[number];

/** 100 and 0 only when it is all or nothing. */
export function calcRoundedPercentage(part: number, whole: number): number {
  if (part <= 0 || whole <= 0) return 0;
  return part >= whole ? 100 : Math.min(99, Math.max(1, Math.round((part / whole) * 100)));
}

/** Groups of results, as the report shows them. */
export type Group = Impact | 'incomplete' | 'passing' | 'inapplicable';

export const signs: Record<Group, IconName> = {
  critical: 'critical',
  serious: 'warning',
  moderate: 'moderate',
  minor: 'info',
  incomplete: 'visibility',
  passing: 'check',
  inapplicable: 'remove',
};
