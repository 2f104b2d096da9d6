/*
 * Defines how data tables, their scenarios and their variable rows pass between JSON and memory,
 * with the requests and cursor-based answers that carry them. Each type is derived by ValueOf from
 * the constant of the same name, so a field is changed in one place. Builders take a nested
 * definition's mapping as soon as they are called, so a nested constant has to stand above its
 * users. Keys are used verbatim on both sides, hence the mix of snake case and camel case.
 */
import { DerivedResourceGroup } from './access.ts';
import { answer, listOf, model, moment, one, readOnly, text, texts, type ValueOf } from './define.ts';
import { stamps } from './fields.ts';

export type DataTable = ValueOf<typeof DataTable>;
/**
 * Written, it keeps only name and resource_groups; the read-only fields are filled from JSON but
 * left out of it.
 */
export const DataTable = model({
  id: readOnly(text),
  workspace_id: readOnly(text),
  name: text,
  scenario_ids: readOnly(texts),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  resource_groups: listOf(DerivedResourceGroup),
});

export type Variable = ValueOf<typeof Variable>;
export const Variable = model({
  name: text,
  value: text,
});

export type Scenario = ValueOf<typeof Scenario>;
/**
 * Writing { id: 's1', name: 'A', variables: [] } gives { name: 'A', variables: [] }, so a request
 * has to carry the id elsewhere.
 */
export const Scenario = model({
  id: readOnly(text),
  table_id: readOnly(text),
  workspace_id: readOnly(text),
  name: text,
  variables: listOf(Variable),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
});

export type DataTableCreateRequest = ValueOf<typeof DataTableCreateRequest>;
/**
 * workspace_id stands beside the table because DataTable and Scenario drop their own when written.
 */
export const DataTableCreateRequest = model({
  workspace_id: text,
  data_table: one(DataTable),
  scenarios: listOf(Scenario),
});

export type DataTableQueryResult = ValueOf<typeof DataTableQueryResult>;
/**
 * A null or absent list or cursor is left undefined, not made empty.
 */
export const DataTableQueryResult = answer({
  dataTables: listOf(DataTable),
  cursor: text,
});

export type ScenarioQueryResult = ValueOf<typeof ScenarioQueryResult>;
export const ScenarioQueryResult = answer({
  scenarios: listOf(Scenario),
  cursor: text,
});

export type VariableNamesCreateRequest = ValueOf<typeof VariableNamesCreateRequest>;
export const VariableNamesCreateRequest = model({
  name: text,
  default_value: text,
});

export type VariableNamesRemoveRequest = ValueOf<typeof VariableNamesRemoveRequest>;
export const VariableNamesRemoveRequest = model({
  name: text,
});

export type VariableNamesUpdateRequest = ValueOf<typeof VariableNamesUpdateRequest>;
export const VariableNamesUpdateRequest = model({
  name: text,
  new_name: text,
});

export type VariableRow = ValueOf<typeof VariableRow>;
/**
 * Unlike a Scenario, a row is written with its id and table_id, so entries in updatedRows can name
 * the rows they change.
 */
export const VariableRow = model({
  id: text,
  table_id: text,
  row: listOf(Variable),
  ...stamps,
  organization_id: text,
  scenario_id: text,
});

export type VariableRowQueryResult = ValueOf<typeof VariableRowQueryResult>;
export const VariableRowQueryResult = answer({
  cursor: text,
  variableRows: listOf(VariableRow),
});

export type VariableTable = ValueOf<typeof VariableTable>;
export const VariableTable = model({
  id: text,
  organization_id: text,
  name: text,
  row_ids: texts,
  ...stamps,
  resource_groups: listOf(DerivedResourceGroup),
});

export type VariableTableCreationRequest = ValueOf<typeof VariableTableCreationRequest>;
export const VariableTableCreationRequest = model({
  prototype: one(VariableTable),
  mappings: listOf(VariableRow),
});

export type VariableTableQueryResult = ValueOf<typeof VariableTableQueryResult>;
export const VariableTableQueryResult = answer({
  cursor: text,
  variableTables: listOf(VariableTable),
});

export type VariableTableUpdateRequest = ValueOf<typeof VariableTableUpdateRequest>;
/**
 * A list left undefined is omitted from the JSON, while an empty one is sent as [].
 */
export const VariableTableUpdateRequest = model({
  prototype: one(VariableTable),
  updatedRows: listOf(VariableRow),
  deletedRowIds: texts,
  addedRows: listOf(VariableRow),
});
