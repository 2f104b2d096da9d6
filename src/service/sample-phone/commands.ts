/**
 * What the sample phone understands: the part of WebDriver, and of its mobile extensions, that training and running a test
 * take. Paths stand below "/session/:sessionId".
 */
export const commands = {
  /** Ends the session: the app is closed and the phone's screen goes dark. */
  endSession: 'DELETE /',
  /** The whole screen with the keyboard and the status bar, as a PNG in base64. */
  takeScreenshot: 'GET /screenshot',
  /** What the screen shows as a tree of the system's widgets, in XML. */
  getPageSource: 'GET /source',
  /** {x, y, width, height} of the screen in pixels; turned with the phone. */
  getWindowRect: 'GET /window/rect',
  getOrientation: 'GET /orientation',
  /** {orientation}: "PORTRAIT" or "LANDSCAPE". */
  setOrientation: 'POST /orientation',
  /** The back key: hides the keyboard, goes back a screen, or leaves the app. */
  back: 'POST /back',
  /** Touches of one finger, and keys: {actions}. */
  performActions: 'POST /actions',
  releaseActions: 'DELETE /actions',
  /** The element with the focus. */
  getActiveElement: 'GET /element/active',
  /** {using, value} by "xpath", "class name", "id", "accessibility id" or, on iOS, "-ios predicate string". */
  findElement: 'POST /element',
  findElements: 'POST /elements',
  getElementRect: 'GET /element/:id/rect',
  getElementAttribute: 'GET /element/:id/attribute/:name',
  getElementText: 'GET /element/:id/text',
  clickElement: 'POST /element/:id/click',
  clearElement: 'POST /element/:id/clear',
  /** {text}: typed into the element. */
  sendKeysToElement: 'POST /element/:id/value',
  /** "NATIVE_APP", and one name for each web view on the screen. */
  getContexts: 'GET /contexts',
  getContext: 'GET /context',
  /** {name}: scripts run in this web view's page from now on. */
  switchContext: 'POST /context',
  /** {script, args}: one of the extensions, or in a web view a script of its page. */
  execute: 'POST /execute/sync',
} as const;

/** The extensions, which `execute` takes by their names. Where apps have an {appId} on Android, iOS has a {bundleId}. */
export const extensions = {
  /** Whether the keyboard covers a part of the screen. */
  isKeyboardShown: 'mobile: isKeyboardShown',
  hideKeyboard: 'mobile: hideKeyboard',
  /** Of the app in the foreground, the home screen's included. */
  getCurrentPackage: 'mobile: getCurrentPackage',
  /** {appId}: brings the app to the front, started where it was not. */
  activateApp: 'mobile: activateApp',
  /** {appId}: the next start begins with its first screen. */
  terminateApp: 'mobile: terminateApp',
  installApp: 'mobile: installApp',
  removeApp: 'mobile: removeApp',
  /** {keycode}: 3 is the home key, 4 the back key, 66 enter. */
  pressKey: 'mobile: pressKey',
  /** {url, package or bundleId}: opens the screen of the app that the link leads to, or the page in the browser. */
  deepLink: 'mobile: deepLink',
  /** {remotePath, payload}: a file, in base64. */
  pushFile: 'mobile: pushFile',
  /** {remotePath}: the file's content, in base64. */
  pullFile: 'mobile: pullFile',
  /** {format, excludedAttributes}: the page source as XML, or as a description for people. */
  source: 'mobile: source',
  /** {bundleId} of the app in the foreground. */
  activeAppInfo: 'mobile: activeAppInfo',
  /** {name}: "home". */
  pressButton: 'mobile: pressButton',
} as const;

/** What only one system has. */
export const extensionsOf: Readonly<Record<'android' | 'ios', readonly string[]>> = {
  android: [extensions.getCurrentPackage, extensions.pressKey],
  ios: [extensions.source, extensions.activeAppInfo, extensions.pressButton],
};
