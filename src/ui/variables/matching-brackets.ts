const opener = '{{@';
const closer = '}}';

/**
 * Whether every reference to a variable is closed before the next one begins, and nothing else is.
 * For forms that hosts add.
 */
export function matchingVariableBrackets(text: string | null | undefined): boolean {
  const [beforeFirst = '', ...references] = (text ?? '').split(opener);
  return !beforeFirst.includes(closer) && references.every(reference => reference.split(closer).length === 2);
}
