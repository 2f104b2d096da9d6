/** The words that the processes of a mobile training session share. */

/** Gestures and requests of the person, from the mobile trainer window to the main process. */
export const MOBILE_TRAINING_IPC_CHANNEL = 'mobile-training';
/** For hosts that listen to the person's gestures themselves. */
export const MOBILE_LISTENER_NAME = 'mobile-listener';
/** The device's screen, from the main process to the mobile trainer window: {base64Screenshot}. */
export const MOBILE_SCREENSHOT_UPDATE_MESSAGE = 'mobile-screenshot-update';

export enum MobileTrainingAlertType {
  GetPageSourceTimeout = 'GetPageSourceTimeout',
  NonDebuggableWebView = 'NonDebuggableWebView',
}

/** Which elements get boxes on the mirrored screen while the person picks one. */
export enum OverlayHighlightType {
  All = 'all',
  TextFields = 'text_fields',
  /** No boxes: the person draws one. */
  Visual = 'visual',
  WebViews = 'webviews',
}

/** What the person gives up who dismisses the notice that the page source took too long. */
export enum CaptureFindInfoTimeoutAction {
  CancelForm = 'cancel-form',
  CancelSelection = 'cancel-selection',
}

/** Where the device is. */
export enum TrainingSessionLocation {
  Local = 'local',
  Cloud = 'cloud',
}

/** As the automation server says it. */
export const Orientation = { Portrait: 'PORTRAIT', Landscape: 'LANDSCAPE' } as const;
export type Orientation = (typeof Orientation)[keyof typeof Orientation];

export const DEFAULT_MOBILE_UI_IOS_STREAM_PORT = 9100;
export const DEFAULT_MOBILE_UI_ANDROID_STREAM_PORT = 9101;
export const MAX_TRAINING_STEP_EXECUTION_TIMEOUT_MINUTES = 19;

/** What is shown of an element on the mirrored screen, in this order. */
export const MOBILE_ELEMENT_DISPLAYED_ATTRIBUTES = [
  'class',
  'type',
  'text',
  'label',
  'name',
  'accessibilityId',
  'content-desc',
  'resource-id',
] as const;

export const MOBILE_TEXT_FIELD_TYPES: readonly string[] = [
  'XCUIElementTypeTextField',
  'XCUIElementTypeSecureTextField',
  'XCUIElementTypeTextView',
  'XCUIElementTypeSearchField',
  'android.widget.EditText',
  'android.widget.AutoCompleteTextView',
  'android.widget.MultiAutoCompleteTextView',
];

export const MOBILE_WEBVIEW_TYPES: readonly string[] = ['XCUIElementTypeWebView', 'android.webkit.WebView'];
