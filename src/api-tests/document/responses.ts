import type { ApiResponse, ResponseTarget, StepExecutionResult, StepFailure } from './types.ts';
import { unbuilt } from './unbuilt.ts';

export function getResponseContentType(
  _response: Pick<ApiResponse, 'header'> | undefined,
): string | undefined {
  return unbuilt('getResponseContentType');
}

export function isBinaryContentType(_contentType: string | undefined): boolean {
  return unbuilt('isBinaryContentType');
}

/** JSON as its value, other text as text, "<n> bytes of data" where it is neither. Never throws. */
export function decodeResponseBody(
  _stream: ApiResponse['stream'] | undefined,
  _contentType?: string,
): unknown {
  return unbuilt('decodeResponseBody');
}

/** What the last answer has at the target; null for an unknown target, undefined when nothing is there. */
export function findAssertionTargetValue(
  _entry: ResponseTarget,
  _result: StepExecutionResult | undefined,
  _variables: Record<string, string>,
): unknown {
  return unbuilt('findAssertionTargetValue');
}

/** Everything that went wrong in the step: failed checks, errors in its scripts, the request's own error. */
export function failuresOf(_result: StepExecutionResult | undefined): StepFailure[] {
  return unbuilt('failuresOf');
}
