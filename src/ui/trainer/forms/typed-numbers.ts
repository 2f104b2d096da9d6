import { plainDigits } from '../../../model/page/index.ts';
import { invalid } from '../../kit/form.tsx';

/** A fraction as people type it: 0.125 is "12.5". */
export const toPercent = (share: number): string => String(Math.round(share * 1000) / 10);

/** The whole number that a typed text begins with, or NaN. */
export const leadingNumber = (text = ''): number => Number.parseInt(plainDigits(text), 10);

/** What is wrong with a typed number; empty where it is one within the limits. */
export function wrongNumber(text: string, min: number, max: number): string {
  const number = Number(text);
  if (!text.trim() || Number.isNaN(number)) return invalid('required');
  if (number < min) return invalid('min', { min });
  return number > max ? invalid('max', { max }) : '';
}

/** The same for what is counted. */
export const wrongCount = (text: string, min: number, max: number): string =>
  wrongNumber(text, min, max) || (Number.isInteger(Number(text)) ? '' : invalid('integer'));
