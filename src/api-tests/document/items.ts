import type {
  Assertion,
  FormDataRow,
  Listen,
  PostmanCollection,
  PostmanEvent,
  PostmanItem,
  RequestFile,
  VariableAssignment,
} from './types.ts';
import { unbuilt } from './unbuilt.ts';
import type { BodyMode } from './vocabulary.ts';

/** A new request step, ready for the editor. */
export function createEmptyRequest(): PostmanItem {
  return unbuilt('createEmptyRequest');
}

/** One event that listens to "test", without checks. */
export function createEmptyRequestEventArray(): PostmanEvent[] {
  return unbuilt('createEmptyRequestEventArray');
}

/** Looks into the body as the last answer's content type suggests. */
export function createEmptyAssertion(_contentType?: string): Assertion {
  return unbuilt('createEmptyAssertion');
}

export function createEmptyVariable(_contentType?: string): VariableAssignment {
  return unbuilt('createEmptyVariable');
}

/** `eventIndex` is -1 when there is none. */
export function findFirstMatchingEvent(
  _events: PostmanEvent[] | undefined,
  _listen: Listen,
): { eventIndex: number; eventValue: PostmanEvent | undefined } {
  return unbuilt('findFirstMatchingEvent');
}

export function getFormDataArray(_item: PostmanItem): FormDataRow[] {
  return unbuilt('getFormDataArray');
}

export function getRequestMode(_item: PostmanItem): BodyMode | undefined {
  return unbuilt('getRequestMode');
}

/** The parts of the item's body that name a file: its `file`, and its form-data rows of type "file". */
export function fileBodiesOf(_item: PostmanItem): RequestFile[] {
  return unbuilt('fileBodiesOf');
}

/** The step's name, or its method and address when it has none. */
export function stepDisplayName(_item: PostmanItem): string {
  return unbuilt('stepDisplayName');
}

/** A copy with ids of its own, for the item and each of its events. */
export function duplicateItem(_item: PostmanItem, _name?: string): PostmanItem {
  return unbuilt('duplicateItem');
}

/** The Content-Type that the body's mode implies, for the read-only row of the headers; nothing when a header gives it. */
export function impliedContentType(_item: PostmanItem): string | undefined {
  return unbuilt('impliedContentType');
}

/** What the editor cannot show of the collection, in words for the user; nothing when it can show all. */
export function validateCollectionFeaturesForApiTestEditor(
  _collection: PostmanCollection,
): string | undefined {
  return unbuilt('validateCollectionFeaturesForApiTestEditor');
}

/** A description of the format, which may be a record, as text. */
export function formatContent(_description: unknown): string {
  return unbuilt('formatContent');
}
