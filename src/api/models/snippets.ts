/*
 * Describes snippets in three forms: the full stored record, a short reference by id, and the form
 * carrying what is needed to execute one. All three take their kind from SnippetTypeEnum, so a new
 * kind is added once.
 */
import {
  enumeration,
  flag,
  freeForm,
  listOf,
  model,
  number,
  one,
  required,
  text,
  type ValueOf,
} from './define.ts';
import { stamps } from './fields.ts';

export type SnippetParameter = ValueOf<typeof SnippetParameter>;
export const SnippetParameter = model({
  id: required(text),
  name: required(text),
  description: text,
  default_value: text,
});

export type SnippetTypeEnum = ValueOf<typeof SnippetTypeEnum>;
export const SnippetTypeEnum = enumeration('css', 'javascript', 'xpath', 'sql', 'postman');

/**
 * Parameters live only on this shape; ExecutableSnippet has a body but no parameter list.
 */
export type Snippet = ValueOf<typeof Snippet>;
export const Snippet = freeForm({
  id: text,
  invariant_id: text,
  workspace_id: text,
  name: text,
  description: text,
  body: text,
  parameters: listOf(SnippetParameter),
  snippet_type: one(SnippetTypeEnum),
  reusable: flag,
  version: number,
  ...stamps,
});

export type SnippetQueryResult = ValueOf<typeof SnippetQueryResult>;
export const SnippetQueryResult = model({
  snippets: listOf(Snippet),
  cursor: text,
});

/**
 * The kind is spelled snippetType here but snippet_type in the other two shapes, so fields cannot
 * be copied across by name.
 */
export type SnippetReference = ValueOf<typeof SnippetReference>;
export const SnippetReference = model({
  id: required(text),
  snippetType: one(SnippetTypeEnum),
});

export type ExecutableSnippet = ValueOf<typeof ExecutableSnippet>;
export const ExecutableSnippet = model({
  invariant_id: text,
  description: text,
  name: text,
  body: text,
  snippet_type: one(SnippetTypeEnum),
  reusable: flag,
  workspace_id: text,
});
