/** The value of the first argument "key=value". Also runs in pages, from its own text. */
export function getProcessArgumentValue(args: unknown, key: unknown): string | undefined {
  if (!Array.isArray(args)) {
    console.debug('Error: provided process args not an array, returning');
    return undefined;
  }
  if (typeof key !== 'string') {
    console.debug('Error: provided arg identifier not a string, returning');
    return undefined;
  }
  return args.find(argument => String(argument).startsWith(`${key}=`))?.slice(key.length + 1);
}
