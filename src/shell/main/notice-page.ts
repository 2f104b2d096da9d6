import { getLanguage } from '../settings/settings.ts';

export interface Notice {
  heading: string;
  /** Without a text the page shows that something is going on. */
  text?: string;
  /** Asks the application to show the web application again. */
  retryLabel?: string;
}

const noticePath = '/notice/index.html';

export const isNoticePage = (address: string): boolean => address.includes(noticePath);

/** Path and query of the small page that stands by itself, for windows and views that have nothing else to show. */
export const noticePage = (notice: Notice): [path: string, query: Record<string, string>] => [
  noticePath,
  { ...notice, language: getLanguage() },
];
