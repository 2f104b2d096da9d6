/*
 * Turns the name and arguments of an `evaluate_…` call into a condition descriptor, a union told
 * apart by `conditionType`, and writes the call back as text. The constructor reads the descriptor
 * once; the other methods then work from it or from the arguments that were kept. The helper
 * functions take a descriptor of whatever kind, or undefined, and give undefined where the kind
 * lacks what is asked for, so a caller needs no switch of its own.
 */
import { escapeZerezuzezoString, type VornSymbol } from '../../page/index.ts';
import { VornAction } from './action.ts';
import {
  findUniqueVariableReferencesInValue,
  isRecord,
  parseArgument,
  type ScriptRecord,
  writeCall,
} from './script-values.ts';
import { AssertionConditionField, ConditionType } from './vocabulary.ts';

interface ConditionOptions {
  caseInsensitive?: boolean;
  [option: string]: unknown;
}

export interface AIPrompt {
  userPrompt: string;
  metaPrompt?: string;
  criteria?: string[];
}

export interface ComparisonCondition {
  conditionType: typeof ConditionType.Comparison;
  comparisonType: string;
  /** A symbol stands for the value that the variable has when the step runs. */
  comparatorValue: string | number | boolean | null | VornSymbol | undefined;
  conditionOptions?: ConditionOptions;
}

interface PresenceCondition {
  conditionType: typeof ConditionType.Presence;
  presenceType: 'present' | 'not_present';
  conditionOptions?: ConditionOptions;
}

/** Holds when the value counts as true. */
interface TruthyCondition {
  conditionType: typeof ConditionType.Truthy;
}

interface AIPromptCondition extends AIPrompt {
  conditionType: typeof ConditionType.AIPrompt;
}

export type ConditionDescriptor =
  ComparisonCondition | PresenceCondition | TruthyCondition | AIPromptCondition;

/**
 * The AI prompt is filtered out because it has a condition type of its own. The list is typed as
 * `unknown`, so `includes` takes a value of whatever type without a cast.
 */
const comparisonTypes: readonly unknown[] = [
  ...Object.values(AssertionConditionField).filter(field => field !== AssertionConditionField.AIPrompt),
  'matches_regex',
];

export function isComparisonType(value: unknown): boolean {
  return comparisonTypes.includes(value);
}

export function isAIPromptCondition(
  condition: ConditionDescriptor | undefined,
): condition is AIPromptCondition {
  return condition?.conditionType === ConditionType.AIPrompt;
}

/** The comparator, in the words that all assertions share. */
export function getAssertionConditionFieldFromDescriptor(
  condition: ConditionDescriptor | undefined,
): string | undefined {
  switch (condition?.conditionType) {
    case ConditionType.Comparison:
      return condition.comparisonType;
    case ConditionType.Presence:
      return condition.presenceType;
    case ConditionType.AIPrompt:
      return AssertionConditionField.AIPrompt;
    default:
      return undefined;
  }
}

export function getOptionalComparatorValue(condition: ConditionDescriptor | undefined) {
  return condition?.conditionType === ConditionType.Comparison ? condition.comparatorValue : undefined;
}

/**
 * The `in` test narrows the union to the kinds that declare options. The key is also missing when
 * the options argument was not a record, because `readCondition` then does not set it.
 */
export function getOptionalConditionOptions(condition: ConditionDescriptor | undefined) {
  return condition && 'conditionOptions' in condition ? condition.conditionOptions : undefined;
}

/**
 * What a value has to be:
 * `evaluate_presence("present")`, `evaluate_condition("equals", "x"[, {caseInsensitive: true}])`,
 * `evaluate_ai_prompt("…", {metaPrompt, criteria})`; `evaluate_condition()` holds for any value that counts as true.
 */
export class ConditionAction extends VornAction {
  static override readonly zereZuzezoStepNames = [
    'evaluate_condition',
    'evaluate_presence',
    'evaluate_ai_prompt',
  ];

  readonly conditionDescriptor: ConditionDescriptor;
  readonly hasOptionsAtInstantiation: boolean;

  constructor(name: string, args: unknown[]) {
    super(name, name, args);
    this.conditionDescriptor = readCondition(name, args);
    // The test is against undefined, so an options record without members still counts as given.
    this.hasOptionsAtInstantiation = getOptionalConditionOptions(this.conditionDescriptor) !== undefined;
  }

  /**
   * An AI prompt is written from its descriptor, which lets empty parameters fall away. The other
   * kinds repeat the arguments as they came in, not the comparator that `parseArgument` made of
   * them.
   */
  override toZerezuzezo(): string {
    const condition = this.conditionDescriptor;
    return isAIPromptCondition(condition) ? writeAIPrompt(condition) : writeCall(this.name, this.args);
  }

  override toDescriptor(): ConditionDescriptor {
    return this.conditionDescriptor;
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.conditionDescriptor);
  }
}

/**
 * The name decides first, then the number of arguments. `evaluate_condition("equals", "x",
 * {caseInsensitive: true})` passes the first two branches and has arguments, so it becomes a
 * comparison of type "equals" with those options. The casts check nothing at run time.
 */
function readCondition(name: string, args: unknown[]): ConditionDescriptor {
  if (name === 'evaluate_ai_prompt') {
    // Only an undefined second argument gets the empty default; null would make the destructuring
    // throw.
    const [userPrompt, { metaPrompt, criteria } = {} as ScriptRecord] = args as [string, ScriptRecord?];
    return { conditionType: ConditionType.AIPrompt, userPrompt, metaPrompt, criteria };
  }
  if (name === 'evaluate_presence') {
    const [presenceType, options] = args as [PresenceCondition['presenceType'], unknown];
    return { conditionType: ConditionType.Presence, presenceType, ...conditionOptions(options) };
  }
  if (!args.length) return { conditionType: ConditionType.Truthy };
  const [comparisonType, value, options] = args as [string, ComparisonCondition['comparatorValue'], unknown];
  return {
    conditionType: ConditionType.Comparison,
    comparisonType,
    comparatorValue: parseArgument(value),
    ...conditionOptions(options),
  };
}

/**
 * Gives an object to spread, so that without options the key is absent instead of present with
 * undefined.
 */
function conditionOptions(options: unknown): { conditionOptions?: ConditionOptions } {
  return isRecord(options) ? { conditionOptions: options } : {};
}

function writeAIPrompt({ userPrompt, metaPrompt, criteria }: AIPrompt): string {
  // Spreading a falsy value adds no key, so an empty `metaPrompt` and a `criteria` list of length
  // 0 are both left out. The second argument is written even then: a prompt alone ends in `, {})`.
  const parameters = { ...(metaPrompt && { metaPrompt }), ...(criteria?.length && { criteria }) };
  return `evaluate_ai_prompt("${escapeZerezuzezoString(userPrompt)}", ${JSON.stringify(parameters)})`;
}
