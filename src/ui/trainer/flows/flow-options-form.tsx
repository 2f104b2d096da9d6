import { useRef, useState } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { named, readZerezuzezoString, say } from '../../../model/page/index.ts';
import {
  type ExecuteFlowStep,
  FIELD__FLOW_PARAMETERS,
  getLastStepForIndex,
  sentenceOfStep,
} from '../../../model/steps/index.ts';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { updateFlow } from '../../../trainer/store/requests/recording.ts';
import { getFlowSteps, getVariables } from '../../../trainer/store/selectors.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { FormSection } from '../forms/form-section.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { ValueSelect } from '../forms/value-select.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import {
  type FlowOptionsValues,
  readFlowOptions,
  startingFlowOptions,
  validateFlowOptions,
} from './flow-options.ts';
import { FlowParametersSection } from './flow-parameters-section.tsx';
import { ManageFlowParametersPane } from './manage-flow-parameters-pane.tsx';

const leave = () => trainerNavigation(getRootPath());

function FlowOptionsForm() {
  const stepIndex = useFlowStepIndex()!;
  // The flow as it is stored: its steps go back unread.
  const step = useAppSelector(state => getLastStepForIndex(getFlowSteps(state), stepIndex));
  const edited = useRef(step as ExecuteFlowStep | undefined).current;
  return edited?.flow ? <FormOfFlow step={edited} /> : null;
}

function FormOfFlow({ step }: { step: ExecuteFlowStep }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const variables = useAppSelector(getVariables);
  const { usableVariablesAsList } = useVariablesOfStep();
  const [isManaging, setManaging] = useState(false);
  // A flow that was made in this session is named by its step until it is saved.
  const name = readZerezuzezoString(step.annotations?.description ?? '');
  const form = useForm<FlowOptionsValues>({
    defaultValues: useRef(startingFlowOptions(step, variables)).current,
    resolver: resolverOf(validateFlowOptions),
    mode: 'onTouched',
  });
  const [rows, iterationType] = useWatch({
    control: form.control,
    name: [FIELD__FLOW_PARAMETERS, 'iterationType'],
  });
  const kinds = ['none', 'fixed', 'variable', ...(iterationType === 'list' ? ['list'] : [])];
  return (
    <>
      <StepForm
        form={form}
        title={text('flow.options.title')}
        sentence={name ? say`<b>Start</b> flow ${named(name)}` : sentenceOfStep(step)}
        handleCancel={() => dispatch(leave())}
        onSubmit={async values => {
          await dispatch(updateFlow({ ...readFlowOptions(values, step, variables), index: stepIndex }));
          dispatch(leave());
        }}
      >
        <FlowParametersSection handleManageParameters={() => setManaging(true)} />
        <FormSection label={text('flow.loop.title')}>
          <ValueSelect
            name="iterationType"
            label={text('flow.loop.kind')}
            options={kinds.map(value => ({ value, label: text(`flow.loop.${value}`) }))}
          />
          {iterationType === 'fixed' && (
            <FormField name="iterationCount" type="number" min={1} label={text('flow.loop.count')} />
          )}
          {iterationType === 'variable' && (
            <ValueSelect
              name="iterationVariable"
              label={text('assertion.against.variable')}
              options={usableVariablesAsList.map(({ name, humanizedName }) => ({
                value: name,
                label: humanizedName,
              }))}
            />
          )}
        </FormSection>
      </StepForm>
      <ManageFlowParametersPane
        flowParameters={rows}
        show={isManaging}
        handleCancel={() => setManaging(false)}
        handleFormSubmit={next => {
          form.setValue(FIELD__FLOW_PARAMETERS, next, { shouldDirty: true });
          setManaging(false);
        }}
      />
    </>
  );
}

export default formScreen(FlowOptionsForm, leave, 'flow.options.escape');
