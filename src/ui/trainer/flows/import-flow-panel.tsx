import { useMemo, useState } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { shallowEqual } from 'react-redux';
import type { Flow } from '../../../model/steps/index.ts';
import { cancelFlowStep } from '../../../trainer/store/actions/step-list.ts';
import { type FlowParameterOverride, recordFlow } from '../../../trainer/store/requests/recording.ts';
import { getMobileDeviceDetails, getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import type { TrainingSession } from '../../../trainer/store/slices/training.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { Form } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import { goToChoices } from '../../kit/keyboard.ts';
import { Loading } from '../../kit/loading.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { filterFlows } from './flow-filter.ts';
import { FlowParametersPane } from './flow-parameters.tsx';
import { NoFlows, useFlowTaskSearch } from './flow-task-search.tsx';
import styles from './flows.module.css';
import { getReusableFlows } from './reusable-flows.ts';
import { SelectableFlowRow } from './selectable-flow-row.tsx';

const mapImportFlowState = (state: RootState) => ({
  reusableFlows: getReusableFlows(state),
  isLoading: state.flows.isLoading,
  trainingSession: getTrainingSessionState(state),
  mobilePlatform:
    getMobileDeviceDetails(state)?.platformName ?? getTrainingSessionState(state).journey?.mobile_platform,
});

interface PanelPlace {
  isWithinMyFlowsMenu: boolean;
  handleCloseAddStepMenu?: () => void;
}

export function ImportFlowPanelContainer(place: PanelPlace) {
  const state = useAppSelector(mapImportFlowState, shallowEqual);
  return <ImportFlowPanel {...state} {...place} />;
}

interface ImportFlowPanelProps extends PanelPlace {
  reusableFlows: readonly Flow[];
  isLoading: boolean;
  mobilePlatform?: string | undefined;
  trainingSession: TrainingSession;
}

/** Puts one of the workspace's flows at the cursor. */
function ImportFlowPanel({
  reusableFlows,
  isLoading,
  isWithinMyFlowsMenu,
  handleCloseAddStepMenu,
  mobilePlatform,
  trainingSession,
}: ImportFlowPanelProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const form = useForm({ defaultValues: { filter: '' } });
  const filter = useWatch({ control: form.control, name: 'filter' });
  const [selectedFlow, selectFlow] = useState<Flow>();
  const [showFlowParameterPanel, setShowFlowParameterPanel] = useState(false);
  const named = useMemo(() => filterFlows(reusableFlows, filter), [reusableFlows, filter]);
  const search = useFlowTaskSearch(reusableFlows, filter, mobilePlatform);
  const shown = named.length ? named : (search.found ?? []);
  if (isLoading) return <Loading />;

  const close = () => handleCloseAddStepMenu?.();
  const insert = (flow: Flow, overrides?: FlowParameterOverride[]) => {
    dispatch(recordFlow(flow, trainingSession, overrides));
    close();
  };
  const submit = () => {
    if (!selectedFlow) close();
    else if (selectedFlow.parameters?.length) setShowFlowParameterPanel(true);
    else insert(selectedFlow);
  };
  return (
    <div className={styles.panel}>
      {!isWithinMyFlowsMenu && (
        <h2 className={styles.heading}>
          {text('trainer.import.flows')}
          <Icon
            name="help_outline"
            size="sm"
            ariaLabel={text('trainer.import.flows.help')}
            tooltip={text('trainer.import.flows.help')}
          />
        </h2>
      )}
      <Form form={form} onSubmit={submit} className={styles.form}>
        <div className={styles.filter}>
          <FormField
            name="filter"
            autoFocus
            placeholder={text('trainer.import.flows.filter')}
            ariaLabel={text('trainer.import.flows.filter')}
            onKeyDown={goToChoices}
          />
        </div>
        <div className={styles.flows} role="radiogroup" aria-label={text('trainer.add.flows')}>
          {shown.map(flow => (
            <SelectableFlowRow key={flow.id} {...{ flow, selectedFlow }} handleSelectFlow={selectFlow} />
          ))}
        </div>
        {!shown.length && <NoFlows {...search} hasFilter={filter.trim() !== ''} />}
        <div className={styles.buttons}>
          <PairedSubmitButtons
            disabled={!selectedFlow || !shown.includes(selectedFlow)}
            saveComponent={text('trainer.import.flows.insert')}
            handleCancel={() => {
              dispatch(cancelFlowStep());
              close();
            }}
          />
        </div>
      </Form>
      <FlowParametersPane
        show={showFlowParameterPanel}
        flowParameters={selectedFlow?.parameters ?? []}
        flowType={selectedFlow?.flow_type}
        handleSubmit={overrides => selectedFlow && insert(selectedFlow, overrides)}
        handleCancel={() => {
          setShowFlowParameterPanel(false);
          close();
        }}
      />
    </div>
  );
}
