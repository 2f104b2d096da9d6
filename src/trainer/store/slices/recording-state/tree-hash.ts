import { flowKeyOf, type JourneyFlows, type TrainerStep } from '../../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../../model/steps/script/index.ts';

/** What only the trainer knows of a step: no save holds it. */
const unsavedKeys: ReadonlySet<string> = new Set([
  'isSelected',
  'isExpanded',
  'collapsed',
  'id',
  'instanceId',
  'flow',
  'flowInvariantId',
  'sourceEventIdentifiers',
  'selectorSearchResult',
]);
/** Anywhere inside a step: what differs between equal selectors, and what a run or the script's writer fills in. */
const unsavedInnerKeys: ReadonlySet<string> = new Set([
  'uuid',
  'selector_type',
  'overrides',
  'findSummaries',
]);

/** Steps that are in a state never change, so each is read once. Flow steps stand for what their flow holds, too. */
const hashes = new WeakMap<TrainerStep, number>();

/** Equal, in every process, for two trees that a save would store alike. */
export const hashOfTree = (tree: JourneyFlows): string => hashOfList(tree, tree.steps).toString(36);

function hashOfList(tree: JourneyFlows, steps: readonly TrainerStep[]): number {
  let hash = steps.length;
  for (const step of steps) hash = mix(hash, hashes.get(step) ?? hashOfStep(tree, step));
  return hash >>> 0;
}

function hashOfStep(tree: JourneyFlows, step: TrainerStep): number {
  const hash = isVornStepAdapter(step)
    ? hashOf([step.stepType, step.annotations, (step.vornStep as any).descriptor])
    : hashOfRecord(step, unsavedKeys);
  const key = flowKeyOf(step);
  if (key !== undefined) return mix(hash, hashOfFlow(tree, key));
  hashes.set(step, hash);
  return hash;
}

function hashOfFlow(tree: JourneyFlows, key: string): number {
  if (!Object.hasOwn(tree.importedFlowInfo, key)) return hashOf(key);
  // The key that the flow had first stays when the flow is saved.
  const { flowId, flowSteps } = tree.importedFlowInfo[key]!;
  return mix(hashOf(flowId), hashOfList(tree, flowSteps.steps));
}

function mix(a: number, b: number): number {
  const mixed = Math.imul(a ^ b, 0x85ebca6b);
  return Math.imul(mixed ^ (mixed >>> 15), 0xc2b2ae35) + a;
}

function hashOf(value: unknown): number {
  if (Array.isArray(value)) return value.reduce((hash, entry) => mix(hash, hashOf(entry)), value.length);
  if (typeof value === 'object' && value !== null) return hashOfRecord(value, unsavedInnerKeys);
  return hashOfText(`${typeof value} ${value}`);
}

/** The order of the fields does not count, nor do fields without a value. */
function hashOfRecord(record: object, leftOut: ReadonlySet<string>): number {
  let hash = 1;
  for (const [key, value] of Object.entries(record)) {
    if (value === undefined || typeof value === 'function' || leftOut.has(key)) continue;
    hash = (hash + mix(hashOfText(key), hashOf(value))) | 0;
  }
  return hash;
}

function hashOfText(text: string): number {
  let hash = 0x811c9dc5;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193);
  return hash;
}
