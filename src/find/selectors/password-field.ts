/** What was typed into such a field stays out of selectors, logs and reports. */
export function isPasswordField(selector: { inputElementType?: unknown } | null | undefined): boolean {
  return String(selector?.inputElementType).toLowerCase() === 'password';
}
