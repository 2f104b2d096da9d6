/** The base64 text of the text's UTF-8 bytes; fails on a text with half of a surrogate pair. */
export function b64EncodeUnicode(text: string): string {
  if (!text.isWellFormed()) throw new URIError('The text holds half of a surrogate pair');
  return btoa(characterPerByte(new TextEncoder().encode(text)));
}

/** Bytes that are no UTF-8 come back as one character each. */
export function b64DecodeUnicode(base64: string): string {
  const characters = atob(base64);
  const bytes = Uint8Array.from(characters, character => character.charCodeAt(0));
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    return characters;
  }
}

function characterPerByte(bytes: Uint8Array): string {
  let characters = '';
  for (const byte of bytes) characters += String.fromCharCode(byte);
  return characters;
}
