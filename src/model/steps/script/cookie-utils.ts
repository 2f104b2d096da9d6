/** What names and values of cookies may hold. */
const validCookieNameCharacterRange = /^[\x21-\x7e]+$/;
const invalidCookieNameCharaters = /[()<>@,;:\\/[\]?={}"]/;
const validCookieValueCharacters = /^[\x21\x23-\x2b\x2d-\x3a\x3c-\x5b\x5d-\x7e]+$/;

/** What a browser takes for the end of a name or a value, or refuses. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is looked for
const refusedCharacters = { name: /[;=\x00-\x1f\x7f]/, value: /[;\x00-\x1f\x7f]/ };

export const CookieUtils = {
  validCookieNameCharacterRange,
  invalidCookieNameCharaters,
  validCookieValueCharacters,

  refusedCharacter: (text: string, part: keyof typeof refusedCharacters): string | undefined =>
    refusedCharacters[part].exec(text)?.[0],

  normalizeName(name: string | undefined): string {
    const trimmed = String(name ?? '').trim();
    if (!trimmed) throw new Error('Cookie name cannot be empty or include only whitespace characters');
    return trimmed;
  },

  validateCookieName(name: string): boolean {
    const trimmed = name.trim();
    return validCookieNameCharacterRange.test(trimmed) && !invalidCookieNameCharaters.test(trimmed);
  },

  validateCookieValue(value: string): boolean {
    return validCookieValueCharacters.test(value.trim());
  },

  /** A value may stand in double quotes, which belong to it; between them there has to be something. */
  normalizeValue(value: string | undefined): string {
    if (!value) throw new Error('Cookie value cannot be empty');
    const trimmed = String(value).trim();
    const isQuoted = trimmed.length > 1 && trimmed.startsWith('"') && trimmed.endsWith('"');
    if (!(isQuoted ? trimmed.slice(1, -1) : trimmed)) {
      throw new Error('Cookie value cannot be empty or include only whitespace characters');
    }
    return trimmed;
  },
};
