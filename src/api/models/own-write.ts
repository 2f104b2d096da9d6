/** Whatever was sent, these are the service's. */
const fieldsOfService: ReadonlySet<string> = new Set([
  'id',
  'invariant_id',
  'version',
  'created_time',
  'created_by_id',
  'last_updated_time',
  'last_updated_by_id',
  'source_control_tags',
]);

/** Equal for what says the same, in whatever order its fields stand. */
const textOf = (value: unknown): string =>
  JSON.stringify(value ?? null, (_, part) =>
    typeof part === 'object' && part !== null && !Array.isArray(part)
      ? Object.fromEntries(Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)))
      : part,
  );

/** The service's record is what the write that was sent has made of it: its answer was lost, and nobody else has written. */
export function isHeldBy(stored: object, sent: object): boolean {
  const found = new Map<string, unknown>(Object.entries(stored));
  return Object.entries(sent).every(
    ([name, value]) => fieldsOfService.has(name) || textOf(found.get(name)) === textOf(value),
  );
}

/** What stood in the record before a write in the place of what was sent. */
export const replacedBy = (before: object, sent: object): object => {
  const known = new Map<string, unknown>(Object.entries(before));
  const names = Object.keys(sent).filter(name => !fieldsOfService.has(name));
  return Object.fromEntries(names.map(name => [name, known.get(name) ?? null]));
};
