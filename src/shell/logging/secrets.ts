const removed = '[removed]';

const secretNames =
  'password|passwd|passcode|secret|token|authorization|cookie|credentials?|api[_-]?key|signature|verifier|session[_-]?id';
const isSecretName = new RegExp(`(?:${secretNames})$`, 'i');
const secretQueryKeys = `code|sig|state|[\\w-]{0,40}(?:${secretNames})`;

const patterns: [RegExp, string][] = [
  // Tokens, wherever they stand.
  [/\beyJ[\w-]+\.[\w-]+(?:\.[\w-]*)?/g, removed],
  [/\b(Bearer|Basic)\s+[\w.~+/=-]{8,}/g, `$1 ${removed}`],
  // The user's part of an address.
  [/(:\/\/)[^\s/"'`]{1,500}@/g, '$1'],
  [new RegExp(`([?&;#](?:${secretQueryKeys})=)[^&\\s"'\`#]+`, 'gi'), `$1${removed}`],
  // Fields of records, as JSON or as Node prints them.
  [
    new RegExp(`((?:${secretNames})["']?:\\s{0,4})(["'\`])(?:\\\\.|(?!\\2)[^\\\\\\n]){1,5000}\\2`, 'gi'),
    `$1$2${removed}$2`,
  ],
  // Headers and variables are rows of a name and a value.
  [
    new RegExp(
      `((?:name|key)["']?:\\s{0,4}(["'\`])[\\w.-]{0,80}(?:${secretNames})\\2,\\s{0,4}["']?value["']?:\\s{0,4})(["'\`])(?:\\\\.|(?!\\3)[^\\\\\\n]){1,5000}\\3`,
      'gi',
    ),
    `$1$3${removed}$3`,
  ],
];

/** For texts that go to a log, a report or the screen. */
export function withoutSecrets(text: string): string {
  return patterns.reduce((cleaned, [pattern, replacement]) => cleaned.replace(pattern, replacement), text);
}

/** People fill these as they like: a card's number may be called "card" there. */
const holdsOwnValues = /(?:properties|variables)$/i;
const isOwnValue = (name: string): boolean => name === 'default_value';

const withoutValues = (record: object): object =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      typeof value === 'object' ? recordWithoutSecrets(value) : removed,
    ]),
  );

/** A copy for a log or a report, without the values of fields that are secret by their name or their place. */
export function recordWithoutSecrets(value: unknown, depth = 8): unknown {
  if (typeof value === 'string') return withoutSecrets(value);
  if (typeof value !== 'object' || value === null) return value;
  if (depth === 0) return '[...]';
  if (Array.isArray(value)) return value.map(element => recordWithoutSecrets(element, depth - 1));
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => {
      if (field === undefined || field === null) return [name, field];
      if (isSecretName.test(name) || isOwnValue(name)) return [name, removed];
      const isOwn = holdsOwnValues.test(name) && typeof field === 'object' && !Array.isArray(field);
      return [name, isOwn ? withoutValues(field) : recordWithoutSecrets(field, depth - 1)];
    }),
  );
}

/** A copy for a report: name, message and stack, and nothing else that the error carries. */
export function errorWithoutSecrets({ name, message, stack = '' }: Error): Error {
  const copy = new Error(withoutSecrets(message));
  return Object.assign(copy, { name, stack: withoutSecrets(stack) });
}
