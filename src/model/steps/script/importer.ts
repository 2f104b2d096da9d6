import { type MobileFindDescriptor, mapTemplates } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import { createAction, createStep, findYamlReader } from './classes.ts';
import { MobileFindAction } from './find-action.ts';
import { parseScript } from './parse-script.ts';
import type { ScriptRecord } from './script-values.ts';
import type { VornStep } from './step.ts';
import { VornStepV2 } from './version2-step.ts';

/** What the importer reads of the service's record of a flow. */
export interface StoredFlow {
  /** The statements of a web flow, one a line. */
  script?: string | null;
  /** One description a line, in the order of the steps. */
  script_description?: string | null;
  /** By the position of the step. */
  step_annotations?: Record<string, ScriptRecord> | null;
  /** The steps of a mobile flow, each a record {name: body}. */
  json_steps?: { steps?: ScriptRecord[] } | null;
}

/** Reads the steps of a flow, whichever form it has. Whatever cannot be read fails, so that nothing gets lost. */
export function importFlowSteps(flow: StoredFlow): VornStep[] {
  return flow.script ? importWebFlow(flow) : importMobileFlow(flow);
}

function importWebFlow(flow: StoredFlow): VornStep[] {
  return withNotes(flow, flow.script ? parseStatements(flow.script) : []);
}

function importMobileFlow(flow: StoredFlow): VornStep[] {
  return withNotes(flow, (flow.json_steps?.steps ?? []).map(readYamlStep));
}

/** The steps of a script; `firstAction` stands before the calls of every one, `change` is made to their texts. */
export function parseStatements(
  script: string,
  firstAction?: VornAction,
  change?: (text: string) => string,
): VornStep[] {
  return parseScript(script).map(({ calls: written, isDisabled }) => {
    const calls = change ? mapTemplates(written, change) : written;
    const actions = calls.slice(0, -1).map(({ name, args }) => createAction(name, args));
    if (firstAction) actions.unshift(firstAction);
    const verb = calls.at(-1)!;
    const step = createStep(verb.name, verb.args, actions);
    step.setDisabled(isDisabled);
    return step;
  });
}

/** Reads one step of a mobile flow, {name: body}. One of an unknown name keeps its body as it is. */
export function readYamlStep(record: ScriptRecord): VornStep {
  const [name, body] = Object.entries(record)[0] ?? [];
  if (!name) throw new Error('A step of the flow has no name');
  const reader = findYamlReader(name);
  return reader ? reader.fromYaml(name, body ?? {}) : new RecordStep(name, { ...body });
}

function withNotes(flow: StoredFlow, steps: VornStep[]): VornStep[] {
  const descriptions = flow.script_description?.split('\n') ?? [];
  let actionsSoFar = 0;
  steps.forEach((step, position) => {
    step.setDescription(descriptions[position]);
    const annotation = flow.step_annotations?.[position];
    if (annotation) step.setAnnotation(annotation);
    step.setStepSourceIndexInFlow(position);
    step.setActionSourceIndexInStep(step.actions.length);
    step.actions.forEach((action, index) => {
      action.setActionSourceIndexInStep(index);
      action.cumulativeActionSourceIndexInFlow = actionsSoFar++;
    });
    step.cumulativeActionSourceIndexInFlow = actionsSoFar;
  });
  return steps;
}

/** A step without a version-2 class of its own, in the form in which mobile flows keep it. */
class RecordStep extends VornStepV2 {
  override stepDescription(): string {
    return this.descriptor.description ?? this.name;
  }
}

/**
 * The one step of a script text as mobile flows keep it. The find of an app's element has no script text: it is
 * given beside the calls that follow it, as in (`evaluate_presence("present").assert()`, find).
 */
export function parseZereZuzezoIntoV2Step(text: string, find?: MobileFindDescriptor): VornStepV2 {
  const [step, ...others] = parseStatements(text, find && MobileFindAction.fromDescriptor(find));
  if (!step || others.length) throw new Error(`Expected the text of one step: ${text.slice(0, 80)}`);
  const [name, body] = Object.entries(step.getFormattedStep())[0]!;
  return new RecordStep(name, body, step.getActionCode());
}
