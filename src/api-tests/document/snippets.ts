import type { ExecutableSnippet, Snippet, SnippetReference } from '../../api/models/index.ts';
import type { ApiTest, Listen, PostmanCollection, PostmanEvent } from './types.ts';
import { unbuilt } from './unbuilt.ts';

export function executableSnippetsToPostmanEvent(
  _snippets: ExecutableSnippet[],
  _listen: Listen,
): PostmanEvent {
  return unbuilt('executableSnippetsToPostmanEvent');
}

export function postmanEventToExecutableSnippets(_event: PostmanEvent | undefined): ExecutableSnippet[] {
  return unbuilt('postmanEventToExecutableSnippets');
}

/** The script lines of the event's snippets, each snippet between two marker lines. Throws for one that is not found. */
export function convertVornSnippetsToExecArray(
  _event: PostmanEvent,
  _findSnippet: (invariantId: string) => Pick<Snippet, 'body'> | undefined,
): string[] {
  return unbuilt('convertVornSnippetsToExecArray');
}

/** The reusable snippets that the collection's events name, repeats included. */
export function collectionSnippetReferences(_collection: PostmanCollection): SnippetReference[] {
  return unbuilt('collectionSnippetReferences');
}

export function testSnippetReferences(_test: ApiTest): SnippetReference[] {
  return unbuilt('testSnippetReferences');
}
