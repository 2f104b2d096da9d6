import { useEffect, useRef } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';

/** What is left of a value without all that is empty: fields fill in their own kind of nothing. */
function withoutEmpty(value: unknown): unknown {
  if (Array.isArray(value)) return value.length ? value.map(withoutEmpty) : undefined;
  if (typeof value !== 'object' || value === null) return value || undefined;
  const entries = Object.entries(value)
    .map(([key, inner]) => [key, withoutEmpty(inner)] as const)
    .filter(([, inner]) => inner !== undefined)
    .sort(([one], [other]) => (one < other ? -1 : 1));
  return entries.length ? Object.fromEntries(entries) : undefined;
}

/**
 * Tells whether a person has put anything into the form that would be lost with it. What fields load and work out by
 * themselves is there before the first key or click.
 */
export function useHasChanges<Values extends FieldValues>({
  getValues,
}: UseFormReturn<Values, unknown, unknown>): () => boolean {
  const untouched = useRef<string>(undefined);
  const now = useRef((): string => '');
  now.current = () => JSON.stringify(withoutEmpty(getValues())) ?? '';
  useEffect(() => {
    const remember = () => {
      untouched.current ??= now.current();
    };
    // Texts that are pasted or dictated press no key.
    const events = ['keydown', 'pointerdown', 'beforeinput'] as const;
    for (const event of events) document.addEventListener(event, remember, { capture: true });
    return () => {
      for (const event of events) document.removeEventListener(event, remember, { capture: true });
    };
  }, []);
  return () => untouched.current !== undefined && untouched.current !== now.current();
}
