import type { KeyboardEvent } from 'react';

/**
 * Makes a plain container one that the Tab key reaches and that Enter and Space work on.
 * For pages that hosts add.
 */
export const tabNavigatablePropertiesForDiv = (onEnter?: () => void, onSpace?: () => void) => ({
  tabIndex: 0,
  onKeyDown: (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // This Enter belongs to the word that is being written.
    if (event.nativeEvent.isComposing) return;
    event.preventDefault();
    (event.key === 'Enter' ? onEnter : onSpace)?.();
  },
});

/** What Enter does in a plain text field: a button that can't be pressed stops it. */
export function submitByEnter(form: HTMLFormElement | null): void {
  const button = form?.querySelector<HTMLElement>('[type=submit]');
  if (button) button.click();
  else form?.requestSubmit();
}

/** The arrow key leads from the field that filters a list of choices to the chosen one, or chooses the first. */
export function goToChoices(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'ArrowDown' || event.nativeEvent.isComposing) return;
  const list = event.currentTarget.closest('form, [role=dialog]');
  const choice =
    list?.querySelector<HTMLElement>('[type=radio]:checked') ??
    list?.querySelector<HTMLElement>('[type=radio]');
  if (!choice) return;
  event.preventDefault();
  choice.focus();
  choice.click();
}
