import {
  FAKE_DATA_EXPRESSION,
  FAKE_DATA_GROUP_NAME,
  RANDOM_FORMAT,
  VARIABLE_GROUP,
} from './template-patterns.ts';

/** Nothing here calls these: they are for hosts that embed the trainer, and for services that read its tests. */

const CURRENT_DATE_NAME_GROUP = `(?<date>date)`;
const FAKE_DATA_EXPRESSION_NAMED_GROUP = `(?<${FAKE_DATA_GROUP_NAME}>\\{\\{${FAKE_DATA_EXPRESSION}\\}\\})`;

export const VARIABLE_PATTERN_REGEX = /\{\{@([A-Za-z0-9_.[\]]+)\}\}/g;

export const SINGLE_VARIABLE_PATTERN_REGEX = /^\{\{@([A-Za-z0-9_.[\]]+)\}\}$/;

export const FAKE_NAMESPACE = 'fake.';

export const SINGLE_VARIABLE_REGEX_CREATE = () => new RegExp(`\\{\\{@${VARIABLE_GROUP}\\}\\}`);

export const VARIABLE_IN_EXPRESSION_REGEXP_CREATE = () => new RegExp(`@${VARIABLE_GROUP}`, 'g');

export const CURRENT_DATE_REGEXP_CREATE = () => new RegExp(`\\{\\{${CURRENT_DATE_NAME_GROUP}(:iso)?\\}\\}`);

export const RANDOM_FORMAT_REGEXP_CREATE = () => new RegExp(`\\{\\{${RANDOM_FORMAT}\\}\\}`);

export const RANDOM_FORMAT_IN_EXPRESSION_REGEXP_CREATE = () => new RegExp(RANDOM_FORMAT, 'g');

export const FAKE_DATA_EXPRESSION_REGEXP_CREATE = () => new RegExp(FAKE_DATA_EXPRESSION_NAMED_GROUP);

export const FAKE_DATA_FORMAT_IN_EXPRESSION_REGEX_CREATE = () => new RegExp(`(${FAKE_DATA_EXPRESSION})`, 'g');

export function isString(value: unknown): value is string {
  return typeof value === 'string';
}
