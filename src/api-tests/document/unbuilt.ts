/** Stands where an agreed operation has no body yet. */
export function unbuilt(name: string): never {
  throw new Error(`${name} is not built yet`);
}
