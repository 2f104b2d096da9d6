/** Letters that differ only in accents or case count as equal. For pages that hosts add. */
export const compareStringsCaseInsensitive = (a: string, b: string): number =>
  a.toLowerCase().localeCompare(b.toLowerCase(), undefined, { sensitivity: 'base' });

/** "step 2" stands before "Step 10". */
export const caseInsensitiveNaturalCompare = (a: string, b: string): number =>
  a.localeCompare(b, undefined, { sensitivity: 'base', numeric: true });

export const containsStringCaseInsensitive = (text: string, part: string): boolean =>
  text.toLowerCase().includes(part.toLowerCase());

export const capitalizeFirstLetter = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
