import type { ReducerUpdateMessage } from './reducer-updates.ts';

/** Each source has values of its own, and a listener names those that it takes: a method's type accepts it. */
type Listener = { hear(...values: unknown[]): void }['hear'];

/** Listeners by event name, where there is no page whose events could carry the messages. */
class NamedListeners {
  private readonly listeners = new Map<string, Set<Listener>>();

  add(name: string, listener: Listener): void {
    const listeners = this.listeners.get(name) ?? new Set();
    this.listeners.set(name, listeners.add(listener));
  }
  remove(name: string, listener: Listener): void {
    this.listeners.get(name)?.delete(listener);
  }
  emit(name: string, values: unknown[]): void {
    for (const listener of [...(this.listeners.get(name) ?? [])]) listener(...values);
  }
}

/** In a page its listeners get an event whose `detail` is the first value; elsewhere they get the values. */
class EventSource {
  private readonly page = typeof window === 'object' && window.EventTarget ? new window.EventTarget() : null;
  private readonly named = new NamedListeners();

  add(name: string, listener: Listener): void {
    if (this.page) this.page.addEventListener(name, listener);
    else this.named.add(name, listener);
  }
  remove(name: string, listener: Listener): void {
    if (this.page) this.page.removeEventListener(name, listener);
    else this.named.remove(name, listener);
  }
  emit(name: string, ...values: unknown[]): void {
    if (this.page) this.page.dispatchEvent(new CustomEvent(name, { detail: values[0] }));
    else this.named.emit(name, values);
  }
  /** What a listener was given, without the event around it. */
  valueOf(given: unknown): unknown {
    return this.page ? (given as CustomEvent).detail : given;
  }
}

export class GenericEventEmitter {
  protected readonly source = new EventSource();
  protected readonly listenerName: string = 'runtime';

  /** A message may come with its sender and with a function that answers it. */
  dispatchEvent(...message: unknown[]): void {
    this.source.emit(this.listenerName, ...message);
  }
  addListener(listener: Listener): void {
    this.addEventListener(this.listenerName, listener);
  }
  removeListener(listener: Listener): void {
    this.source.remove(this.listenerName, listener);
  }
  addEventListener(name: string, listener: Listener): void {
    this.source.add(name, listener);
  }
}

export class WebNavigationEventEmitter extends GenericEventEmitter {
  protected override readonly listenerName: string = 'webNavigationListener';
}

export class DownloadsEventEmitter extends WebNavigationEventEmitter {
  protected override readonly listenerName: string = 'downloadesEventEmitter';
}

/** The trainer's own events. Listeners get the body itself in every process. */
export class TrainerEventEmitter {
  private readonly source = new EventSource();

  emitEvent({ messageType, body }: ReducerUpdateMessage): void {
    this.source.emit(messageType, body);
  }
  addEventListener(messageType: string, listener: (body: ReducerUpdateMessage['body']) => void): void {
    this.source.add(messageType, given =>
      listener(this.source.valueOf(given) as ReducerUpdateMessage['body']),
    );
  }
}
