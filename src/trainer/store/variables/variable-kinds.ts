import {
  getVariableNameFromLoneVariablePattern,
  HIDDEN_VALUE,
  LegacyVariableSource,
  VariableType,
} from '../../../model/page/index.ts';
import { MAILBOX } from '../../../model/steps/index.ts';
import type { AccountFeature } from '../slices/billing.ts';
import type { VariableRecord } from '../slices/variables.ts';

/** A kind of variable that the forms offer; the label is the key of its text. */
export interface VariableTypeOption {
  value: VariableType;
  label: string;
}

const option = (value: VariableType): VariableTypeOption => ({
  value,
  label: `trainer:trainer.variable.kind.${value}`,
});

export const GENERATED_VARIABLE_TYPE = option(VariableType.GENERATED);
const ELEMENT_PROPERTY_VARIABLE_TYPE = option(VariableType.ELEMENT_PROPERTY);
const JAVASCRIPT_VARIABLE_TYPE = option(VariableType.JAVASCRIPT);
const MAILBOX_EMAIL_VARIABLE_TYPE = option(VariableType.VORN_MAILBOX);
const COOKIE_VARIABLE_TYPE = option(VariableType.COOKIE);

/** Where variables come from, as the list of variables says it. */
export const VARIABLE_SOURCE_API = LegacyVariableSource.API;
export const VARIABLE_SOURCE_COOKIE = 'Cookie';
export const VARIABLE_SOURCE_ELEMENT_PROP = LegacyVariableSource.ELEMENT_PROP;
export const VARIABLE_SOURCE_JAVASCRIPT = LegacyVariableSource.JAVASCRIPT;
export const VARIABLE_SOURCE_JOURNEY_VAR = LegacyVariableSource.JOURNEY_VAR;
export const VARIABLE_SOURCE_TEMPLATE = LegacyVariableSource.TEMPLATE;
export const VARIABLE_SOURCE_VORN_MAIL = LegacyVariableSource.VORN_MAIL;

/** What a new variable starts with: another text in every run. */
export const DEFAULT_PATTERN = 'text-{{alphaLower:6}}';

export const generateVariableTypeOptions = (features: readonly AccountFeature[]): VariableTypeOption[] => [
  GENERATED_VARIABLE_TYPE,
  ELEMENT_PROPERTY_VARIABLE_TYPE,
  JAVASCRIPT_VARIABLE_TYPE,
  ...(features.some(({ id }) => id === MAILBOX.id) ? [MAILBOX_EMAIL_VARIABLE_TYPE] : []),
  COOKIE_VARIABLE_TYPE,
];

/** Apps have no cookies. */
export const removeVariableOptionsNotInMobile = (
  options: readonly VariableTypeOption[],
): VariableTypeOption[] => options.filter(({ value }) => value !== VariableType.COOKIE);

/** Nobody sees what it holds. */
export const hidesValue = ({ name, maskDisplay }: VariableRecord): boolean =>
  maskDisplay === true || name.toLowerCase().includes('password');

/** The value as forms show it. */
export function getValuePasswordSafe(variable: VariableRecord): string {
  const { value } = variable;
  if (hidesValue(variable)) return HIDDEN_VALUE;
  return typeof value === 'string' ? value : (JSON.stringify(value) ?? '');
}

/** The reference to a variable, as people write it. For hosts that list the variables themselves. */
export const generateUserInputVariableExpressionFromVariable = ({
  humanizedName,
}: {
  humanizedName?: string | undefined;
}): string => `{{@${humanizedName}}}`;

/**
 * The name in a text that is nothing but a reference to a variable, else an empty text.
 * For hosts with forms of their own.
 */
export const maybeGetVariableFromPattern = (text: string | undefined): string =>
  getVariableNameFromLoneVariablePattern(text) ?? '';
