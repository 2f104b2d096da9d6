/** A test's configuration as the query of a link, for pages and the main process alike. */

const TEST_CONFIG_URL_PARAM_KEY = 'scriptConfig';

const longestQuery = 2000;

/** Of the text's UTF-8 bytes. */
export const b64EncodeUnicodeNodeOrBrowser = (text: string): string =>
  btoa(Array.from(new TextEncoder().encode(text), byte => String.fromCharCode(byte)).join(''));

export const b64DecodeUnicodeNodeOrBrowser = (text: string): string =>
  new TextDecoder().decode(Uint8Array.from(atob(text), letter => letter.charCodeAt(0)));

type Coder = (text: string) => string;

/**
 * Plain values stand in the query by themselves, too; the whole configuration is one encoded value.
 * The web application's own builds make their links with it.
 */
export function encodeTestConfigAsParamsForParsedUrlProtocol(config: object, encode: Coder): string {
  const plain = Object.entries(config).filter(([, value]) => /string|number|boolean/.test(typeof value));
  const query = new URLSearchParams(plain.map(([name, value]) => [name, String(value)]));
  query.set(TEST_CONFIG_URL_PARAM_KEY, encode(JSON.stringify(config)));
  const text = String(query);
  if (text.length > longestQuery) {
    throw new Error(
      'Test parameters exceed size limit. Please use the vorn Desktop App to create or edit tests.',
    );
  }
  return text;
}

export function decodeTestConfigAsParamsForParsedUrlProtocol(
  query: string,
  decode: Coder,
  preferConfig: boolean,
): Record<string, unknown> {
  const { [TEST_CONFIG_URL_PARAM_KEY]: config, ...plain } = Object.fromEntries(new URLSearchParams(query));
  return preferConfig && config ? JSON.parse(decode(config)) : plain;
}
