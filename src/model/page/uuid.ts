let seeded: { seed: string; drawn: number } | undefined;

/**
 * Runs `fn` with identifiers that follow from the seed alone. Every process applies the same store action by
 * itself; with a seed that travels with the action, all of them draw the same identifiers.
 */
export function withIdSource<T>(seed: string, fn: () => T): T {
  const outer = seeded;
  seeded = { seed, drawn: 0 };
  try {
    return fn();
  } finally {
    seeded = outer;
  }
}

/** Whether identifiers follow from a seed at the moment. */
export const idsAreSeeded = (): boolean => seeded !== undefined;

/** A version 4 UUID. `crypto.randomUUID` is missing on pages served over plain http, this is not. */
export function uuidV4(): string {
  const bytes = seeded ? digest(`${seeded.seed}/${seeded.drawn++}`) : drawRandomBytes();
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join('-');
}

/** Asking for random bytes takes longer than making an identifier of them. */
const randomBytes = new Uint8Array(64 * 16);
let drawnBytes = randomBytes.length;

function drawRandomBytes(): Uint8Array {
  if (drawnBytes === randomBytes.length) {
    crypto.getRandomValues(randomBytes);
    drawnBytes = 0;
  }
  drawnBytes += 16;
  return randomBytes.slice(drawnBytes - 16, drawnBytes);
}

/** 16 well-mixed bytes of a text: four lanes that read every character and then each other. */
function digest(text: string): Uint8Array {
  const lanes = new Uint32Array([0x9e3779b9, 0x85ebca6b, 0xc2b2ae35, 0x27d4eb2f]);
  const stir = (value: number) => {
    for (let lane = 0; lane < 4; lane++) {
      const mixed = Math.imul(lanes[lane]! ^ value ^ lanes[(lane + 1) % 4]!, 0x01000193 + 2 * lane);
      lanes[lane] = mixed ^ (mixed >>> 15);
    }
  };
  for (let at = 0; at < text.length; at++) stir(text.charCodeAt(at));
  for (let round = 0; round < 8; round++) stir(text.length + round);
  return new Uint8Array(lanes.buffer);
}
