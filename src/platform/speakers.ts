/** Whose document speaks to the main process: the application's own, the hosted web application's, or any other's. */
export type Speaker = 'local' | 'webApp' | 'stranger';

/** For a channel that serves every page. */
export const anybody: readonly Speaker[] = ['local', 'webApp', 'stranger'];

export interface Origins {
  local: string;
  webApplication: string;
}

/** Views show pages of any site; a window itself and its own page belong to the application. */
export type Place = 'window' | 'view';

/** Decided by a document's origin, the only thing about it that it can't forge, and by where it is shown. */
export function speakerAt(place: Place, origin: string, origins: Origins): Speaker | undefined {
  if (origin === origins.local) return 'local';
  if (place === 'window') return undefined;
  return origin === origins.webApplication ? 'webApp' : 'stranger';
}
