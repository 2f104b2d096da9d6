import { useFormContext, useWatch } from 'react-hook-form';
import { FIELD__FLOW_PARAMETERS } from '../../../model/steps/index.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { Help } from '../forms/form-section.tsx';
import { FlowParameterRows } from './flow-parameters.tsx';
import styles from './flows.module.css';

/** The values that this test gives to a flow, and the way to the flow's own. */
export function FlowParametersSection({ handleManageParameters }: { handleManageParameters: () => void }) {
  const text = useText('trainer');
  const { control } = useFormContext();
  const rows: unknown[] = useWatch({ control, name: FIELD__FLOW_PARAMETERS }) ?? [];
  return (
    <section className={styles.section}>
      <h3>
        {text('trainer.flow.parameters.title')}{' '}
        <Help placement="right">{text('trainer.flow.parameters.tooltip')}</Help>
      </h3>
      <p className={fields.help}>
        <RichText namespace="trainer" textKey="trainer.flow.parameters.description" />
      </p>
      {rows.length ? <FlowParameterRows /> : <p>{text('trainer.flow.parameters.empty')}</p>}
      <SecondaryButton
        size="small"
        startIcon="edit"
        label={text('trainer.flow.parameters.button.manage')}
        onClick={handleManageParameters}
      />
    </section>
  );
}
