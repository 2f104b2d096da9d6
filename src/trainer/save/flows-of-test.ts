import { namespace, readZerezuzezoString } from '../../model/page/index.ts';
import {
  deepCopy,
  type ExecuteFlowStep,
  type Flow,
  FlowSteps,
  FlowType,
  factsOfFlow,
  flowKeyOf,
  generateHumanizedSteps,
  getFlowDescription,
  getStepAnnotations,
  getStepsForFlow,
  isDefaultFlow,
  isOwnFlow,
  isStepWithReusableFlow,
  type Snippet,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { entityExistsOnBranch, getEntityVersionForBranchName } from '../store/entity-versions.ts';
import {
  getFlowSteps,
  getPresentVariableState,
  getTrainingSessionState,
  getVariables,
  isMobileTrainingSession,
} from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';
import { buildFlowObjectForApi } from './flow-record.ts';
import { variablesOfFlow } from './flow-variables.ts';

/** One of the flows that a test consists of, in the order in which they run. */
export interface TestFlow {
  /** Tells the flow in the answers of a save. */
  trackingId: string;
  steps: readonly TrainerStep[];
  /** As the session has it; absent for steps that have not been saved yet. */
  record?: Flow | undefined;
  /** As the service has it, or the last that is known of it. */
  stored?: Flow | undefined;
  /** The name that the user has given to a reusable flow here; it is the same in every test. */
  name?: string | undefined;
  /** Stands for a reusable flow. The other flows are the test's own: the steps that stand side by side. */
  flowStep?: ExecuteFlowStep;
}

export function getFlowsOfTest(state: RootState): TestFlow[] {
  const { journeyFlows = [] } = getTrainingSessionState(state).journey ?? {};
  const storedOwn: Flow[] = journeyFlows.filter(isOwnFlow);
  const tree = getFlowSteps(state);
  const flows: TestFlow[] = [];
  let own: TrainerStep[] | undefined;
  for (const step of tree.steps) {
    if (isStepWithReusableFlow(step)) {
      const trackingId = flowKeyOf(step)!;
      flows.push({
        trackingId,
        steps: getStepsForFlow(tree, trackingId),
        record: step.flow,
        stored: tree.importedFlow(trackingId)?.stored ?? step.flow,
        name: givenName(tree.steps, trackingId),
        flowStep: step,
      });
      own = undefined;
    } else if (own) own.push(step);
    else {
      own = [step];
      const position = flows.filter(({ flowStep }) => !flowStep).length;
      const stored = storedOwn[position];
      flows.push({ trackingId: `own-${position}`, steps: own, record: stored, stored });
    }
  }
  return flows;
}

/** The flow may stand in the test several times, and have its name in one place. */
function givenName(steps: readonly TrainerStep[], key: string): string | undefined {
  const named = steps.find(step => flowKeyOf(step) === key && step.annotations?.description);
  return named && readZerezuzezoString(named.annotations!.description!);
}

/** The record that a save writes for the flow. */
export function toFlowRecord(state: RootState, flow: TestFlow, workspaceId: string): Flow {
  const { steps, record, name, flowStep } = flow;
  const { url, journey } = getTrainingSessionState(state);
  const { trainingInfo, deviceDetails } = state.training.mobile;
  const isMobile = isMobileTrainingSession(state);
  return buildFlowObjectForApi({
    flowId: record?.id,
    version: record?.version,
    flowType: record?.flow_type ?? (isMobile ? FlowType.MOBILE : FlowType.ZEREZUZEZO),
    description: name ?? (record && getFlowDescription(record)),
    steps,
    scriptDescription: describeSteps(state, steps),
    ...variablesOfFlow(state, flow),
    stepAnnotations: getStepAnnotations(steps),
    url: record?.url ?? url,
    parameters: record?.parameters,
    reusable: flowStep !== undefined,
    workspaceId,
    ...(isMobile && {
      mobilePlatform: record?.mobile_platform ?? journey.mobile_platform ?? deviceDetails?.platformName,
      mobileTrainingInfo: trainingInfo ?? record?.mobile_training_info,
    }),
  });
}

/** One line for each step, as the web application lists them. */
function describeSteps(state: RootState, steps: readonly TrainerStep[]): string {
  return generateHumanizedSteps([], steps, getVariables(state))
    .map(({ step }) => step!.replace(/\s*\n\s*/g, ' '))
    .join('\n');
}

/**
 * Whether the service has this of one of the test's own flows already. On the branch itself: another one's steps may move
 * from flow to flow, and would be in the test twice, or not at all.
 */
export function isStored(own: Flow, stored: Flow | undefined, branchName: string): boolean {
  if (!stored?.invariant_id || !entityExistsOnBranch(stored, { name: branchName })) return false;
  if (stored.version !== getEntityVersionForBranchName(branchName, stored)) return false;
  const facts = (flow: Flow) => {
    const { script, json_steps, script_description, step_annotations = {}, variables } = flow;
    // The service gives back nothing for an empty text.
    const [url, description] = [flow.url || undefined, flow.description || undefined];
    return withoutIds(
      JSON.stringify([script, json_steps, script_description, step_annotations, variables, url, description]),
    );
  };
  return facts(own) === facts(stored);
}

/** A shared flow is left alone as long as it is what the service has of it on the branch. */
export function isToBeWritten(state: RootState, flow: TestFlow, branchName: string): boolean {
  const { record, stored, name, flowStep } = flow;
  if (!flowStep) return true;
  // Without steps: a flow that could not be loaded, or a check that the service carries out itself.
  if (flowStep.flowError || !stored || isDefaultFlow(stored)) return false;
  if (!stored.invariant_id) return true;
  if (factsOfFlow({ ...record, ...(name && { description: name }) }) !== factsOfFlow(stored)) return true;
  const isOfBranch = stored.version === getEntityVersionForBranchName(branchName, stored);
  return !isOfBranch || contentOf(flow.steps, stored) !== contentOf(storedSteps(state, stored), stored);
}

/** What a save would store of the steps. Selectors are told by what they say, not by the names they have here. */
function contentOf(steps: readonly TrainerStep[], { flow_type = '' }: Flow): string {
  const { script, json_steps } = buildFlowObjectForApi({
    flowType: flow_type,
    steps,
    inputVariables: [],
    outputVariables: [],
    reusable: true,
    workspaceId: '',
  });
  return withoutIds(JSON.stringify([script, json_steps, getStepAnnotations(steps)]));
}

const withoutIds = (content: string): string => content.replace(/uuid\\*"?:\s*\\*"[^"\\]*/g, '');

function storedSteps(state: RootState, stored: Flow): TrainerStep[] {
  const steps = new FlowSteps();
  // An import adds what the steps create.
  const variables = namespace(deepCopy(getPresentVariableState(state).variables));
  steps.import(stored, variables, state.snippets.latestByInvariantId as Record<string, Snippet>);
  return steps.steps;
}
