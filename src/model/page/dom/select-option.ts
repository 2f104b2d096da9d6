import { renderedText } from './element-text.ts';

/** Selects as a user would: any other option than the first chosen one, or the one that reads as the text. */
export function selectOption(select: HTMLSelectElement, mode: string, text?: string): void {
  select.focus();
  select.selectedIndex =
    mode === 'any'
      ? Number(select.options.length > 1 && select.selectedIndex === 0)
      : [...select.options].findIndex(option => reads(option, text));
  select.dispatchEvent(new Event('change'));
  select.blur();
  select.dispatchEvent(new InputEvent('input'));
}

/** In a closed list the rendered text still has the white space of the markup, which nobody sees or types. */
function reads(option: HTMLOptionElement, text: string | undefined): boolean {
  return renderedText(option) === text || option.text === text;
}
