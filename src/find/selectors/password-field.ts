/** What people take a field for in which the page shows a password that somebody writes, as long as they want to see it. */
export const passwordKind = 'password field';

interface Field {
  inputElementType?: unknown;
  spoken_kind?: unknown;
}

/** What was typed into such a field stays out of selectors, logs and reports. */
export const isPasswordField = (selector: Field | null | undefined): boolean =>
  String(selector?.inputElementType).toLowerCase() === 'password' || selector?.spoken_kind === passwordKind;
