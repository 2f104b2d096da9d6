import { EventEmitter } from 'node:events';

export enum EventChannelMessageType {
  /** A line that a test run tells, and {logLevel?}. */
  outputLogLine = 'outputLogLine',
  /** A `TrainingSessionEvent`. */
  coreAction = 'coreAction',
}

export enum TrainingSessionMessageType {
  initializing = 'initializing',
  started = 'started',
  closed = 'closed',
  error = 'error',
  /** Somebody has thought better of starting it. */
  canceled = 'canceled',
  saved = 'saved',
}

export type TrainingSessionEvent =
  | { type: Exclude<TrainingSessionMessageType, TrainingSessionMessageType.saved> }
  /** Only for saves after which nobody else sends the web application to the test. */
  | { type: TrainingSessionMessageType.saved; payload: { testId: string; branchName: string } };

interface Events {
  [EventChannelMessageType.outputLogLine]: [line: string, metadata?: { logLevel?: string }];
  [EventChannelMessageType.coreAction]: [event: TrainingSessionEvent];
}

class EventChannel {
  private readonly emitter = new EventEmitter();

  on<Kind extends keyof Events>(kind: Kind, listener: (...payload: Events[Kind]) => void): () => void {
    const listen = listener as (...payload: unknown[]) => void;
    this.emitter.on(kind, listen);
    return () => this.emitter.off(kind, listen);
  }

  emit<Kind extends keyof Events>(kind: Kind, ...payload: Events[Kind]): void {
    this.emitter.emit(kind, ...payload);
  }
}

/** What happens in a training session, for everybody in the main process. */
export const vornEventEmitter = { output: new EventChannel() };
