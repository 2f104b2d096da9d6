/*
 * Turns a console event into one line of text, its messages joined by spaces, keeping its level.
 */
import type { ConsoleEvent } from '../../../../api-tests/document/types.ts';
import { stringify } from '../../../kit/values.ts';

export interface LogLine {
  level: ConsoleEvent['level'];
  text: string;
}

export const toLogLine = ({ level, messages }: ConsoleEvent): LogLine => ({
  level,
  text: messages.map(stringify).join(' '),
});
