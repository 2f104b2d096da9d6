import type {
  FileReference,
  UserDefinedInputVariable,
  UserDefinedOutputVariable,
} from '../../api/models/index.ts';
import { removeUserNamespace, uuidV4 } from '../../model/page/index.ts';
import {
  type Flow,
  FlowType,
  isPushFileStep,
  type StepAnnotations,
  type TrainerStep,
  toMobileScriptStep,
  translateToZereZuzezo,
} from '../../model/steps/index.ts';
import { prepareReusableVersionedEntityForUpdate } from '../host/versioned-entity.ts';

/** A variable that a flow takes in or gives out. */
export interface FlowVariable {
  name: string;
  defaultValue?: unknown;
}

/** A flow of the test, as the session has it. */
interface FlowParts {
  /** Both are absent until the service has the flow. */
  flowId?: string | undefined;
  version?: number | undefined;
  flowType: string;
  description?: string | undefined;
  steps: readonly TrainerStep[];
  scriptDescription?: string | undefined;
  inputVariables: readonly FlowVariable[];
  outputVariables: readonly FlowVariable[];
  stepAnnotations?: Record<number, StepAnnotations> | undefined;
  url?: string | undefined;
  parameters?: Flow['parameters'];
  reusable: boolean;
  workspaceId: string;
  mobilePlatform?: string | undefined;
  mobileTrainingInfo?: object | undefined;
}

/** The flow as the service keeps it. */
export function buildFlowObjectForApi(flow: FlowParts): Flow {
  const { flowId, version, steps } = flow;
  const isMobile = flow.flowType === FlowType.MOBILE;
  const record: Flow = {
    organization_id: flow.workspaceId,
    step_annotations: flow.stepAnnotations as Flow['step_annotations'],
    description: flow.description,
    flow_type: flow.flowType,
    parameters: flow.parameters,
    reusable: flow.reusable,
    ...(isMobile
      ? { json_steps: { steps: steps.map(toScriptRecord) } }
      : { script: translateToZereZuzezo(steps) }),
    mobile_platform: flow.mobilePlatform,
    mobile_training_info: flow.mobileTrainingInfo,
    script_description: flow.scriptDescription,
    url: flow.url,
    variables: {
      inputs: composeInputVariables(flow.inputVariables),
      outputs: composeOutputVariables(flow.outputVariables),
    },
    ...(flowId && { id: flowId }),
    ...(version !== undefined && version !== null && { version }),
  };
  return prepareReusableVersionedEntityForUpdate(maybeUpdateFileReferencesForFlow(record, steps));
}

/** The service knows variables without their namespace. */
const composeInputVariables = (variables: readonly FlowVariable[]): UserDefinedInputVariable[] =>
  variables.map(({ name, defaultValue }) => ({
    name: removeUserNamespace(name),
    ...(defaultValue !== undefined && defaultValue !== null && { default_value: String(defaultValue) }),
  }));

const composeOutputVariables = (variables: readonly FlowVariable[]): UserDefinedOutputVariable[] =>
  variables.map(({ name }) => ({ name: removeUserNamespace(name) }));

/** A step of a mobile flow. It keeps its id from save to save. */
function toScriptRecord(step: TrainerStep): object {
  const scriptStep = toMobileScriptStep(step);
  if (!scriptStep.stepId()) scriptStep.setStepId(step.stepId() ?? uuidV4());
  return scriptStep.getFormattedStep(true);
}

/** The uploads that the steps of a mobile flow send to the device, once for each step that sends them. */
function maybeUpdateFileReferencesForFlow(flow: Flow, steps: readonly TrainerStep[]): Flow {
  if (flow.flow_type !== FlowType.MOBILE) return flow;
  const references: FileReference[] = steps.filter(isPushFileStep).flatMap(({ vornStep }) =>
    (vornStep.descriptor.files ?? []).map(({ file: { id, name } }: { file: FileReference }) => ({
      id,
      name,
    })),
  );
  flow.file_references = [...(flow.file_references ?? []), ...references];
  return flow;
}
