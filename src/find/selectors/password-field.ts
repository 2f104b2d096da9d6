import type { ElementSelector } from '../../model/page/index.ts';

/** What was typed into such a field stays out of selectors, logs and reports. */
export function isPasswordField(selector: ElementSelector | undefined): boolean {
  return selector?.inputElementType?.toLowerCase() === 'password';
}
