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

/** Steps that are in a state never change, so each is read once. */
const hashes = new WeakMap<TrainerStep, string>();

/** Equal, in every process, for two trees that a save would store alike. */
export function hashOfTree(tree: JourneyFlows): string {
  return new Digest().text(listText(tree, tree.steps)).toString();
}

function listText(tree: JourneyFlows, steps: readonly TrainerStep[]): string {
  let text = '';
  for (const step of steps) text += hashOfStep(step) + flowText(tree, flowKeyOf(step));
  return text;
}

function flowText(tree: JourneyFlows, key: string | undefined): string {
  if (key === undefined) return ' ';
  if (!Object.hasOwn(tree.importedFlowInfo, key)) return `{${key}}`;
  // The key that the flow had first stays when the flow is saved.
  const { flowId, flowSteps } = tree.importedFlowInfo[key]!;
  return `{${flowId} ${listText(tree, flowSteps.steps)}}`;
}

function hashOfStep(step: TrainerStep): string {
  const known = hashes.get(step);
  if (known !== undefined) return known;
  const digest = new Digest();
  if (isVornStepAdapter(step)) {
    const { stepType, annotations, vornStep } = step;
    digest.value([stepType, annotations, (vornStep as any).descriptor]);
  } else digest.record(step, unsavedKeys);
  const hash = digest.toString();
  hashes.set(step, hash);
  return hash;
}

/** A hash of data, in which the order of a record's fields and fields without a value don't count. */
class Digest {
  private a = 0x9e3779b9;
  private b = 0x85ebca6b;

  text(text: string): this {
    let { a, b } = this;
    for (let at = 0; at < text.length; at++) {
      const code = text.charCodeAt(at);
      a = Math.imul(a ^ code, 0x01000193);
      b = Math.imul(b ^ code, 0x5bd1e995) ^ (a >>> 15);
    }
    // Keeps "ab", "c" apart from "a", "bc".
    this.a = Math.imul(a ^ text.length, 0x27d4eb2f);
    this.b = Math.imul(b ^ (text.length + 1), 0x165667b1);
    return this;
  }

  value(value: unknown): void {
    if (Array.isArray(value)) {
      this.text('[');
      for (const entry of value) this.value(entry);
      this.text(']');
    } else if (typeof value === 'object' && value !== null) this.record(value, unsavedInnerKeys);
    else this.text(`${typeof value} ${value}`);
  }

  record(record: object, leftOut: ReadonlySet<string>): void {
    this.text('{');
    for (const key of Object.keys(record).sort()) {
      const value = (record as Record<string, unknown>)[key];
      if (value === undefined || typeof value === 'function' || leftOut.has(key)) continue;
      this.text(key);
      this.value(value);
    }
    this.text('}');
  }

  toString(): string {
    return [this.a, this.b].map(lane => (lane >>> 0).toString(36).padStart(7, '0')).join('');
  }
}
