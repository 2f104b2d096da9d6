import type { OpenLinkOptions } from './url-scheme.ts';

/** A page of the web application that was asked for before there was a view to show it in. */
let cachedOpenLinkOptions: OpenLinkOptions | undefined;

export const getCachedOpenLinkOptions = (): OpenLinkOptions | undefined => cachedOpenLinkOptions;
export function setCachedOpenLinkOptions(options: OpenLinkOptions | undefined): void {
  cachedOpenLinkOptions = options;
}
