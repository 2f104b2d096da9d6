import { useForm, useFormContext, useWatch } from 'react-hook-form';
import { FIELD__FLOW_PARAMETERS, FlowType } from '../../../model/steps/index.ts';
import { Form } from '../../kit/form.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import { SlidingPane } from '../../kit/sliding-pane.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import { VariablesOfStep } from '../forms/variables-of-step.tsx';
import { panePlacement } from '../menus/pane-placement.ts';
import styles from './flows.module.css';

export interface FlowParameterRow {
  name: string;
  defaultValue: string;
  overrideValue: string;
}

interface FlowParametersPaneProps {
  flowParameters: readonly { name: string; default_value?: unknown }[];
  flowType?: string | undefined;
  show: boolean;
  /** Without an argument the flow runs with its defaults. */
  handleSubmit: (overrides?: FlowParameterRow[]) => void;
  handleCancel: () => void;
}

/** The values that a test gives to the parameters of a flow. */
export function FlowParametersPane({
  flowParameters,
  flowType,
  show,
  handleSubmit,
  handleCancel,
}: FlowParametersPaneProps) {
  const text = useText('trainer');
  const form = useForm<{ [FIELD__FLOW_PARAMETERS]: FlowParameterRow[] }>({
    values: {
      [FIELD__FLOW_PARAMETERS]: flowParameters.map(({ name, default_value }) => ({
        name,
        defaultValue: String(default_value ?? ''),
        overrideValue: '',
      })),
    },
  });
  return (
    <SlidingPane
      open={show}
      title={text('trainer.flow.parameters.manage.title')}
      onClose={handleCancel}
      {...panePlacement(flowType === FlowType.MOBILE, { mobile: 45, browser: 80 })}
    >
      <Form
        form={form}
        className={styles.parameters ?? ''}
        onSubmit={({ parameters }) => {
          const given = parameters.filter(({ overrideValue }) => overrideValue !== '');
          if (given.length) handleSubmit(given);
          else handleSubmit();
        }}
      >
        <VariablesOfStep>
          <FlowParametersForm handleCancel={handleCancel} />
        </VariablesOfStep>
      </Form>
    </SlidingPane>
  );
}

function FlowParametersForm({ handleCancel }: { handleCancel: () => void }) {
  const text = useText('trainer');
  return (
    <>
      <p>{text('trainer.import.flows.parameters.description')}</p>
      <FlowParameterRows autoFocus />
      <PairedSubmitButtons handleCancel={handleCancel} saveComponent={text('trainer.flow.parameters.done')} />
    </>
  );
}

export function FlowParameterRows({ autoFocus = false }) {
  const { control } = useFormContext();
  const parameters: FlowParameterRow[] = useWatch({ control, name: FIELD__FLOW_PARAMETERS }) ?? [];
  return parameters.map(({ name, defaultValue }, at) => (
    <div key={name} className={styles.parameter}>
      <code>flow.{name}</code>
      <span>=</span>
      <PatternField
        name={`${FIELD__FLOW_PARAMETERS}.${at}.overrideValue`}
        placeholder={defaultValue}
        ariaLabel={`flow.${name}`}
        autoFocus={autoFocus && at === 0}
      />
    </div>
  ));
}
