import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { SelectedStep } from '../../../../api-tests/document/types.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ExpandableCard } from '../../frame/expandable-card.tsx';
import { flowPath, useDocumentValue } from '../document/use-document.ts';
import { FlowParametersTable } from './flow-parameters-table.tsx';
import { MinimalTabToggle } from './minimal-tab-toggle.tsx';
import { TestVariablesTable, type VariableTableOperations } from './test-variables-table.tsx';

const testVariables = 0;
const flowParameters = 1;

/** The variables of the test, or the parameters of the selected step's shared flow. */
export function VariablesAccordion({ selectedStep }: { selectedStep: SelectedStep }) {
  const text = useText('apiTestEditor');
  const { flowId, flowIndex } = selectedStep.stepSelected ? selectedStep : { flowId: '', flowIndex: -1 };
  const isReusable = useDocumentValue<boolean | undefined>(flowPath(flowId, 'reusable')) === true;
  const [isOpen, setOpen] = useState(false);
  const [view, setView] = useState(testVariables);
  const table = useRef<VariableTableOperations>(null);
  if (view === flowParameters && !isReusable) setView(testVariables);
  const add = () => {
    if (!isOpen) flushSync(() => setOpen(true));
    table.current?.addRow();
  };
  return (
    <ExpandableCard
      isCardHeaderClickable
      isOpenExternal={isOpen}
      setOpenExternal={setOpen}
      expandLabel={text('common:popover.expand.label')}
      renderTitle={() => (
        <>
          <Icon name="variable" ariaLabel="" />
          <h2>{text('variables.accordion.variables')}</h2>
        </>
      )}
      titleContentRight={
        <>
          {isReusable && (
            <MinimalTabToggle
              delimiter="|"
              headers={[
                text('variables.accordion.test.variables'),
                text('variables.accordion.flow.parameters'),
              ]}
              selectedIndexExternal={view}
              setSelectedIndexExternal={setView}
            />
          )}
          <IconButton
            iconName="add"
            ariaLabel={text('variables.accordion.add.variable')}
            tooltip={text('variables.accordion.add.variable')}
            tooltipPlacement="top"
            onClick={add}
          />
        </>
      }
      content={
        view === flowParameters ? (
          <FlowParametersTable hideAddRow flowIndex={flowIndex} ref={table} />
        ) : (
          <TestVariablesTable ref={table} />
        )
      }
    />
  );
}
