import type {
  DatabaseConnection,
  DatabaseConnectionListingResult,
  DatabaseConnectionTestParameters,
  DatabaseQueryExecution,
  GenerateQueryResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

export const {
  DatabaseConnectionApi,
  DatabaseConnectionApiFactory,
  DatabaseConnectionApiFetchParamCreator,
  DatabaseConnectionApiFp,
} = resource('DatabaseConnectionApi', {
  createDatabaseConnection: post(
    '/databaseConnections',
    body<DatabaseConnection>('databaseConnection'),
  ).answers<DatabaseConnection>(),
  deleteDatabaseConnection: del('/databaseConnections/{id}').response(),
  getDatabaseConnection: get('/databaseConnections/{id}').answers<DatabaseConnection>(),
  queryDatabaseConnections: get(
    '/databaseConnections',
    need('workspace_id'),
  ).answers<DatabaseConnectionListingResult>(),
  testDatabaseConnection: post(
    '/databaseConnections/test',
    body<DatabaseConnectionTestParameters>('testParameters'),
  ).answers<DatabaseQueryExecution>(),
  updateDatabaseConnection: patch(
    '/databaseConnections/{id}',
    body<DatabaseConnection>('databaseConnection'),
    ifMatch,
  ).answers<DatabaseConnection>(),
});

export const {
  DatabaseQueryExecutionApi,
  DatabaseQueryExecutionApiFactory,
  DatabaseQueryExecutionApiFetchParamCreator,
  DatabaseQueryExecutionApiFp,
} = resource('DatabaseQueryExecutionApi', {
  generateDatabaseQuery: post(
    '/databaseQueryExecutions/generate',
    body('queryGenerationRequest'),
  ).answers<GenerateQueryResult>(),
  getQueryExecution: get('/databaseQueryExecutions/{id}').answers<DatabaseQueryExecution>(),
  runDatabaseQuery: post(
    '/databaseQueryExecutions',
    body<DatabaseQueryExecution>('databaseQueryExecution'),
  ).answers<DatabaseQueryExecution>(),
});
