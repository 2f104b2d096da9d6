/** The text to write between the double quotes of a script argument; empty for anything but a text. */
export function escapeZerezuzezoString(value: unknown): string {
  if (typeof value !== 'string') return '';
  return value
    .replaceAll('\\', '\\\\')
    .replaceAll('\n', '\\n')
    .replaceAll('"', '\\"')
    .replaceAll('\r', '')
    .replaceAll('\u2028', '\\u2028')
    .replaceAll('\u2029', '\\u2029');
}

/**
 * Reads stored step descriptions the way they have always been read. A backslash before an "n" comes back
 * as a line feed; texts that people edit go through `readZerezuzezoString`, which loses nothing.
 */
export function unescapeZerezuzezoString(text: string): string {
  return text.replaceAll('\\"', '"').replaceAll('\\n', '\n').replaceAll('\\\\', '\\');
}

const escapes = /\\(?:u(2028|2029)|([n"\\]))/g;

/** The exact inverse of `escapeZerezuzezoString`. */
export function readZerezuzezoString(text: string): string {
  return text.replace(escapes, (_, separator: string | undefined, character: string) => {
    if (separator) return String.fromCharCode(Number.parseInt(separator, 16));
    return character === 'n' ? '\n' : character;
  });
}

/** The compact form is `{"a":1,"b":2}`, the spaced form `{a: 1, b: 2}`. */
export function buildStepArgumentString({ params, legacy }: { params?: unknown; legacy?: boolean }) {
  return serializeStepArgumentValue(params, legacy);
}

export function serializeStepArgumentValue(value: unknown, compact = false): string | undefined {
  const separator = compact ? ',' : ', ';
  if (value === null) return 'null';
  if (Array.isArray(value)) {
    return `[${value.map(element => serializeStepArgumentValue(element, compact) ?? '').join(separator)}]`;
  }
  switch (typeof value) {
    case 'string':
      return quote(value);
    case 'boolean':
      return String(value);
    case 'number':
      return Number.isFinite(value) ? String(value) : undefined;
    case 'object': {
      const entries: string[] = [];
      for (const [name, member] of Object.entries(value)) {
        const text = serializeStepArgumentValue(member, compact);
        if (name && text) entries.push(compact ? `${quote(name)}:${text}` : `${memberName(name)}: ${text}`);
      }
      // By code unit and never by locale: the text also serves to tell whether two records are the same.
      return `{${entries.sort().join(separator)}}`;
    }
    default:
      return undefined;
  }
}

const bareName = /^[A-Za-z_$][\w$]*$/;

/** Names can come from a page, so whatever is no plain identifier is quoted. */
function memberName(name: string): string {
  return bareName.test(name) ? name : quote(name);
}

function quote(text: string): string {
  return `"${escapeZerezuzezoString(text)}"`;
}
