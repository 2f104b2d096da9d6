/** The names that are set, as one `class` attribute. */
export const classNames = (...names: (string | false | null | undefined)[]): string =>
  names.filter(Boolean).join(' ');

/** {testid: "save"} as {"data-testid": "save"}. */
export const dataAttributes = (
  data: Record<string, string | number | boolean> = {},
): Record<string, string> =>
  Object.fromEntries(Object.entries(data).map(([name, value]) => [`data-${name}`, String(value)]));
