import { useState } from 'react';
import type { DataTable, Scenario } from '../../../api/models/index.ts';
import { fetchDataTables } from '../../../trainer/store/requests/session-configuration.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Icon } from '../../kit/icon.tsx';
import { Loading } from '../../kit/loading.tsx';
import { ToggleSwitch } from '../../kit/toggles.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { DataTableScenarioSelection } from './data-table-scenario-selection.tsx';
import { useAnswer } from './use-answer.ts';
import styles from './variables.module.css';

interface DataTableSelectionProps {
  enabled: boolean;
  tableId: string | undefined;
  scenarioId: string | undefined;
  workspaceId: string;
  onScenarioChanged: (chosen: { table: DataTable | undefined; scenario: Scenario | undefined }) => void;
}

/** Whether the test takes its values from a row of a table, and from which. */
export function DataTableSelection({
  enabled,
  tableId,
  scenarioId,
  workspaceId,
  onScenarioChanged,
}: DataTableSelectionProps) {
  const text = useText('test');
  const [isOn, setOn] = useState(enabled);
  const answered = useAnswer(fetchDataTables, workspaceId);
  const tables = answered && 'value' in answered ? answered.value : [];
  const preset = tables.find(({ id }) => id === tableId);
  const [choice, choose] = useState({ preset, table: preset, scenarioId });
  if (choice.preset?.id !== preset?.id) choose({ preset, table: preset, scenarioId });
  const { table } = choice;

  return (
    <div className={styles.dataTable}>
      <div className={styles.toggle}>
        <ToggleSwitch
          initialToggleState={enabled}
          label={text('test.edit.configuration.datatable.use')}
          onChange={on => {
            setOn(on);
            if (!on) onScenarioChanged({ table: undefined, scenario: undefined });
          }}
        />
        <Icon
          name="help_outline"
          size="sm"
          ariaLabel={text('test.edit.configuration.datatable.use.tooltip')}
          tooltip={text('test.edit.configuration.datatable.use.tooltip')}
        />
      </div>
      {!answered && <Loading isInline />}
      {answered && 'problem' in answered && (
        <FieldNote kind="error">
          {text('common:about', {
            what: text('test.edit.configuration.datatable.table.error'),
            more: answered.problem,
          })}
        </FieldNote>
      )}
      {isOn && answered && 'value' in answered && (
        <>
          <AutocompleteSelect<DataTable>
            label={text('common:entity.datatable.table')}
            options={tables}
            initialValue={table}
            disableClearable
            autoSort
            getOptionSelected={(a, b) => a.id === b.id}
            getOptionLabel={({ name }) => name ?? ''}
            onChange={chosen => {
              if (!chosen) throw new Error('Not allowed to remove the DataTable selection');
              const next = chosen as DataTable;
              choose({ preset, table: next, scenarioId: next.scenario_ids?.[0] });
            }}
          />
          {table && (
            <DataTableScenarioSelection
              key={table.id}
              tableId={table.id ?? ''}
              scenarioId={choice.scenarioId}
              onSelectionChanged={scenario => {
                choose({ ...choice, scenarioId: scenario.id ?? undefined });
                onScenarioChanged({ table, scenario });
              }}
            />
          )}
        </>
      )}
    </div>
  );
}
