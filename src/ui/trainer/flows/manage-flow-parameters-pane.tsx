import { useMemo } from 'react';
import { type UseFormReturn, useFieldArray, useForm, useFormContext, useWatch } from 'react-hook-form';
import { FIELD__FLOW_PARAMETERS_DEFAULTS } from '../../../model/steps/index.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { IconButton, SecondaryButton } from '../../kit/buttons.tsx';
import { FieldError, FieldNote, Form } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import { SlidingPane } from '../../kit/sliding-pane.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import { panePlacement } from '../menus/pane-placement.ts';
import { isNameRepeated, nameErrors } from './flow-options.ts';
import type { FlowParameterRow } from './flow-parameters.tsx';
import styles from './flows.module.css';

interface DefaultsValues {
  [FIELD__FLOW_PARAMETERS_DEFAULTS]: FlowParameterRow[];
}

interface ManageFlowParametersPaneProps {
  flowParameters: readonly FlowParameterRow[];
  show: boolean;
  handleCancel: () => void;
  handleFormSubmit: (rows: FlowParameterRow[]) => void;
}

const emptyRow: FlowParameterRow = { name: '', defaultValue: '', overrideValue: '' };
const LIST = FIELD__FLOW_PARAMETERS_DEFAULTS;

/** What a flow can be given, and what it has where nobody gives anything. Holds for all tests that use it. */
export function ManageFlowParametersPane({ show, ...form }: ManageFlowParametersPaneProps) {
  const text = useText('trainer');
  const isMobile = useAppSelector(isMobileTrainingSession);
  return (
    <SlidingPane
      open={show}
      title={text('flow.parameters.manage.title')}
      onClose={form.handleCancel}
      closesOnClickAway={false}
      {...panePlacement(isMobile, { mobile: 45, browser: 95 })}
    >
      {show && <FormOfDefaults {...form} isMobile={isMobile} />}
    </SlidingPane>
  );
}

function FormOfDefaults({
  flowParameters,
  handleCancel,
  handleFormSubmit,
  isMobile,
}: Omit<ManageFlowParametersPaneProps, 'show'> & { isMobile: boolean }) {
  const form = useForm<DefaultsValues>({
    defaultValues: { [LIST]: flowParameters.length ? [...flowParameters] : [emptyRow] },
    mode: 'onChange',
    resolver: values => {
      const wrong = nameErrors(values[LIST]).map(message => message && { name: { type: 'name', message } });
      return wrong.some(Boolean)
        ? { values: {}, errors: { [LIST]: wrong } as never }
        : { values, errors: {} };
    },
  });
  return (
    <Form
      form={form}
      className={styles.parameters ?? ''}
      onSubmit={values =>
        handleFormSubmit(values[LIST].map(row => ({ ...row, overrideValue: row.overrideValue ?? '' })))
      }
    >
      <ManageFlowParameterDefaultsForm form={form} handleCancel={handleCancel} isMobile={isMobile} />
    </Form>
  );
}

interface ManageFlowParameterDefaultsFormProps {
  form: UseFormReturn<DefaultsValues>;
  handleCancel: () => void;
  isMobile: boolean;
}

function ManageFlowParameterDefaultsForm({
  form,
  handleCancel,
  isMobile,
}: ManageFlowParameterDefaultsFormProps) {
  const text = useText('trainer');
  const { isDirty, isValid, defaultValues } = form.formState;
  const names = useWatch({ control: form.control, name: LIST }).map(({ name }) => name);
  const gone = (defaultValues?.[LIST] ?? [])
    .flatMap(row => row?.name || [])
    .filter(name => !names.includes(name));
  return (
    <>
      <p>{text('flow.parameters.manage.description')}</p>
      <ManageFlowParameterDefaultsFields />
      {gone.length > 0 && (
        <FieldNote kind="warning">{text('flow.parameters.gone', { names: gone.join(', ') })}</FieldNote>
      )}
      <PairedSubmitButtons
        disabled={!isDirty}
        incomplete={!isValid}
        handleCancel={handleCancel}
        {...(isMobile && { rowClass: 'save-cancel-row-fix-mobile' })}
      />
    </>
  );
}

function ManageFlowParameterDefaultsFields() {
  const text = useText('trainer');
  const { control, setValue } = useFormContext<DefaultsValues>();
  const { fields, append, remove } = useFieldArray({ control, name: LIST });
  const rows = useWatch({ control, name: LIST });
  const names = useMemo(() => rows.map(({ name }) => name), [rows]);
  return (
    <>
      {fields.map(({ id }, at) => {
        const name = names[at] ?? '';
        const isRepeated = isNameRepeated(rows, name);
        return (
          <div key={id} className={styles.parameterDefault}>
            <IconButton
              iconName="delete"
              ariaLabel={text('common:table.row.delete', { item: name || at + 1 })}
              onClick={() => remove(at)}
            />
            <div>
              <FormField
                _hideErrorMessage
                name={`${LIST}.${at}.name`}
                ariaLabel={text('flow.parameter.name')}
                placeholder={text('flow.parameter.name')}
                autoFocus={!name}
                _handleChange={(path, typed: string) => {
                  const next = typed.replaceAll(' ', '_');
                  if (next !== typed)
                    setValue(path as never, next as never, { shouldDirty: true, shouldValidate: true });
                }}
              />
              {isRepeated ? (
                <FieldNote kind="error">{text('flow.parameter.unique')}</FieldNote>
              ) : (
                name && <FieldError name={`${LIST}.${at}.name`} />
              )}
            </div>
            <span className={styles.equals}>=</span>
            <PatternField
              name={`${LIST}.${at}.defaultValue`}
              ariaLabel={text('flow.parameter.default')}
              placeholder={text('flow.parameter.default')}
            />
          </div>
        );
      })}
      <SecondaryButton
        startIcon="add"
        label={text('flow.parameter.add')}
        onClick={() => append({ ...emptyRow })}
      />
    </>
  );
}
