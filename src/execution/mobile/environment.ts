import { type MobilePlatformEnum, MobilePlatformEnum as Platform } from '../../api/models/index.ts';
import { messageOf, ToldError } from '../../model/page/index.ts';
import { startAutomationServer } from './automation-server.ts';
import type {
  DeviceCapabilities,
  Driver,
  MobileTestEnvironment,
  MobileTestEnvironmentOptions,
  Size,
} from './contract.ts';
import { ServerConnection } from './server-connection.ts';
import { WebDriver } from './webdriver.ts';

const longestReason = 300;

interface NewSession {
  sessionId: string;
  capabilities: DeviceCapabilities & {
    appPackage?: string;
    bundleId?: string;
    sdkVersion?: string | number;
    deviceApiLevel?: number;
  };
}

/** A session with the app under test on one device. */
class Environment implements MobileTestEnvironment {
  private readonly driver: Driver;
  private readonly firstOrientation: Promise<string | undefined>;

  constructor(
    private readonly server: ServerConnection,
    private readonly session: NewSession,
    private readonly platformName: MobilePlatformEnum,
    private readonly stopServer: () => Promise<void>,
    private readonly appFile: string | undefined,
  ) {
    this.driver = new WebDriver(server, session.sessionId, platformName === Platform.Ios);
    this.firstOrientation = this.driver.getOrientation().catch(() => undefined);
  }

  getDriver = () => this.driver;
  getConfig = () => {
    const { appPackage, bundleId } = this.session.capabilities;
    const id = appPackage ?? bundleId;
    const file = this.appFile;
    return { app: { platformName: this.platformName, ...(id && { id }), ...(file && { file }) } };
  };
  getCapabilities = (): DeviceCapabilities => {
    const { deviceApiLevel, sdkVersion = deviceApiLevel, ...told } = this.session.capabilities;
    return { ...told, ...(sdkVersion && { sdkVersion: String(sdkVersion) }) };
  };
  getFirstOrientation = () => this.firstOrientation;
  getOrientation = (): Promise<string> => this.driver.getOrientation();
  getWindowSize = (): Promise<Size> => this.driver.getWindowSize();

  async close(): Promise<void> {
    try {
      await this.server.call('DELETE', `/session/${this.session.sessionId}`);
    } finally {
      await this.server.close();
      await this.stopServer();
    }
  }
}

let active: MobileTestEnvironment | undefined;

export const getActiveMobileTestEnvironment = (): MobileTestEnvironment | undefined => active;

/** Throws outside a session. */
export function getCurrentTestEnvAndDriver(): { env: MobileTestEnvironment; driver: Driver } {
  if (!active) throw new Error('There is no device: no mobile training session runs.');
  return { env: active, driver: active.getDriver() };
}

/** Begins a session with the app on the device; it becomes the active one. */
export async function createMobileTestEnvironment(
  options: MobileTestEnvironmentOptions,
): Promise<MobileTestEnvironment> {
  const { cloudSession, platform, proxy } = options;
  const local = cloudSession ? undefined : await startAutomationServer(options.serverHome, options.logLevel);
  const stopServer = async () => local?.stop();
  const address = cloudSession
    ? { url: cloudSession.serverUrl, headers: cloudSession.headers ?? {}, proxy }
    : { url: local!.url };
  const server = new ServerConnection({ ...address, log: options.log });
  try {
    const capabilities = { alwaysMatch: capabilitiesFor(options), firstMatch: [{}] };
    const session = await server.call<NewSession>('POST', '/session', { capabilities });
    active = new Environment(server, session, platform, stopServer, options.appFile);
    return active;
  } catch (error) {
    await server.close();
    await stopServer();
    // The server explains itself at length.
    const [reason = ''] = messageOf(error).split('\n');
    const message = `The device could not be used: ${reason}`;
    throw new ToldError(message, 'trainer:device.refused', { reason: reason.slice(0, longestReason) });
  }
}

/** Ends the session of the active environment and forgets it. The service ends its own device by itself. */
export async function resetActiveMobileTestEnvironment(_isCloudSessionHeld: boolean): Promise<void> {
  const ending = active;
  active = undefined;
  await ending?.close();
}

/** Without a command for this long the server ends the session: somebody who trains also thinks. */
const idleSeconds = 60 * 60;

function capabilitiesFor({ platform, device, appFile }: MobileTestEnvironmentOptions): object {
  const isIos = platform === Platform.Ios;
  const { avdName, udid, name, platformVersion } = device ?? {};
  const vendor = {
    automationName: isIos ? 'XCUITest' : 'UiAutomator2',
    app: appFile,
    avd: avdName,
    udid,
    deviceName: name ?? avdName,
    platformVersion,
    newCommandTimeout: idleSeconds,
    autoGrantPermissions: isIos ? undefined : true,
  };
  const given = Object.entries(vendor).filter(([, value]) => value !== undefined);
  return {
    platformName: isIos ? 'iOS' : 'Android',
    ...Object.fromEntries(given.map(([key, value]) => [`appium:${key}`, value])),
  };
}
