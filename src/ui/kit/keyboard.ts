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
