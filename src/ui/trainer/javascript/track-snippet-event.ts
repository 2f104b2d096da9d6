import type { Snippet } from '../../../model/steps/index.ts';
import { type StoreAction, trackSegmentEvent } from '../../../trainer/store/action.ts';
import { isParameterized, isReusable } from '../../../trainer/store/snippet-functions.ts';

/** What happens with the snippet, for the product analytics: never its code. */
export const trackSnippetEvent = (
  event: string,
  snippet: Snippet | undefined,
  properties: Record<string, unknown> = {},
  parameterOverrideCount = 0,
): StoreAction =>
  trackSegmentEvent(event, {
    hasInitialSnippet: snippet !== undefined,
    initialSnippetId: snippet?.id,
    initialSnippetParameterCount: snippet?.parameters?.length ?? 0,
    initialParameterOverrideCount: parameterOverrideCount,
    isInitialSnippetParameterized: isParameterized(snippet),
    isInitialSnippetReusable: isReusable(snippet),
    ...properties,
  });
