/** What tests take of the commands' workshop. */
export function hasVirtualDisplays(): boolean;
export function startVirtualDisplay(): Promise<void>;
