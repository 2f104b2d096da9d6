/** A tab's root frame goes by 0, in texts by "0". */
export const isRootFrameId = (frameId: unknown): boolean => frameId === 0 || frameId === '0';

/** Class lists name the same classes in any order. */
export function compareStringsAsWordSets(a: string | undefined, b: string | undefined): boolean {
  if (!a || !b) return false;
  const [words, others] = [a, b].map(text => new Set(text.split(/\s+/).filter(Boolean))) as [
    Set<string>,
    Set<string>,
  ];
  return words.size === others.size && [...words].every(word => others.has(word));
}
