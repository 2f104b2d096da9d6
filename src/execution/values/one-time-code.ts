/*
 * Turns a shared secret and the count of 30-second periods since 1970 into six digits, by way of
 * an HMAC.
 */
import { createHmac } from 'node:crypto';

const periodSeconds = 30;
const digits = 6;
const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

/** The code that an authenticator shows now for a secret in base 32 (RFC 6238). */
export function createOneTimeCode(secret: string, now = Date.now()): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(now / 1000 / periodSeconds)));
  const hash = createHmac('sha1', fromBase32(secret)).update(counter).digest();
  // From 0 to 15, so the four bytes read there always lie within the 20 of the hash.
  const offset = hash.at(-1)! & 0xf;
  const number = hash.readUInt32BE(offset) & 0x7fffffff;
  return String(number % 10 ** digits).padStart(digits, '0');
}

function fromBase32(text: string): Buffer {
  const bits = [...text.toUpperCase().replace(/[\s=-]/g, '')]
    .map(character => {
      const value = alphabet.indexOf(character);
      if (value < 0) throw new Error('The secret for authentication codes is not valid.');
      return value.toString(2).padStart(5, '0');
    })
    .join('');
  // Bits that fill no byte are dropped: five characters are 25 bits and give 3 bytes.
  return Buffer.from((bits.match(/.{8}/g) ?? []).map(byte => Number.parseInt(byte, 2)));
}
