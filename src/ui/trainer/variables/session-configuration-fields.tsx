import { fetchConfigurationOptions } from '../../../trainer/store/requests/session-configuration.ts';
import type {
  SessionConfigurationOptions,
  SessionConfigurationSelection,
} from '../../../trainer/store/variables/session-configuration.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { TextButton } from '../../kit/buttons.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useTrainingSessionConfigOptions } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { DataTableSelection } from './data-table-selection.tsx';
import { useAnswer } from './use-answer.ts';
import styles from './variables.module.css';

interface SessionConfigurationFieldsProps {
  selection: SessionConfigurationSelection;
  isMobileTest: boolean;
  workspaceId: string;
  onChange: (selection: SessionConfigurationSelection) => void;
}

const withoutSlash = (address = '') => address.replace(/\/$/, '');

/** Where the chosen application runs in the chosen environment. */
const addressOf = (
  { deployments }: SessionConfigurationOptions,
  { applicationId, environmentId }: SessionConfigurationSelection,
): string | undefined =>
  Object.values(deployments).find(
    deployment => deployment.application_id === applicationId && deployment.environment_id === environmentId,
  )?.uri ?? undefined;

export function SessionConfigurationFields({
  selection,
  isMobileTest,
  workspaceId,
  onChange,
}: SessionConfigurationFieldsProps) {
  const text = useText('variables');
  const answered = useAnswer(fetchConfigurationOptions, workspaceId);
  const options = useTrainingSessionConfigOptions();
  const address = addressOf(options, selection);
  const isOwnAddress = Boolean(selection.url) && withoutSlash(selection.url) !== withoutSlash(address);

  /** The address goes along, unless it is one that the user has typed. */
  const moveTo = (changes: Partial<SessionConfigurationSelection>) => {
    const next = { ...selection, ...changes };
    const url = (!isOwnAddress && addressOf(options, next)) || next.url;
    onChange({ ...next, url });
  };

  return (
    <div className={styles.fields}>
      {answered && 'problem' in answered && (
        <FieldNote kind="error">
          {text('common:about', { what: text('configuration.options.failed'), more: answered.problem })}
        </FieldNote>
      )}
      <div className={styles.pair}>
        <RecordSelect
          label={text('common:entity.application')}
          records={options.applications}
          suggested={options.suggestedApplicationIds}
          id={selection.applicationId}
          onChange={applicationId => moveTo({ applicationId })}
        />
        <RecordSelect
          label={text('common:entity.environment')}
          records={options.environments}
          suggested={options.suggestedEnvironmentIds}
          id={selection.environmentId}
          onChange={environmentId => moveTo({ environmentId })}
        />
      </div>
      {!isMobileTest && (
        <div>
          <TextField
            label={text('configuration.url')}
            value={selection.url ?? ''}
            error={!selection.url}
            inputProps={{ inputMode: 'url', spellCheck: false }}
            onChange={({ target }) => onChange({ ...selection, url: target.value.trim() })}
          />
          {!selection.url && <FieldNote kind="error">{text('configuration.url.missing')}</FieldNote>}
          {address && isOwnAddress && (
            <TextButton
              size="small"
              label={text('configuration.url.use', { address })}
              onClick={() => onChange({ ...selection, url: address })}
            />
          )}
        </div>
      )}
      <RecordSelect
        isClearable
        label={text('common:entity.credentials')}
        records={options.credentials}
        suggested={options.suggestedCredentialsIds}
        id={selection.credentialsId}
        onChange={credentialsId => onChange({ ...selection, credentialsId })}
      />
      <DataTableSelection
        enabled={Boolean(selection.dataTableId)}
        tableId={selection.dataTableId}
        scenarioId={selection.scenarioId}
        workspaceId={workspaceId}
        onScenarioChanged={({ table, scenario }) =>
          onChange({
            ...selection,
            dataTable: table,
            dataTableId: table?.id ?? undefined,
            scenario,
            scenarioId: scenario?.id ?? undefined,
          })
        }
      />
    </div>
  );
}

interface Named {
  id?: string | null;
  name?: string | null;
}

interface RecordSelectProps {
  label: string;
  records: Record<string, Named>;
  /** Stand first. */
  suggested: readonly string[];
  id: string | undefined;
  isClearable?: boolean;
  onChange: (id: string | undefined) => void;
}

function RecordSelect({ label, records, suggested, id, isClearable = false, onChange }: RecordSelectProps) {
  const rank = ({ id }: Named) => Number(!suggested.includes(id ?? ''));
  const text = useText('variables');
  const options = Object.values(records).sort(
    (a, b) => rank(a) - rank(b) || (a.name ?? '').localeCompare(b.name ?? ''),
  );
  return (
    <AutocompleteSelect<Named>
      label={label}
      options={options}
      initialValue={id ? records[id] : undefined}
      disableClearable={!isClearable}
      placeholder={text(isClearable ? 'configuration.none' : 'configuration.choose')}
      getOptionSelected={(a, b) => a.id === b.id}
      getOptionLabel={({ name }) => name ?? ''}
      onChange={chosen => onChange((chosen as Named | null)?.id ?? undefined)}
    />
  );
}
