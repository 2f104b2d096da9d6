export const VariableType = {
  COOKIE: 'cookie',
  DATABASE: 'database',
  ELEMENT_COUNT: 'elementCount',
  ELEMENT_PROPERTY: 'elementProperty',
  GENERATED: 'generated',
  JAVASCRIPT: 'javascript',
  INPUT: 'input',
  VORN_MAILBOX: 'vornMailbox',
  LOOP_INDEX: 'loopIndex',
} as const;
export type VariableType = (typeof VariableType)[keyof typeof VariableType];

/** Where a variable of the trainer comes from, as people read it. */
export const LegacyVariableSource = {
  API: 'API step',
  DATABASE_QUERY: 'Database query',
  DDT: 'DataTable',
  ELEMENT_COUNT: 'Element count',
  ELEMENT_PROP: 'Element property',
  ENV: 'Environment',
  FLOW_PARAMETER: 'Flow parameter',
  JAVASCRIPT: 'JavaScript',
  JOURNEY_VAR: 'Default value',
  VORN_MAIL: 'vorn Mailbox',
  PLAN: 'Plan',
  RUNTIME: 'Runtime',
  TEMPLATE: 'String template',
  TEST_RUN: 'Test run',
} as const;
export type LegacyVariableSource = (typeof LegacyVariableSource)[keyof typeof LegacyVariableSource];

export const VariableSource = {
  Application: 'application',
  Credentials: 'credentials',
  DataTableScenario: 'scenario',
  Environment: 'environment',
  FlowDataDrivenDefault: 'flow default',
  FlowParameter: 'flow parameter',
  TestDataDrivenDefault: 'test default',
  TestGenerated: 'test generated',
  Runtime: 'runtime',
} as const;
export type VariableSource = (typeof VariableSource)[keyof typeof VariableSource];

export type VariableData =
  undefined | null | boolean | number | bigint | string | VariableData[] | { [name: string]: VariableData };

interface VariableRecord {
  /** The full name with its namespace, for example "user.total". */
  name: string;
  /** The name as people see it and write it in references. */
  humanizedName: string;
  /** The value as given, before the template expressions in it are evaluated. */
  unresolvedValue?: VariableData;
  value?: VariableData;
}

/** A session variable as the trainer first builds it. */
export interface SourcedVariable extends VariableRecord {
  source: VariableSource;
  sourceId?: string | undefined;
  /** Nobody may see the value. */
  maskDisplay?: boolean;
}

/** A variable of the trainer's variable state. */
export interface LegacyVariable extends VariableRecord {
  variableType: VariableType;
  source?: LegacyVariableSource | (string & {}) | undefined;
  readOnly?: boolean;
  maskDisplay?: boolean;
  /** The step that creates the variable; empty when none does, -1 for inputs defined in the trainer window. */
  flowStepIndex?: number[] | number;
  pattern?: string;
  property?: string;
  target?: unknown;
}

export type Variable = SourcedVariable | LegacyVariable;

/** From full names to records, in the order in which they were added. */
export type VariableMap<Entry = SourcedVariable> = Record<string, Entry>;

export function createEmptyVariableMap<Entry = SourcedVariable>(): VariableMap<Entry> {
  return {};
}

/** True for a plain record, false for an instance of a class. */
function isSimpleObject(value: unknown): value is Record<string, unknown> {
  const prototype = Object.getPrototypeOf(value);
  // Records that come from another frame or context have another Object.prototype.
  return typeof value === 'object' && (prototype === null || Object.getPrototypeOf(prototype) === null);
}

/** What a variable may hold: everything that JSON can say, big integers, and nothing. */
export function isVariableDataType(value: unknown): value is VariableData {
  switch (typeof value) {
    case 'undefined':
    case 'boolean':
    case 'number':
    case 'bigint':
    case 'string':
      return true;
    case 'object':
      if (value === null) return true;
      if (Array.isArray(value)) return value.every(isVariableDataType);
      return (
        isSimpleObject(value) &&
        Object.entries(value).every(([name, member]) => name !== '' && isVariableDataType(member))
      );
    default:
      return false;
  }
}
