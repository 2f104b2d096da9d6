import { fieldsOf, uuidV4 } from '../../model/page/index.ts';
import { FindResultLogDestination, FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import { isPasswordField } from '../selectors/password-field.ts';
import type { FindResult, FindResultLogContext, FindResultLogEntry } from '../types.ts';

/** Collects what one find did. It never fails its caller: what cannot be logged is lost. */
export class Logger {
  private logs: FindResultLogEntry[] = [];
  /** Receives each entry just after it was appended. */
  logListener?: (entry: FindResultLogEntry) => void;
  /** Traces hold whole descriptors; writing them costs as much as a find. */
  isTraced = true;

  log(
    severity: FindResultLogSeverity,
    type: FindResultLogType,
    destination: FindResultLogDestination,
    message: string,
    context?: FindResultLogContext,
  ): this {
    try {
      const entry = createFindResultLogEntry(type, severity, message, destination, context);
      this.logs.push(entry);
      this.logListener?.(entry);
    } catch {
      // What reports a find must never make it fail.
    }
    return this;
  }

  logTrace(source: string, message: string, ...values: unknown[]): this {
    if (!this.isTraced) return this;
    const { Debug } = FindResultLogSeverity;
    return this.log(
      Debug,
      FindResultLogType.Debug,
      FindResultLogDestination.Internal,
      traceText(source, message, values),
    );
  }

  logInternal(
    source: string,
    type: FindResultLogType,
    severity: FindResultLogSeverity,
    message: string,
    context?: FindResultLogContext,
  ): this {
    return this.log(
      severity,
      type,
      FindResultLogDestination.Internal,
      traceText(source, message, []),
      context,
    );
  }

  logWebUi(
    type: FindResultLogType,
    severity: FindResultLogSeverity,
    message: string,
    context?: FindResultLogContext,
  ): this {
    return this.log(severity, type, FindResultLogDestination.WebUi, message, context);
  }

  logCliOutput(
    type: FindResultLogType,
    severity: FindResultLogSeverity,
    message: string,
    context?: FindResultLogContext,
  ): this {
    return this.log(severity, type, FindResultLogDestination.CliOutput, message, context);
  }

  logCliOutputAndWebUI(
    type: FindResultLogType,
    severity: FindResultLogSeverity,
    message: string,
    context?: FindResultLogContext,
  ): this {
    return this.logCliOutput(type, severity, message, context).logWebUi(type, severity, message, context);
  }

  /** The list itself, which goes on growing. */
  getLogs(): FindResultLogEntry[] {
    return this.logs;
  }

  clear(): this {
    this.logs = [];
    return this;
  }

  /** Hands the entries over and starts anew. */
  dump(): FindResultLogEntry[] {
    const { logs } = this;
    this.logs = [];
    return logs;
  }
}

export function createFindResultLogEntry(
  type: FindResultLogType,
  severity: FindResultLogSeverity,
  message: string,
  logDestination: FindResultLogDestination = FindResultLogDestination.Internal,
  context?: FindResultLogContext,
): FindResultLogEntry {
  return {
    uuid: uuidV4(),
    severity,
    type,
    message,
    logDestination,
    ...(context && { context }),
    timestampMillis: getNowInMillis(),
  };
}

export function addLogsToFindResult(result: FindResult, entries: FindResultLogEntry[] | undefined): void {
  if (entries) result.logs = [...(result.logs ?? []), ...entries];
}

function traceText(source: string, message: string, values: unknown[]): string {
  try {
    return `[${localTime()}] - ${source} - ${message} ${values.map(stringify).join(' ')}`;
  } catch {
    return '';
  }
}

/** For example `2026-01-31 09:05:00`. Asking for the form of the page's locale costs a new page several milliseconds. */
function localTime(): string {
  const now = new Date();
  const shifted = new Date(now.getTime() - now.getTimezoneOffset() * 60_000);
  return shifted.toISOString().slice(0, 19).replace('T', ' ');
}

/** Any value as text for a log: elements as markup, records as JSON without page nodes and typed passwords. */
export function stringify(value: unknown): string {
  try {
    if (value instanceof Set) return `Set { ${[...value].map(stringify).join(', ')} }`;
    if (typeof HTMLElement !== 'undefined' && value instanceof HTMLElement) return value.outerHTML;
    return JSON.stringify(value, withoutSecretsAndNodes) ?? '';
  } catch {
    return '';
  }
}

/** `value` may be anything: a selector, a descriptor that holds one, or neither. */
function withoutSecretsAndNodes(key: string, value: unknown): unknown {
  if (key === SELECTOR_CONTEXT_NODE_PROPERTY) return undefined;
  const fields = fieldsOf(value);
  if (isPasswordField(fields)) return { ...fields, value: undefined };
  return isPasswordField(fields.selector) ? withoutIntendedValue(fields) : value;
}

interface DescriptorOfPasswordField {
  configuration?: { propertyPreferences?: Record<string, object> };
}

/** A password that the user required to match stands among the preferences too. */
function withoutIntendedValue(descriptor: DescriptorOfPasswordField): object {
  const preferences = descriptor.configuration?.propertyPreferences;
  if (!preferences?.value) return descriptor;
  const propertyPreferences = { ...preferences, value: { ...preferences.value, value: undefined } };
  return { ...descriptor, configuration: { ...descriptor.configuration, propertyPreferences } };
}
