/** Words that steps, their actions and their descriptors share. They stand in stored tests. */

const extractTypes = {
  EXTRACT_ATTRIBUTE: 'extract_attribute',
  EXTRACT_CSS_PROPERTIES: 'extract_css_properties',
  EXTRACT_EMAIL_ATTRIBUTE: 'extract_email_attribute',
  EXTRACT_INNER_TEXT: 'extract_inner_text',
  EXTRACT_PROMPT: 'extract_prompt',
} as const;
export type ExtractType = (typeof extractTypes)[keyof typeof extractTypes];

export const ExtractType = {
  ...extractTypes,
  fromString(text: string): ExtractType {
    if (isExtractType(text)) return text;
    throw new Error(`No ExtractType match found for value: ${text}`);
  },
};

export function isExtractType(value: unknown): value is ExtractType {
  return Object.values<unknown>(extractTypes).includes(value);
}

/** Where the value of a created variable comes from. */
export const VariableGenerator = {
  ATTRIBUTE: 'ATTRIBUTE',
  COOKIE_ATTRIBUTE: 'COOKIE_ATTRIBUTE',
  ELEMENT_COUNT: 'ELEMENT_COUNT',
  EMAIL: 'EMAIL',
  JAVASCRIPT: 'JAVASCRIPT',
  PATTERN: 'PATTERN',
} as const;
export type VariableGenerator = (typeof VariableGenerator)[keyof typeof VariableGenerator];

/** The parts of an HTTP response from which a variable takes its value. For hosts that write such steps, like the next one. */
export const SendHttpRequestVariableSource = {
  Body: 'body',
  Header: 'header',
  Json: 'json',
  Response: 'response',
  Status: 'status',
} as const;
export type SendHttpRequestVariableSource =
  (typeof SendHttpRequestVariableSource)[keyof typeof SendHttpRequestVariableSource];

export const DatabaseQueryVariableSource = { Metadata: 'metadata', Result: 'result' } as const;
export type DatabaseQueryVariableSource =
  (typeof DatabaseQueryVariableSource)[keyof typeof DatabaseQueryVariableSource];

/** What a failed assertion does to the test run. */
export const OnFailure = {
  FailImmediately: 'FailImmediately',
  FailTestAtEnd: 'FailTestAtEnd',
  ContinueWithWarning: 'ContinueWithWarning',
} as const;
export type OnFailure = (typeof OnFailure)[keyof typeof OnFailure];

/** How much of the page a failed or AI-judged assertion keeps a picture of; the whole page when not given. */
export const ObservationScope = { Element: 'element' } as const;
export type ObservationScope = (typeof ObservationScope)[keyof typeof ObservationScope];

export const ConditionType = {
  AIPrompt: 'ai_prompt',
  Comparison: 'comparison',
  Presence: 'presence',
  Truthy: 'truthy',
} as const;
export type ConditionType = (typeof ConditionType)[keyof typeof ConditionType];

/** The comparators by the names that flows of mobile tests use for them. */
export const AssertionConditionField = {
  Equals: 'equals',
  DoesNotEqual: 'does_not_equal',
  Contains: 'contains',
  DoesNotContain: 'does_not_contain',
  StartsWith: 'starts_with',
  StartsWithout: 'starts_without',
  EndsWith: 'ends_with',
  EndsWithout: 'ends_without',
  GreaterThan: 'greater_than',
  LessThan: 'less_than',
  GreaterThanOrEquals: 'greater_than_or_equals',
  LessThanOrEquals: 'less_than_or_equals',
  AIPrompt: 'ai_prompt',
} as const;
export type AssertionConditionField = (typeof AssertionConditionField)[keyof typeof AssertionConditionField];

/** Where the content moves into view: scrolling down shows what is below. */
export const ScrollDirection = { Down: 'down', Left: 'left', Right: 'right', Up: 'up' } as const;
export type ScrollDirection = (typeof ScrollDirection)[keyof typeof ScrollDirection];

export const ScrollType = {
  ScrollDeviceScreen: 'scroll_device_screen',
  ScrollToElement: 'scroll_to_element',
  ScrollWithinElement: 'scroll_within_element',
} as const;
export type ScrollType = (typeof ScrollType)[keyof typeof ScrollType];
