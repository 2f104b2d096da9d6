import type { ScreenPoint, Swipe } from '../../../model/steps/script/index.ts';
import type { MobileClickPoint } from '../../shared/geometry.ts';
import type { ScreenArea } from '../../shared/messages.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';
import type {
  MobileDeviceDetails,
  MobileKeyboardState,
  Size,
  StepInfoCaptureEntry,
} from '../../shared/state.ts';
import type { OverlayHighlightType } from '../../shared/vocabulary.ts';

/** What the person has pointed at: an element of the app, or an area of the screen. */
type ScreenSelection =
  { element: PageSourceElement; coordinatesWithinElement?: ScreenPoint } | { area: ScreenArea };

/** What the device does for the person. */
export interface RecordingEventHandlers {
  onScrollFunc?: (swipe: Swipe) => void;
  onSelectFunc?: (selection: ScreenSelection) => void;
  onTapEventFunc?: (point: MobileClickPoint) => void;
  onLongPressFunc?: (point: MobileClickPoint) => void;
  onHideKeyboardFunc?: () => void;
  onNavigateBackFunc?: () => void;
  onNavigateHomeFunc?: () => void;
  onOpenOriginalApp?: () => void;
  onSetOrientationFunc?: () => void;
  onReInitAppFunc?: () => void;
  onEnterTextEventFunc?: (entered: { text: string }) => void;
}

export interface MobileDeviceStreamProps {
  /** The latest screenshot, a PNG in base64. */
  deviceImage: string;
  deviceInfo: MobileDeviceDetails | undefined;
  pageSource: PageSourceElementsMap | undefined;
  /** The person picks an element: each gets a box. */
  drawHighlightBox: boolean;
  highlightType: OverlayHighlightType;
  showsOutOfBounds: boolean;
  /** The element that a form is about. */
  selectedElement: PageSourceElement | undefined;
  /** What words describe, where the service has found it. */
  foundArea: ScreenArea | undefined;
  /** What a line that the pointer draws means. */
  gestureDragMode: 'scroll' | 'box' | 'none';
  disableInteractions: boolean;
  recordingEventHandlers: RecordingEventHandlers;
  textEnterActive: boolean;
  /** The device's keyboard is up. */
  keyboardOverlay: MobileKeyboardState | undefined;
  windowSize: Size | undefined;
  /** Covers the screen while the device is busy. */
  overlay: StepInfoCaptureEntry | undefined;
  onDismissOverlay: (overlay: StepInfoCaptureEntry) => void;
}
