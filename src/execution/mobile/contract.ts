import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { Phrase } from '../../model/page/index.ts';

/**
 * What the rest of the application sees of the device under test. It is reached through an automation server that speaks
 * WebDriver with mobile extensions: the service's for its own devices, a local one for emulators and simulators.
 */

export interface Size {
  width: number;
  height: number;
}

export interface Rectangle extends Size {
  x: number;
  y: number;
}

/** The focused element: its class and, on Android, whether its text is hidden. */
export interface ActiveElement {
  type?: string;
  'attribute/password'?: string | boolean;
}

export interface DeviceElement {
  readonly id: string;
  /** In the device's unit: pixels on Android, points on iOS. */
  getRect(): Promise<Rectangle>;
  getAttribute(name: string): Promise<string | null>;
  click(): Promise<void>;
  clear(): Promise<void>;
  sendKeys(text: string): Promise<void>;
}

export type LocatorStrategy = 'class name' | '-ios predicate string' | 'xpath' | 'accessibility id' | 'id';

type PageSourceFormat = 'xml' | 'description';

/** One touch of a finger: it goes down at the first point, along the others, and up at the last. */
export interface Touch {
  points: readonly { x: number; y: number }[];
  /** How long it stays down before it moves or lifts. */
  holdMs?: number;
  /** How long it takes for the way. */
  moveMs?: number;
  /** How long it rests at the last point: the screen then does not go on moving by itself. */
  restMs?: number;
}

/**
 * The device, one server command for each call. Calls reject with the server's error; once the server is gone its message
 * contains "ECONNREFUSED".
 */
export interface Driver {
  /** The same device, whose answers are waited for no longer than the signal lasts. */
  during(signal: AbortSignal): Driver;
  /** The screen as a PNG in base64. */
  takeScreenshot(): Promise<string>;
  isKeyboardShown(): Promise<boolean>;
  hideKeyboard(): Promise<void>;
  /** Rejects while nothing has the focus. */
  getActiveElement(): Promise<ActiveElement>;
  /** Nothing where there is no such element. */
  findElement(strategy: LocatorStrategy, selector: string): Promise<DeviceElement | undefined>;
  findElements(strategy: LocatorStrategy, selector: string): Promise<DeviceElement[]>;
  execute(command: 'mobile: activeAppInfo'): Promise<{ bundleId?: string }>;
  execute(
    command: 'mobile: source',
    options: { format: PageSourceFormat; excludedAttributes?: string },
  ): Promise<string>;
  execute(command: string, options?: object): Promise<unknown>;
  /** Of the app in the foreground; Android only. */
  getCurrentPackage(): Promise<string>;
  /** The tree of what the screen shows, as XML. */
  getPageSource(): Promise<string>;
  getOrientation(): Promise<string>;
  setOrientation(orientation: string): Promise<void>;
  getWindowSize(): Promise<Size>;
  touch(touch: Touch): Promise<void>;
  back(): Promise<void>;
  /** Types where the focus is, as the device's own keyboard would. */
  typeKeys(text: string): Promise<void>;
  pushFile(path: string, contentBase64: string): Promise<void>;
  /** "NATIVE_APP" and one for each web view that can be looked into. */
  getContexts(): Promise<string[]>;
  switchContext(name: string): Promise<void>;
  /** In the page of the web view that is the present context. */
  runInPage<Result>(script: string, ...args: unknown[]): Promise<Result>;
}

/** What the server told of the device when the session began. */
export interface DeviceCapabilities {
  platformName: string;
  platformVersion?: string;
  sdkVersion?: string;
  deviceName?: string;
  statBarHeight?: number;
  viewportRect?: { left: number; top: number; width: number; height: number };
  pixelRatio?: number;
}

export interface MobileTestEnvironment {
  getDriver(): Driver;
  /** `id` is the package or bundle under test, `file` where it was installed from. */
  getConfig(): { app: { platformName: MobilePlatformEnum; id?: string; file?: string } };
  getCapabilities(): DeviceCapabilities;
  getOrientation(): Promise<string>;
  /** The one that the session began with; unknown where the device does not tell. */
  getFirstOrientation(): Promise<string | undefined>;
  getWindowSize(): Promise<Size>;
  /** Ends the session on the server, and the server too where it was started for this environment. */
  close(): Promise<void>;
}

export interface AutomationServerProxy {
  host: string;
  port: number;
  credentials?: { username: string; password: string };
}

/** A device of this machine, as the lists of the device tools name it. */
export interface LocalDevice {
  /** Of an Android emulator. */
  avdName?: string;
  /** Of an iOS simulator, or of a plugged-in device. */
  udid?: string;
  name?: string;
  platformVersion?: string;
}

export type ConnectionLog = (level: 'debug' | 'error', text: string) => void;

export interface MobileTestEnvironmentOptions {
  platform: MobilePlatformEnum;
  /** One of this machine. */
  device?: LocalDevice;
  /** One of the service: where its automation server answers. */
  cloudSession?: { serverUrl: string; headers?: Record<string, string> };
  /** The app under test: a path on this machine, or what the service's device knows it by. */
  appFile?: string | undefined;
  /** Where the automation server keeps its drivers. */
  serverHome?: string;
  proxy?: AutomationServerProxy | undefined;
  logLevel?: string;
  /** Hears what is asked of the automation server, and how it went. */
  log?: ConnectionLog;
}

/** Of one step on the device. */
export interface MobileStepResult {
  success: boolean;
  /** The device has no such command. */
  isUnsupported?: boolean;
  /** One sentence for the user, in English, and in parts. */
  message: string;
  said?: Phrase;
}
