import * as dataTables from '../data-tables.ts';
import { mappers } from '../define.ts';

// biome-ignore format: one definition a line
export const {
  DataTableFromJSON, DataTableFromJSONTyped, DataTableToJSON, instanceOfDataTable,
  VariableFromJSON, VariableFromJSONTyped, VariableToJSON, instanceOfVariable,
  ScenarioFromJSON, ScenarioFromJSONTyped, ScenarioToJSON, instanceOfScenario,
  DataTableCreateRequestFromJSON, DataTableCreateRequestFromJSONTyped, DataTableCreateRequestToJSON, instanceOfDataTableCreateRequest,
  DataTableQueryResultFromJSON, DataTableQueryResultFromJSONTyped, DataTableQueryResultToJSON, instanceOfDataTableQueryResult,
  ScenarioQueryResultFromJSON, ScenarioQueryResultFromJSONTyped, ScenarioQueryResultToJSON, instanceOfScenarioQueryResult,
  VariableNamesCreateRequestFromJSON, VariableNamesCreateRequestFromJSONTyped, VariableNamesCreateRequestToJSON, instanceOfVariableNamesCreateRequest,
  VariableNamesRemoveRequestFromJSON, VariableNamesRemoveRequestFromJSONTyped, VariableNamesRemoveRequestToJSON, instanceOfVariableNamesRemoveRequest,
  VariableNamesUpdateRequestFromJSON, VariableNamesUpdateRequestFromJSONTyped, VariableNamesUpdateRequestToJSON, instanceOfVariableNamesUpdateRequest,
  VariableRowFromJSON, VariableRowFromJSONTyped, VariableRowToJSON, instanceOfVariableRow,
  VariableRowQueryResultFromJSON, VariableRowQueryResultFromJSONTyped, VariableRowQueryResultToJSON, instanceOfVariableRowQueryResult,
  VariableTableFromJSON, VariableTableFromJSONTyped, VariableTableToJSON, instanceOfVariableTable,
  VariableTableCreationRequestFromJSON, VariableTableCreationRequestFromJSONTyped, VariableTableCreationRequestToJSON, instanceOfVariableTableCreationRequest,
  VariableTableQueryResultFromJSON, VariableTableQueryResultFromJSONTyped, VariableTableQueryResultToJSON, instanceOfVariableTableQueryResult,
  VariableTableUpdateRequestFromJSON, VariableTableUpdateRequestFromJSONTyped, VariableTableUpdateRequestToJSON, instanceOfVariableTableUpdateRequest,
} = mappers(dataTables);
