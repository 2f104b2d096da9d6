/*
 * Shows the session's variables and lets the user filter them, override their current values, or
 * switch to a panel for the test's own variables or the session settings. Rows are derived from
 * the store. An edit travels from the table to a thunk that resolves the typed text and updates
 * the store, from which new rows follow. The panels replace the list instead of covering it, and
 * closing one brings the list back.
 */
import { useEffect, useMemo, useState } from 'react';
import { useForm } from 'react-hook-form';
import {
  canonicalizeVariablePatternsInObject,
  humanizeVariablePatternsInObject,
} from '../../../model/page/index.ts';
import { mentionsConcealed, resolveTemplateString } from '../../../model/page/template/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { closeVariablesView } from '../../../trainer/store/actions/secondary-windows.ts';
import {
  getPresentVariableState,
  getTrainingSessionState,
  getVariables,
} from '../../../trainer/store/selectors.ts';
import {
  bulkUpdateVariables,
  trackManageVariablesModalOpened,
  trackVariableCurrentValuesUpdated,
} from '../../../trainer/store/slices/variables.ts';
import { getUsableVariablesAsMap } from '../../../trainer/store/variable-lists.ts';
import { saveDataDrivenVariables } from '../../../trainer/store/variables/data-driven-variables.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { Form } from '../../kit/form.tsx';
import { Icon } from '../../kit/icon.tsx';
import { later } from '../../kit/later.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { VariableContext } from '../../variables/variable-autocomplete.tsx';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { getVariableRows } from './session-variable-rows.ts';
import styles from './variables.module.css';
import { type VariableRow, VariablesTable } from './variables-table.tsx';

/**
 * Both panels are loaded apart from this screen. The view fetches them once it is mounted, so that
 * opening one need not start the download.
 */
const DataDrivenVariablesEditor = later(
  async () => (await import('./data-driven-variables-editor.tsx')).DataDrivenVariablesEditor,
);
const SessionSettings = later(async () => (await import('./session-settings.tsx')).SessionSettings);

/**
 * An error boundary catches only what its children throw, so the view is a component of its own.
 * Closing the window stays possible when it fails.
 */
export default function VariablesScreen() {
  const text = useText('common');
  const dispatch = useAppDispatch();
  return (
    <TrainerErrorBoundary
      escapeFunction={() => dispatch(closeVariablesView())}
      escapeMessage={text('button.close')}
    >
      <VariablesView />
    </TrainerErrorBoundary>
  );
}

/** What the user has typed can refer to other variables, and counts with the values that those have now. */
const setCurrentValue =
  ({ name, currentValue }: VariableRow): Thunk =>
  (dispatch, getState) => {
    const { variables } = getPresentVariableState(getState());
    // The typed text may use the displayed names, so its patterns are brought into canonical form
    // before they are resolved.
    const written = canonicalizeVariablePatternsInObject(getVariables(getState()), currentValue);
    const value = resolveTemplateString(written, getUsableVariablesAsMap(variables) as never);
    // This looks at the pattern and not at the result, which no longer tells where it came from. A
    // reference to a password followed by "!" resolves to plain text, yet must still be masked.
    const maskDisplay = mentionsConcealed(written, getVariables(getState()));
    // For an empty text only the name is sent, without value or mask, and the variable returns to
    // its initial value.
    dispatch(bulkUpdateVariables([{ name, ...(currentValue !== '' && { value, maskDisplay }) }]));
    dispatch(trackVariableCurrentValuesUpdated({ updated: 1 }));
  };

function VariablesView() {
  const text = useText('variables');
  const dispatch = useAppDispatch();
  // Undefined stands for the list itself.
  const [panel, setPanel] = useState<'inputs' | 'configuration'>();
  const closePanel = () => setPanel(undefined);
  const [filter, setFilter] = useState('');
  const state = useAppSelector(getPresentVariableState);
  const session = useAppSelector(getTrainingSessionState);
  const variables = useAppSelector(getVariables);
  const rows = useMemo(() => getVariableRows(state, session, text), [state, session, text]);
  // These are offered through the context, so fields suggest the same names that the table
  // displays.
  const names = useMemo(() => rows.map(({ humanizedName }) => humanizedName), [rows]);
  // The form only holds text while it is being typed. Its submit handler does nothing, because
  // values are saved when a field is left.
  const form = useForm();
  const close = () => dispatch(closeVariablesView());
  // A panel in place of the list has this key for itself.
  useEscapeKey(() => panel || close());

  const count = rows.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: told once, as it was then
  useEffect(() => {
    dispatch(trackManageVariablesModalOpened({ count }));
  }, [dispatch]);

  useEffect(() => {
    void DataDrivenVariablesEditor.fetch();
    void SessionSettings.fetch();
  }, []);

  const inputs = session.journey.variables?.inputs;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new value of a variable must not reset what is typed
  const variableList = useMemo(() => humanizeVariablePatternsInObject(variables, inputs ?? []), [inputs]);

  // These early returns have to stay below all hooks, since React needs the same hooks in the same
  // order whichever panel is open.
  if (panel === 'configuration') return <SessionSettings onClose={closePanel} />;
  if (panel) {
    return (
      <VariableContext value={names}>
        <DataDrivenVariablesEditor
          variableList={variableList}
          onApply={list => dispatch(saveDataDrivenVariables(list))}
          onClose={closePanel}
        />
      </VariableContext>
    );
  }
  return (
    <VariableContext value={names}>
      <div className={styles.view}>
        <div className={styles.bar}>
          <h2>{text('view.title')}</h2>
          <TextField
            autoFocus
            value={filter}
            fullWidth={false}
            className={styles.filter}
            placeholder={text('view.filter')}
            ariaLabel={text('view.filter')}
            startAdornment={<Icon name="search" size="sm" ariaLabel="" />}
            onChange={event => setFilter(event.target.value)}
          />
          <SecondaryButton
            startIcon="edit"
            label={text('view.data.driven')}
            onClick={() => setPanel('inputs')}
          />
          <SecondaryButton
            startIcon="settings"
            label={text('view.configuration')}
            onClick={() => setPanel('configuration')}
          />
          <SecondaryButton label={text('common:button.close')} onClick={close} />
        </div>
        <Form form={form} onSubmit={() => {}} className={styles.table ?? ''}>
          <VariablesTable
            variablesList={rows}
            variableNameFilterValue={filter}
            onCurrentValueChange={list => {
              // The table replaces one row at most, so the first difference is the edit. Leaving a
              // field with its text unchanged finds none and dispatches nothing, which also keeps
              // the mask of a concealed value from being stored as the value itself.
              const changed = list.find((row, at) => row.currentValue !== rows[at]?.currentValue);
              if (changed) dispatch(setCurrentValue(changed));
            }}
          />
        </Form>
      </div>
    </VariableContext>
  );
}
