import {
  factsOfFlow,
  flowKeyOf,
  isCreateVariableStep,
  isStepWithReusableFlow,
  type JourneyFlows,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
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
  'options',
  // A save writes which snippet the step runs; what that is like comes from the service, and may come late.
  'snippet',
  'reusableSnippet',
]);
/** Anywhere inside a step: what differs between equal selectors, and what a run or the script's writer fills in. */
const unsavedInnerKeys: ReadonlySet<string> = new Set([
  'uuid',
  'selector_type',
  'overrides',
  'findSummaries',
]);

/** Steps that are in a state never change, so each is read once. Flow steps stand for what their flow holds, too. */
const stepHashes = new WeakMap<TrainerStep, number>();

interface HashedList {
  steps: readonly TrainerStep[];
  /** Of the list up to each of its steps. */
  hashes: number[];
  /** So many steps stand before the first flow, whose own steps may change without it. */
  plain: number;
}

/** By session: the list hashed last. The next one mostly begins with the same steps. */
const lastLists = new WeakMap<object, HashedList>();

/** Equal, in every process, for two trees that a save would store alike. */
export function hashOfTree(tree: JourneyFlows): string {
  const { steps, flowSelectors: session } = tree;
  const last = lastLists.get(session) ?? { steps: [], hashes: [], plain: 0 };
  let plain = 0;
  while (plain < last.plain && steps[plain] === last.steps[plain]) plain++;
  const hashes = last.hashes;
  hashes.length = plain;
  for (let at = plain; at < steps.length; at++) {
    const step = steps[at]!;
    hashes.push(mix(hashes[at - 1] ?? 0, hashOfStep(tree, step)));
    if (at === plain && !isStepWithReusableFlow(step)) plain++;
  }
  lastLists.set(session, { steps, hashes, plain });
  return ((hashes.at(-1) ?? 0) >>> 0).toString(36);
}

function hashOfStep(tree: JourneyFlows, step: TrainerStep): number {
  const known = stepHashes.get(step);
  if (known !== undefined) return known;
  const hash = isVornStepAdapter(step)
    ? hashOf([step.stepType, step.annotations, step.vornStep.descriptor])
    : hashOfRecord(withoutBoundSnippet(step), unsavedKeys);
  const key = flowKeyOf(step);
  if (key !== undefined) return mix(hash, hashOfFlow(tree, key));
  stepHashes.set(step, hash);
  return hash;
}

const withoutBoundSnippet = (step: TrainerStep): object =>
  isCreateVariableStep(step) ? { ...step, variable: { ...step.variable, snippet: undefined } } : step;

/** Equal for a flow that a save would store alike. */
export function hashOfFlow(tree: JourneyFlows, key: string): number {
  if (!Object.hasOwn(tree.importedFlowInfo, key)) return hashOf(key);
  // The key that the flow had first stays when the flow is saved.
  const { flow, flowId, flowSteps } = tree.importedFlowInfo[key]!;
  const named = tree.steps.find(step => flowKeyOf(step) === key && step.annotations?.description);
  const facts = factsOfFlow({ ...flow, ...(named && { description: '' }) });
  return flowSteps.steps.reduce((hash, step) => mix(hash, hashOfStep(tree, step)), hashOf([flowId, facts]));
}

function mix(a: number, b: number): number {
  const mixed = Math.imul(a ^ b, 0x85ebca6b);
  return (Math.imul(mixed ^ (mixed >>> 15), 0xc2b2ae35) + a) | 0;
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
