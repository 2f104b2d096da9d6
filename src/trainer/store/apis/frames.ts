/** A tab's root frame goes by 0, in texts by "0". */
export const isRootFrameId = (frameId: unknown): boolean => frameId === 0 || frameId === '0';
