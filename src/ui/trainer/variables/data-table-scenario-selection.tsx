import { useEffect, useMemo, useState } from 'react';
import type { Scenario } from '../../../api/models/index.ts';
import { fetchScenarios } from '../../../trainer/store/requests/session-configuration.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { DataTable, type TableColumn } from '../../kit/data-table.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Loading } from '../../kit/loading.tsx';
import { caseInsensitiveNaturalCompare } from '../../kit/text-comparison.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useAnswer } from './use-answer.ts';
import styles from './variables.module.css';

/** With its place in the table, by which people know one without a name. */
type Offered = Scenario & { index: number };
type Value = NonNullable<Scenario['variables']>[number];

interface DataTableScenarioSelectionProps {
  tableId: string;
  scenarioId: string | undefined;
  onSelectionChanged: (scenario: Scenario) => void;
}

export function DataTableScenarioSelection({
  tableId,
  scenarioId,
  onSelectionChanged,
}: DataTableScenarioSelectionProps) {
  const text = useText('test');
  const answered = useAnswer(fetchScenarios, tableId);
  const [selected, setSelected] = useState<Offered>();
  const scenarios = useMemo<Offered[]>(
    () =>
      answered && 'value' in answered
        ? answered.value.map((scenario, at) => ({ ...scenario, index: at + 1 }))
        : [],
    [answered],
  );
  const select = (offered: Offered) => {
    setSelected(offered);
    const { index: _, ...scenario } = offered;
    onSelectionChanged({ ...scenario, table_id: tableId });
  };
  const proposed = scenarios.find(({ id }) => id === scenarioId);
  // Only what is proposed anew counts: the user may have chosen another one since.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (proposed && proposed.id !== selected?.id) select(proposed);
  }, [proposed?.id]);

  if (!answered) return <Loading isInline />;
  if ('problem' in answered) {
    return (
      <FieldNote kind="error">
        {text('common:about', {
          what: text('test.edit.configuration.datatable.scenario.error'),
          more: answered.problem,
        })}
      </FieldNote>
    );
  }
  if (!scenarios.length) {
    return <FieldNote kind="help">{text('test.edit.configuration.datatable.scenario.none')}</FieldNote>;
  }
  const values = [...(selected?.variables ?? [])].sort((a, b) =>
    caseInsensitiveNaturalCompare(a.name ?? '', b.name ?? ''),
  );
  const columns: TableColumn<Value>[] = [
    {
      key: 'name',
      label: text('variables:variables.table.name.label'),
      render: ({ name }) => <code>{name}</code>,
    },
    { key: 'value', label: text('test.edit.configuration.datatable.value'), render: ({ value }) => value },
  ];
  return (
    <>
      <AutocompleteSelect<Offered>
        label={text('common:entity.datatable.scenario')}
        options={scenarios}
        initialValue={selected}
        disableClearable
        getOptionSelected={(a, b) => a.id === b.id}
        getOptionLabel={({ name, index }) =>
          name?.trim() || text('common:entity.unnamed.datatable.scenario', { index })
        }
        onChange={scenario => {
          if (!scenario) throw new Error('Not allowed to remove the DataTable Scenario selection');
          select(scenario as Offered);
        }}
      />
      {values.length > 0 && (
        <div className={styles.scenario}>
          <DataTable
            ariaLabel={text('test.edit.configuration.datatable.values')}
            rows={values}
            keyOf={({ name }) => name ?? ''}
            columns={columns}
          />
        </div>
      )}
    </>
  );
}
