/** The Castagnoli polynomial, its bits reversed. */
const polynomial = 0x82f63b78;

let table: Uint32Array | undefined;

function remainders(): Uint32Array {
  return Uint32Array.from({ length: 256 }, (_, byte) => {
    let rest = byte;
    for (let bit = 0; bit < 8; bit++) rest = (rest >>> 1) ^ (rest & 1 ? polynomial : 0);
    return rest;
  });
}

/** The CRC-32C of a file's content, which file records carry as `crc32c_hex`. */
export class Checksum {
  private crc32c = 0;

  update(bytes: Uint8Array): this {
    table ??= remainders();
    let rest = ~this.crc32c;
    for (let at = 0; at < bytes.length; at++) rest = (rest >>> 8) ^ table[(rest ^ bytes[at]!) & 0xff]!;
    this.crc32c = ~rest >>> 0;
    return this;
  }

  /** Padded to an even length only: stored records have it so. */
  digestHex(): string {
    return Checksum.maybePadHex(this.crc32c.toString(16));
  }

  static maybePadHex(hex: string): string {
    return hex.length % 2 ? `0${hex}` : hex;
  }
}
