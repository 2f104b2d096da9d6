/*
 * Describes database connections, the queries run through them and their results as records that
 * map between JSON and memory. A connection and a query execution are free-form: they pass through
 * as the same object, so the definitions nested in them only supply types there. The other records
 * copy their known fields, drop unknown keys and, on reading, leave out optional fields that are
 * null. Enumerations bind callers at compile time; a value outside them is still read without an
 * error.
 */
import {
  answer,
  as,
  enumeration,
  flag,
  freeForm,
  type Json,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { stamps } from './fields.ts';

export type DatabaseType = ValueOf<typeof DatabaseType>;
/**
 * Only an underscore or hyphen starts a new capital in a member's name, so 'mongodb' is Mongodb,
 * not MongoDb.
 */
export const DatabaseType = enumeration('mariadb', 'mongodb', 'mssql', 'mysql', 'oracle', 'postgres');

export type DatabaseExecutionCommand = ValueOf<typeof DatabaseExecutionCommand>;
export const DatabaseExecutionCommand = enumeration('get_schema', 'test_connection');

export type DatabaseConnectionProperties = ValueOf<typeof DatabaseConnectionProperties>;
/**
 * driver_properties is carried as it is, so its keys survive whatever the driver; an unknown key
 * beside it is dropped when this definition itself does the reading.
 */
export const DatabaseConnectionProperties = model({
  host: text,
  port: number,
  database: text,
  credentials_id: text,
  link_agent_label: text,
  link_agent_labels: texts,
  driver_properties: value,
});

export type DatabaseConnectionPropertiesOverride = ValueOf<typeof DatabaseConnectionPropertiesOverride>;
export const DatabaseConnectionPropertiesOverride = model({
  environment_id: text,
  connection_properties: one(DatabaseConnectionProperties),
});

export type DatabaseConnection = ValueOf<typeof DatabaseConnection>;
/**
 * Reading returns the parsed object itself, not a copy, so a change to the connection also changes
 * the JSON object it came from.
 */
export const DatabaseConnection = freeForm({
  id: text,
  workspace_id: text,
  name: text,
  database_type: one(DatabaseType),
  connection_properties: one(DatabaseConnectionProperties),
  connection_properties_overrides: listOf(DatabaseConnectionPropertiesOverride),
  ...stamps,
});

export type DatabaseConnectionTestParameters = ValueOf<typeof DatabaseConnectionTestParameters>;
/**
 * database_connection goes out whole, unknown keys included, although this wrapper drops unknown
 * keys of its own.
 */
export const DatabaseConnectionTestParameters = model({
  workspace_id: text,
  environment_id: text,
  database_connection: one(DatabaseConnection),
});

export type DatabaseConnectionListingResult = ValueOf<typeof DatabaseConnectionListingResult>;
export const DatabaseConnectionListingResult = answer({
  database_connections: listOf(DatabaseConnection),
  cursor: text,
});

export type DatabaseQueryResultMetadata = ValueOf<typeof DatabaseQueryResultMetadata>;
/**
 * A bad outcome is 'failed' or 'error' here but 'failure' in DatabaseQueryExecution, so the
 * StatusEnum of one doesn't fit the other.
 */
export const DatabaseQueryResultMetadata = model({
  status: oneOf('success', 'failed', 'error'),
  duration: number,
  message: text,
  error_message: text,
  row_count: number,
  column_count: number,
  rows_affected: number,
  additional_properties: value,
});

export type DatabaseQueryResultColumn = ValueOf<typeof DatabaseQueryResultColumn>;
export const DatabaseQueryResultColumn = model({
  name: text,
  type: oneOf('string', 'number', 'boolean', 'object', 'array', 'null', 'Date'),
  native_type: text,
});

export type DatabaseQueryResultSet = ValueOf<typeof DatabaseQueryResultSet>;
/**
 * rows is neither mapped nor checked against columns; the reader has to narrow its type.
 */
export const DatabaseQueryResultSet = model({
  workspace_id: text,
  database_query_execution_id: text,
  metadata: one(DatabaseQueryResultMetadata),
  columns: listOf(DatabaseQueryResultColumn),
  rows: value,
});

export type DatabaseQueryExecution = ValueOf<typeof DatabaseQueryExecution>;
/**
 * Nothing encodes or decodes query on the way, so callers do both: 'SELECT 1' travels as
 * 'U0VMRUNUIDE='.
 */
export const DatabaseQueryExecution = freeForm({
  id: text,
  workspace_id: text,
  database_connection_id: text,
  environment_id: text,
  test_context_id: text,
  execution_command: one(DatabaseExecutionCommand),
  /** In base64. */
  query: text,
  query_parameters: as<{ name: string; value: Json }[]>(),
  status: oneOf('scheduled', 'running', 'complete', 'failure'),
  result: one(DatabaseQueryResultSet),
  created_time: moment,
  created_by_id: text,
});

export type DatabaseQueryParameterType = ValueOf<typeof DatabaseQueryParameterType>;
export const DatabaseQueryParameterType = enumeration('String', 'Number', 'Boolean');

export type DatabaseQueryParameter = ValueOf<typeof DatabaseQueryParameter>;
/**
 * A null value is dropped on reading but written as null; 0, false and '' are kept both ways.
 */
export const DatabaseQueryParameter = model({
  id: text,
  type: one(DatabaseQueryParameterType),
  value: value,
});

export type DatabaseQueryMongoDbOperation = ValueOf<typeof DatabaseQueryMongoDbOperation>;
/**
 * required binds the compiler and the instance check only: JSON without a method is read without
 * an error and leaves it unset. MethodEnum names the choices, with FindOne for 'find_one'.
 */
export const DatabaseQueryMongoDbOperation = model({
  method: required(
    oneOf(
      'collection_create',
      'collection_delete',
      'collection_list',
      'count',
      'delete_many',
      'delete_one',
      'distinct',
      'find',
      'find_one',
      'insert_many',
      'insert_one',
      'replace_one',
      'update_many',
      'update_one',
    ),
  ),
  collection: text,
  documents: value,
  filter: value,
  options: value,
});

export type DataSource = ValueOf<typeof DataSource>;
export const DataSource = enumeration('result', 'metadata');

export type MongoDbDriverProperties = ValueOf<typeof MongoDbDriverProperties>;
/**
 * With no required field, the instance check accepts every object, so it can't tell these
 * properties from those of MssqlDbDriverProperties.
 */
export const MongoDbDriverProperties = model({
  auth_mechanism: text,
  auth_source: text,
  direct_connection: flag,
  mongodb_srv_connection_protocol: flag,
});

export type MssqlDbDriverProperties = ValueOf<typeof MssqlDbDriverProperties>;
export const MssqlDbDriverProperties = model({
  instance_name: text,
});
