/*
 * Defines the payload shapes for issues, queries over them, issue schemas and suggestions. Each
 * const is built with helpers from define.ts, and the type of the same name is derived from it
 * through ValueOf, so a field is edited in one place. The issues mapper module passes all these
 * exports to mappers() and picks the results by name, so renaming an export here means renaming
 * its entries there.
 */
import {
  answer,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  oneOf,
  record,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';

export type IssueCreatedFromEntity = ValueOf<typeof IssueCreatedFromEntity>;
export const IssueCreatedFromEntity = model({
  id: text,
  type: oneOf('plan', 'test', 'test_run'),
});

export type Issue = ValueOf<typeof Issue>;
export const Issue = freeForm({
  id: text,
  workspace_id: text,
  integration_id: text,
  issue_key: text,
  url: text,
  summary: text,
  open: flag,
  created_from: listOf(IssueCreatedFromEntity),
  fields: record,
  created_time: moment,
  created_by_id: text,
});

/**
 * The issueIds key is camelCase, unlike the snake_case keys in the other definitions here.
 */
export type IssueIdQueryResult = ValueOf<typeof IssueIdQueryResult>;
export const IssueIdQueryResult = answer({
  issueIds: required(texts),
  cursor: text,
});

export type IssueQueryResult = ValueOf<typeof IssueQueryResult>;
export const IssueQueryResult = answer({
  issues: required(listOf(Issue)),
  cursor: text,
});

export type IssueSchemaKey = ValueOf<typeof IssueSchemaKey>;
export const IssueSchemaKey = model({
  field_id: required(text),
  field_value: required(text),
});

/**
 * Only allowed_values lacks the required wrapper. The is_required key is data about the described
 * field and has nothing to do with that wrapper.
 */
export type IssueSchemaField = ValueOf<typeof IssueSchemaField>;
export const IssueSchemaField = model({
  id: required(text),
  name: required(text),
  type: required(
    oneOf(
      'project',
      'issuetype',
      'user',
      'priority',
      'text',
      'textarea',
      'labels',
      'number',
      'date',
      'datetime',
      'checkboxes',
      'radiobuttons',
    ),
  ),
  allowed_values: value,
  is_required: required(flag),
});

export type IssueSchema = ValueOf<typeof IssueSchema>;
export const IssueSchema = model({
  id: required(text),
  key: required(listOf(IssueSchemaKey)),
  fields: required(listOf(IssueSchemaField)),
});

export type IssueSuggestionsIssues = ValueOf<typeof IssueSuggestionsIssues>;
export const IssueSuggestionsIssues = model({
  id: text,
  key: text,
  summary: text,
});

export type IssueSuggestions = ValueOf<typeof IssueSuggestions>;
export const IssueSuggestions = model({
  message: text,
  issues: listOf(IssueSuggestionsIssues),
});
