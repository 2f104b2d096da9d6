const beforeLogs = /([^\n]*\n+)=* logs =*(?:\n|$)/;
const failedCall = /(?:elementHandle|page|frame|browser|browserContext|jsHandle)\.([^\n]*):([^\n]*)/;

/** An error text of the browser's automation in a few words: what was tried, and what came of it. */
export function simplifyAutomationError(text: string): string {
  const line = beforeLogs.exec(text)?.[1] ?? text;
  const [, operation, outcome] = failedCall.exec(line) ?? [];
  return operation === undefined ? line : `${operation} failed:${outcome}`;
}
