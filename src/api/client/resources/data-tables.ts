import type {
  DataTable,
  DataTableQueryResult,
  Scenario,
  ScenarioQueryResult,
  VariableNamesCreateRequest,
  VariableNamesRemoveRequest,
  VariableNamesUpdateRequest,
  VariableRow,
  VariableRowQueryResult,
  VariableTable,
  VariableTableCreationRequest,
  VariableTableQueryResult,
  VariableTableUpdateRequest,
} from '../../models/index.ts';
import { body, del, get, ifMatch, maybeBody, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

export const { DataTableApi, DataTableApiFactory, DataTableApiFetchParamCreator, DataTableApiFp } = resource(
  'DataTableApi',
  {
    createDataTable: post('/dataTables', maybeBody<DataTable>('dataTable')).answers<DataTable>(),
    createScenario: post(
      '/dataTables/{data_table_id}/scenarios',
      body<Scenario>('scenario'),
    ).answers<Scenario>(),
    createVariableName: post(
      '/dataTables/{data_table_id}/variableNames',
      body<VariableNamesCreateRequest>('variableNamesCreateRequest'),
    ).answers<DataTable>(),
    getDataTable: get('/dataTables/{data_table_id}').answers<DataTable>(),
    getScenario: get('/dataTables/scenarios/{scenario_id}').answers<Scenario>(),
    getVariableNames: get('/dataTables/{data_table_id}/variableNames'),
    putDataTable: put('/dataTables/{data_table_id}', maybeBody<DataTable>('dataTable')).answers<DataTable>(),
    putScenario: put('/dataTables/scenarios/{scenario_id}', body<Scenario>('scenario')).answers<Scenario>(),
    queryDataTables: get('/dataTables', need('workspace_id'), ...page).answers<DataTableQueryResult>(),
    queryScenarios: get(
      '/dataTables/scenarios',
      need('data_table_id'),
      ...page,
    ).answers<ScenarioQueryResult>(),
    removeDataTable: del('/dataTables/{data_table_id}').response(),
    removeScenario: del('/dataTables/scenarios/{scenario_id}').response(),
    removeVariableName: post(
      '/dataTables/{data_table_id}/variableNames/removeVariableName',
      body<VariableNamesRemoveRequest>('variableNamesRemoveRequest'),
    ).answers<DataTable>(),
    updateVariableName: patch(
      '/dataTables/{data_table_id}/variableNames',
      body<VariableNamesUpdateRequest>('variableNamesUpdateRequest'),
    ).answers<DataTable>(),
  },
);

export const {
  VariableTableApi,
  VariableTableApiFactory,
  VariableTableApiFetchParamCreator,
  VariableTableApiFp,
} = resource('VariableTableApi', {
  createVariableTable: post(
    '/variableTables',
    body<VariableTableCreationRequest>('variableTableCreationRequest'),
    'organization_id',
  ).answers<VariableTable>(),
  getVariableTable: get('/variableTables/{id}').answers<VariableTable>(),
  queryVariableRowsForTable: get('/variableTables/{id}/rows', ...page).answers<VariableRowQueryResult>(),
  queryVariableTables: get(
    '/variableTables',
    need('organization_id'),
    ...page,
  ).answers<VariableTableQueryResult>(),
  removeVariableTable: del('/variableTables/{id}').answers<VariableTable>(),
  updateVariableTable: patch(
    '/variableTables/{id}',
    body<VariableTableUpdateRequest>('variableTableUpdateRequest'),
    ifMatch,
  ).answers<VariableTable>(),
});

export const { VariableRowApi, VariableRowApiFactory, VariableRowApiFetchParamCreator, VariableRowApiFp } =
  resource('VariableRowApi', {
    createVariableRow: post('/variableRows', body<VariableRow>('variableRow')).answers<VariableRow>(),
    getVariableRow: get('/variableRows/{id}').answers<VariableRow>(),
    removeVariableRow: del('/variableRows/{id}').response(),
    updateVariableRow: patch(
      '/variableRows/{id}',
      body<VariableRow>('variableRow'),
      ifMatch,
    ).answers<VariableRow>(),
  });
