/**
 * Small values that a page keeps between loads, until the application ends. The main process has no such place, and
 * keeps nothing. For hosts that embed the trainer.
 */
const storage = (): Storage | undefined =>
  typeof window === 'object' && 'localStorage' in window ? window.localStorage : undefined;

export function saveData(key: string, value: unknown): void {
  storage()?.setItem(key, JSON.stringify(value));
}

/** False when there is no such value. */
export function getData(key: string): unknown {
  const place = storage();
  if (!place) return undefined;
  const text = place.getItem(key);
  return text === null ? false : JSON.parse(text);
}
