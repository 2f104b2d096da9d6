import {
  DownloadsEventEmitter,
  GenericEventEmitter,
  TrainerEventEmitter,
  WebNavigationEventEmitter,
} from './event-emitters.ts';

/** Written as a method's type, which accepts a function that names what its call gives. */
type Callback = { take(answer?: unknown): void }['take'] | undefined;

declare global {
  interface Window {
    /** Set by the main process in the frames of the test browser. */
    __vornSendMessageToMain?: (message: unknown) => Promise<unknown>;
  }
}

const text = (value: unknown): string =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value);

/** Tells that a call came which has nothing to do here. Extra parts are pairs of a label and a value. */
function unsupported(operation: string, ...parts: unknown[]): void {
  const details = parts.map((part, at) => (at % 2 ? text(part) : part)).join('');
  console.log(`${operation} called but not fully implemented${details}`);
}

/** The value of a cookie may open somebody's account; it is not for the log. */
const withoutValue = (cookie: object) => ({ ...cookie, value: undefined });

/** Messages may hold what somebody types into a page. */
const nameOfMessage = (message: object) => ({ action: 'action' in message ? message.action : undefined });

class StandaloneAppRuntime {
  readonly id = 'standalone-app';
  readonly lastError: { message: string } | undefined = undefined;
  readonly onInstalled = new GenericEventEmitter();
  readonly onMessage = new GenericEventEmitter();
  readonly onMessageExternal = new GenericEventEmitter();
  readonly onUpdateAvailable = new GenericEventEmitter();
  readonly onRestartRequired = new GenericEventEmitter();

  getManifest() {
    return { version: '0.0.1' };
  }

  /** The callback is called at once with an empty text, and again with the main process's answer. */
  sendMessage(message: unknown, callback?: Callback): void {
    const send = typeof window === 'object' ? window.__vornSendMessageToMain : undefined;
    if (send) {
      send(message)
        .then(answer => callback?.(answer))
        .catch(reason => console.log('ERROR', reason));
    } else {
      console.error('Could not send message to main. No sending function attached.');
    }
    this.onMessage.dispatchEvent(message);
    callback?.('');
  }

  reload(): void {
    if (typeof document === 'object') document.location.reload();
  }
  requestUpdateCheck(_callback: (status: string, details?: unknown) => void): void {
    console.log('runtime.requestUpdateCheck called but not implemented for standalone web app');
  }
  setUninstallURL(address: string): void {
    console.log(`runtime.setUninstallUrl -> ${address}`);
  }
}

class StandaloneAppBrowserAction {
  /** No toolbar has a button for the trainer. */
  setBadgeText(_badge: { text: string }): void {}
}

class StandaloneAppCookies {
  getAllCookieStores(): unknown[] {
    unsupported('cookies.getAllCookieStores');
    return [];
  }
  getAll(details: object): unknown[] {
    unsupported('cookies.getAll', ' -> ', details);
    return [];
  }
  remove(details: object): object {
    unsupported('cookies.remove', ' -> ', details);
    return {};
  }
  set(details: object): object {
    unsupported('cookies.set', ' -> ', withoutValue(details));
    return {};
  }
}

class StandaloneAppDebugger {
  attach(_target: object, _version: string, callback?: Callback): void {
    unsupported('debugger.attach');
    callback?.();
  }
  detach(_target: object, callback?: Callback): void {
    unsupported('debugger.detach');
    callback?.();
  }
  sendCommand(_target: object, method: string, _params?: object, callback?: Callback): void {
    unsupported('debugger.sendCommand', ' -> method: ', method);
    callback?.();
  }
}

class StandAloneAppDownloads {
  readonly onChanged = new DownloadsEventEmitter();
  readonly onCreated = new DownloadsEventEmitter();

  download(options: object, _callback?: Callback): void {
    unsupported('downloads.download', ' -> options: ', options);
  }
  search(query: object, _callback?: Callback): void {
    unsupported('downloads.search', ' -> query: ', query);
  }
}

class StandaloneAppExtension {
  /** The test browser of a session has a profile of its own, but no private window. */
  readonly inIncognitoContext: boolean = false;

  getURL(path: string): string {
    unsupported('extension.getURL', ' -> path: ', path);
    return path;
  }
}

class StandaloneAppNotifications {
  create(options: object, callback?: Callback): void {
    unsupported('notifications.create', ' -> options: ', options);
    callback?.('');
  }
}

class StandaloneAppTabs {
  readonly onUpdated = new GenericEventEmitter();
  readonly onActivated = new GenericEventEmitter();

  getCurrent(callback: Callback): void {
    callback?.({});
  }
  create(createProperties: object, callback?: Callback): void {
    unsupported('tabs.create', ' -> createProperties: ', createProperties);
    callback?.({});
  }
  executeScript(details: object, callback?: Callback): void {
    unsupported('tabs.executeScript', ' -> details: ', details);
    callback?.([]);
  }
  get(tabId: unknown, callback: Callback): void {
    unsupported('tabs.get', ' -> tabId: ', tabId);
    callback?.({});
  }
  sendMessage(tabId: unknown, message: object, _options?: object, callback?: Callback): void {
    unsupported('tabs.sendMessage', ' -> tabId: ', tabId, ' message: ', nameOfMessage(message));
    callback?.({});
  }
  update(tabId: unknown, updateProperties: object, callback?: Callback): void {
    unsupported('tabs.update', ' -> tabId: ', tabId, ' updateProperties: ', updateProperties);
    callback?.({});
  }
  query<Tab>(queryInfo: object, callback: (tabs: Tab[]) => void): void {
    unsupported('tabs.query', ' -> queryInfo: ', queryInfo);
    callback([]);
  }
  remove(tabId: unknown, callback?: Callback): void {
    unsupported('tabs.remove', ' -> tabId: ', tabId);
    callback?.();
  }
}

class StandaloneAppWebNavigation {
  readonly onCommitted = new WebNavigationEventEmitter();
  readonly onHistoryStateUpdated = new WebNavigationEventEmitter();

  getFrame(details: object, callback?: Callback): void {
    unsupported('webNavigation.getFrame', ' -> details: ', details);
    callback?.({});
  }
}

class StandaloneAppWebRequest {
  readonly onBeforeSendHeaders = new GenericEventEmitter();
  readonly onCompleted = new GenericEventEmitter();
  readonly onHeadersReceived = new GenericEventEmitter();
  readonly onErrorOccurred = new GenericEventEmitter();
  readonly onBeforeRedirect = new GenericEventEmitter();
  readonly onBeforeRequest = new GenericEventEmitter();
}

class StandaloneAppWindows {
  create(callback?: Callback): void {
    unsupported('windows.create');
    callback?.({});
  }
  getCurrent(callback?: Callback): void {
    unsupported('windows.getCurrent');
    callback?.({});
  }
  update(windowId: unknown, updateInfo: object, callback?: Callback): void {
    unsupported('windows.update', ' -> windowId: ', windowId, ' updateInfo: ', updateInfo);
    callback?.({});
  }
}

/**
 * The surface that the trainer's code is written against: messages and the trainer's own events work; tabs,
 * downloads and commands of the test browser come from the test-browser session, which emits into the sources here.
 */
export class StandaloneAppApis {
  readonly runtime = new StandaloneAppRuntime();
  readonly browserAction = new StandaloneAppBrowserAction();
  readonly cookies = new StandaloneAppCookies();
  readonly debugger = new StandaloneAppDebugger();
  readonly downloads = new StandAloneAppDownloads();
  readonly extension = new StandaloneAppExtension();
  readonly notifications = new StandaloneAppNotifications();
  readonly tabs = new StandaloneAppTabs();
  readonly trainerEventChannel = new TrainerEventEmitter();
  readonly webNavigation = new StandaloneAppWebNavigation();
  readonly webRequest = new StandaloneAppWebRequest();
  readonly windows = new StandaloneAppWindows();
  /** Whether the trainer runs as a browser extension, without the desktop around it. */
  readonly isExtension: boolean = false;
}

/** The one instance of this process. */
export const CoreTrainerApis = new StandaloneAppApis();
