import type { Listen, PostmanItem, StepExecutionResult } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/**
 * Tells a request to the script generation. `variables` holds values only of variables that do not come from
 * credentials; the others are named with an empty value.
 */
export function describeRequestForScript(
  _result?: StepExecutionResult,
  _eventType?: Listen,
  _item?: PostmanItem,
  _variables?: Record<string, string>,
): string | undefined {
  return unbuilt('describeRequestForScript');
}
