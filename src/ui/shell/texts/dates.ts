import { i18n } from './i18n.ts';

/** The day and the time of day, in the window's language. */
export const formatMoment = (time: number | string): string =>
  new Date(time).toLocaleString(i18n.language, { dateStyle: 'medium', timeStyle: 'short' });

export const formatDay = (time: number): string => new Date(time).toLocaleDateString(i18n.language);
