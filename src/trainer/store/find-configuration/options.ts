import {
  isSimpleElementSelectorCommonKeys,
  type OrdinalPreference,
  type PropertyComparator,
  type PropertyPreferences,
} from '../../../model/page/index.ts';

/** What a condition is about: the picked element, or the container around it. */
export type SelectorRole = 'target' | 'ancestor';

/** A condition on one attribute by which the meant element is told from those like it. */
export interface RepeatedElementAttributeOption {
  checked: boolean;
  key: string;
  selectorRole: SelectorRole;
  selectorPropertyKey: string;
  selectorPropertyName: string;
  /** What the picked element has. */
  selectorPropertyValue: string;
  comparator: PropertyComparator;
  /** What the element has to have when the test runs; variable patterns are allowed. */
  value: string;
}

/** The place of the meant element among those like it. */
export interface RepeatedElementOrdinalOption {
  checked: boolean;
  key: string;
  selectorRole: SelectorRole;
  /** Counted from the first element, else from the last. */
  ascending: boolean;
  /** From 1. */
  position: number;
}

export type RepeatedElementOption = RepeatedElementAttributeOption | RepeatedElementOrdinalOption;

export interface AutoHealOptions {
  timeoutSeconds: number;
  isAutoHealAuthorized: boolean;
}

export enum FindConfigurationEditMode {
  /** While the element is being picked. */
  LIVE_EDIT = 'live-edit',
  /** For a step that exists, without the page at hand. */
  QUICK_EDIT = 'quick-edit',
}

export enum FindConfigurationElementMode {
  REPEATED = 'repeated',
  SINGLE = 'single',
}

export const FIELD__REPEATED_ELEMENT_OPTIONS = 'repeated-element-choices';
export const FIELD__WAIT_UNTIL_TIMEOUT_SECONDS = 'wait-until-timeout-seconds';
export const FIELD__IS_AUTO_HEAL_AUTHORIZED = 'is-auto-heal-authorized';

export const DEFAULT_WAIT_UNTIL_TIMEOUT_SECONDS = 15;
export const MIN_WAIT_UNTIL_TIMEOUT_SECONDS = 1;
export const MAX_WAIT_UNTIL_TIMEOUT_SECONDS = 900;
export const MIN_WAIT_TIMEOUT_SECONDS = 1;
export const MAX_WAIT_TIMEOUT_SECONDS = 900;
export const DEFAULT_IS_AUTO_HEAL_AUTHORIZED = false;
/** Other places than the first and the last. */
export const REPEATED_ELEMENT_CUSTOM_POSITION_ENABLED = false;
/** For hosts that wait for pages themselves. */
export const PAGE_LOAD_WAIT_MILLISECONDS = 30_000;

export const toOptionKey = (role: SelectorRole, propertyKey: string): string => `${role}:${propertyKey}`;

const hasFields = (value: unknown, ...fields: string[]): boolean =>
  typeof value === 'object' && value !== null && fields.every(field => field in value);

export const isRepeatedElementAttributeOption = (option: unknown): option is RepeatedElementAttributeOption =>
  hasFields(option, 'selectorPropertyName', 'selectorPropertyValue');

const isRepeatedElementOrdinalOption = (option: unknown): option is RepeatedElementOrdinalOption =>
  hasFields(option, 'ascending', 'position');

/** For hosts that bring a form of their own. */
export const isAutoHealOptions = (value: unknown): value is AutoHealOptions =>
  hasFields(value, 'timeoutSeconds', 'isAutoHealAuthorized');

type Options = readonly RepeatedElementOption[];

export const isOptionSelected = (option: RepeatedElementOption): boolean => option.checked;

export const hasOptionsSelected = (options: Options): boolean => options.some(isOptionSelected);

export const getOrdinalOption = (options: Options): RepeatedElementOrdinalOption | undefined =>
  options.find(isRepeatedElementOrdinalOption);

export const hasOrdinalOptionSelected = (options: Options): boolean =>
  hasOptionsSelected(options.filter(isRepeatedElementOrdinalOption));

export const hasAttributeOptionSelected = (options: Options): boolean =>
  hasOptionsSelected(options.filter(isRepeatedElementAttributeOption));

export const hasAncestorAttributeOptionSelected = (options: Options): boolean =>
  hasAttributeOptionSelected(options.filter(option => option.selectorRole === 'ancestor'));

const selectedAttributeOptions = (role: SelectorRole, options: Options): RepeatedElementAttributeOption[] =>
  options
    .filter(isRepeatedElementAttributeOption)
    .filter(
      ({ checked, selectorRole, selectorPropertyKey }) =>
        checked && selectorRole === role && isSimpleElementSelectorCommonKeys(selectorPropertyKey),
    );

/** For hosts that bring a form of their own. */
export const getSelectedPropertyKeys = (role: SelectorRole, options: Options): string[] =>
  selectedAttributeOptions(role, options).map(option => option.selectorPropertyKey);

/** What the find descriptor of the role keeps of the selected attributes, and of those no longer asked for. */
export function toPropertyPreferences(
  role: SelectorRole,
  options: Options,
  clearedKeys: readonly string[] = [],
): PropertyPreferences | undefined {
  const preferences: PropertyPreferences = Object.fromEntries(
    clearedKeys.map(key => [key, { intended: false }]),
  );
  for (const { selectorPropertyKey, comparator, value } of selectedAttributeOptions(role, options)) {
    preferences[selectorPropertyKey] = { comparator, intended: true, ...(value && { value }) };
  }
  return Object.keys(preferences).length > 0 ? preferences : undefined;
}

export function toOrdinalPreference(role: SelectorRole, options: Options): OrdinalPreference | undefined {
  const option = options
    .filter(isRepeatedElementOrdinalOption)
    .find(({ checked, selectorRole }) => checked && selectorRole === role);
  return option && { position: option.position, ascending: option.ascending };
}
