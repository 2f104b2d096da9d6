/*
 * Serves the scenarios of data tables and the variable names that a table shares with them.
 * Scenarios are records of their own that name their table in table_id, while the table lists
 * their ids in scenario_ids, so adding or removing one has to change both sides in one
 * transaction. The table's own variables fill the gaps of a new scenario. A change of variable
 * names goes through the table and all its scenarios with the same function, so that both keep the
 * same names.
 */
import type { Context, Hono } from 'hono';
import type { Variable } from '../../api/models/index.ts';
import { jsonBody, refuse } from '../answers.ts';
import type { Records, StoredRecord } from '../records.ts';
import {
  type ApiContext,
  addItem,
  answer,
  answerPageOf,
  createRecord,
  recordOf,
  updateRecord,
} from './collection.ts';

/** Whoever asks for rows wants them all, and they are short. */
const usualRows = 10_000;

/**
 * Neither a body nor a stored record is sure to hold a list here; anything else counts as no
 * variables, so { variables: 'x' } gives [].
 */
const variablesOf = ({ variables }: Record<string, unknown>): Variable[] =>
  Array.isArray(variables) ? variables : [];

/** The scenarios of data tables and their variables. A table keeps the values that its new scenarios begin with. */
export function addDataTables(app: Hono<ApiContext>, records: Records) {
  // Routes with the table in their path pass no id. Where the path names a scenario, or nothing,
  // the id of the table has to be passed.
  const tableOf = (context: Context<ApiContext>, right: 'mayRead' | 'mayChange', id?: string) =>
    recordOf(context, records, 'dataTable', right, id);

  const rowsOf = ({ id, organization_id }: StoredRecord) => ({ workspace: organization_id, owner: id });
  // The spread finishes the read before changeVariables begins to update the same scenarios.
  const scenariosOf = (table: StoredRecord) =>
    [...records.read('scenario', rowsOf(table))].map(({ record }) => record);

  // The ids come from the record that is passed in and are not read again, so it has to be a table
  // that was read after the caller's last await. Otherwise the ids that another request added
  // meanwhile would be lost.
  const listScenarios = (
    context: Context<ApiContext>,
    table: StoredRecord,
    change: (ids: string[]) => string[],
  ) => {
    const ids = Array.isArray(table.scenario_ids) ? table.scenario_ids.map(String) : [];
    updateRecord(context, records, 'dataTable', table, { scenario_ids: change(ids) });
  };

  app.get('/dataTables/scenarios', context => {
    const id = context.req.query('data_table_id') ?? refuse(400, 'The query needs "data_table_id".');
    const rows = rowsOf(tableOf(context, 'mayRead', id));
    return answerPageOf(context, 'scenarios', records, 'scenario', rows, row => row, usualRows);
  });
  app.post('/dataTables/:id/scenarios', async context => {
    const given = await jsonBody(context);
    const table = tableOf(context, 'mayChange');
    const own = variablesOf(given);
    // The request wins over the table: with a=1 and b=2 in the table and a=5 in the body, the
    // scenario gets a=5 and b=2.
    const others = variablesOf(table).filter(({ name }) => !own.some(variable => variable.name === name));
    const { organization_id, id: table_id } = table;
    // The body is spread first, so it cannot put the scenario into another workspace or table.
    const fields = { ...given, organization_id, table_id, variables: [...own, ...others] };
    return records.transaction(() => {
      const scenario = createRecord(context, records, { kind: 'scenario', required: ['name'] }, fields);
      listScenarios(context, table, ids => [...ids, scenario.id]);
      return answer(context, scenario);
    });
  });
  app.delete('/dataTables/scenarios/:id', context => {
    const scenario = recordOf(context, records, 'scenario', 'mayChange');
    records.transaction(() => {
      records.remove('scenario', scenario);
      // The :id of this path is the scenario's, so the table is found by the scenario's own
      // table_id.
      const table = tableOf(context, 'mayChange', String(scenario.table_id));
      listScenarios(context, table, ids => ids.filter(id => id !== scenario.id));
    });
    return context.json(scenario);
  });
  addItem(app, records, { kind: 'scenario', item: '/dataTables/scenarios/:id', ownFields: ['table_id'] });

  const names = '/dataTables/:id/variableNames';
  app.get(names, context => {
    const table = tableOf(context, 'mayRead');
    // The table comes first and a Set keeps the first of equal names: a, b in the table and b, c
    // in a scenario give a, b, c.
    const variables = [table, ...scenariosOf(table)].flatMap(variablesOf);
    return context.json({ variable_names: [...new Set(variables.map(({ name }) => name))] });
  });

  /** Changes the variables of a table and of all its scenarios alike. */
  const changeVariables =
    (change: (variables: Variable[], name: string, request: Record<string, unknown>) => Variable[]) =>
    async (context: Context<ApiContext>) => {
      const request = await jsonBody(context);
      const table = tableOf(context, 'mayChange');
      const { name } = request;
      if (typeof name !== 'string' || !name) refuse(400, 'The variable needs "name".');
      return records.transaction(() => {
        // The table's list is changed before anything is written, so a change that refuses the
        // request does so with all records untouched.
        const variables = change(variablesOf(table), name, request);
        for (const scenario of scenariosOf(table)) {
          const changed = { variables: change(variablesOf(scenario), name, request) };
          updateRecord(context, records, 'scenario', scenario, changed);
        }
        return answer(context, updateRecord(context, records, 'dataTable', table, { variables }));
      });
    };

  // A name that is there already keeps its value. A new one gets the default as text: 0 becomes
  // "0", and null or nothing becomes "".
  app.post(
    names,
    changeVariables((variables, name, { default_value }) =>
      variables.some(variable => variable.name === name)
        ? variables
        : [...variables, { name, value: String(default_value ?? '') }],
    ),
  );
  app.patch(
    names,
    changeVariables((variables, name, { new_name }) => {
      if (typeof new_name !== 'string' || !new_name) refuse(400, 'The variable needs "new_name".');
      return variables.map(variable => (variable.name === name ? { ...variable, name: new_name } : variable));
    }),
  );
  app.post(
    `${names}/removeVariableName`,
    changeVariables((variables, name) => variables.filter(variable => variable.name !== name)),
  );
}
