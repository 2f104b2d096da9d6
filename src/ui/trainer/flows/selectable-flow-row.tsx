import type { Flow } from '../../../model/steps/index.ts';
import { classNames } from '../../kit/attributes.ts';
import formStyles from '../../kit/form.module.css';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { FlowInfoTooltip, FlowLabels } from './flow-info-tooltip.tsx';
import styles from './flows.module.css';

interface SelectableFlowRowProps {
  flow: Flow;
  selectedFlow?: Flow | undefined;
  handleSelectFlow: (flow: Flow) => void;
}

export function SelectableFlowRow({ flow, selectedFlow, handleSelectFlow }: SelectableFlowRowProps) {
  const text = useText('trainer');
  const id = `radio-button-${flow.id}`;
  const isSelected = selectedFlow?.id === flow.id;
  return (
    <label htmlFor={id} className={classNames(styles.flow, isSelected && styles.selected)}>
      <input
        type="radio"
        id={id}
        // One name for all: the arrow keys move between them.
        name="flow"
        value={flow.id}
        data-testid={id}
        className={formStyles.radio}
        checked={isSelected}
        onChange={() => handleSelectFlow(flow)}
      />
      <span className={styles.name}>{flow.description || text('trainer.import.flows.unnamed')}</span>
      <FlowLabels flow={flow} />
      <Icon
        name="info"
        size="sm"
        ariaLabel=""
        tooltip={<FlowInfoTooltip flow={flow} />}
        tooltipPlacement="left"
      />
    </label>
  );
}
