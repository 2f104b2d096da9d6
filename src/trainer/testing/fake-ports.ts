/*
 * Provides the trainer's ports for tests that run in one process. The store port keeps what the
 * main side registers for each channel, and every window it opens gets functions that call those
 * registrations directly. Actions and messages to pages are copied through JSON on the way, so
 * neither side can share objects through them.
 */
import type { PageRef, StorePort, TrainerPorts } from '../host/ports.ts';
import type { StoreAction } from '../store/action.ts';

type Listener = (action: StoreAction, from: PageRef) => void;

/** The channels between the main store and windows inside one process: each message goes through its text. */
class FakeStorePort implements StorePort {
  readonly pages: PageRef[] = [];
  /**
   * Each channel has one entry, so a later registration replaces the earlier one.
   */
  private readonly replies = new Map<string, (asked: unknown) => string>();
  private readonly listeners = new Map<string, Listener>();
  private readonly handlers = new Map<string, (action: StoreAction) => Promise<unknown>>();

  onSync(channel: string, reply: (asked: unknown) => string): void {
    this.replies.set(channel, reply);
  }
  on(channel: string, listener: Listener): void {
    this.listeners.set(channel, listener);
  }
  handle(channel: string, handler: (action: StoreAction) => Promise<unknown>): void {
    this.handlers.set(channel, handler);
  }
  topLevelPages(): PageRef[] {
    // The list itself and not a copy: windows opened later appear in it too.
    return this.pages;
  }

  /** A new window; gives its page's end of the bridge. */
  openWindow() {
    // Belongs to this window alone. A message on a channel it does not listen to is dropped.
    const heard = new Map<string, (...payload: unknown[]) => void>();
    const page: PageRef = {
      id: this.pages.length + 1,
      isDestroyed: () => false,
      send: (channel, ...payload) => heard.get(channel)?.(...overTheWire(payload)),
    };
    this.pages.push(page);
    return {
      // The page goes along, so that the listener can tell which window sent the action.
      send: (channel: string, action: StoreAction) =>
        this.listeners.get(channel)?.(overTheWire(action), page),
      // The question is handed over as it is; an empty text comes back when nobody replies on the
      // channel.
      sendSync: (channel: string, asked?: unknown) => this.replies.get(channel)?.(asked) ?? '',
      // Only the action is copied. The handler's result comes back as the same object, or
      // undefined without a handler.
      invoke: async (channel: string, action: StoreAction) =>
        this.handlers.get(channel)?.(overTheWire(action)),
      on: (channel: string, listener: (...payload: unknown[]) => void) => void heard.set(channel, listener),
    };
  }
}

/**
 * Functions and undefined members are lost, and undefined inside a list becomes null, as JSON has
 * it. A bare undefined throws, so a value must be given.
 */
const overTheWire = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));

/** Ports for tests; give those whose part the test plays. The others fail when they are used. */
export function fakeTrainerPorts(given: Partial<TrainerPorts> = {}): TrainerPorts & { store: FakeStorePort } {
  const unused = (name: string) =>
    new Proxy(
      {},
      {
        // Reading a member gives a function and does no harm; the error comes when that function
        // is called, and names both port and operation.
        get: (_, operation) => () => {
          throw new Error(`The test gives no port "${name}" for ${String(operation)}.`);
        },
      },
    );
  return {
    store: new FakeStorePort(),
    testBrowser: unused('testBrowser'),
    service: unused('service'),
    webApplication: unused('webApplication'),
    trainerWindow: { send: () => false, focus: () => {}, uiLoaded: () => {} },
    downloadFolder: unused('downloadFolder'),
    trainerSettings: () => ({}),
    track: () => {},
    ...given,
  } as TrainerPorts & { store: FakeStorePort };
}
