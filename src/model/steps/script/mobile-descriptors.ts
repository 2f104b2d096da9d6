import type { FindOptions, MobileElementSelector, MobileFindDescriptor } from '../../page/index.ts';
import type { GeneratorDescriptor } from './descriptors.ts';
import type { ScrollDirection } from './vocabulary.ts';

/** What the record of every step of a mobile test may hold. */
export interface MobileStepDescriptor {
  id?: string;
  disabled?: boolean;
  description?: string;
}

export interface TapDescriptor extends MobileStepDescriptor {
  type?: 'tap' | 'long';
  /** The tapped point as fractions of the element's width and height. */
  coordinatesWithinElement?: ScreenPoint;
  find: MobileFindDescriptor;
}

export interface EnterTextDescriptor extends MobileStepDescriptor {
  /** A text, or the reference record of a variable. */
  text: string | { name: string; tokens: string[] };
  find: MobileFindDescriptor;
  clearExistingText?: boolean;
  sendCharByChar?: boolean;
  useNativeKeyboard?: boolean;
  useSetValue?: boolean;
  doNotRetry?: boolean;
}

/** A point as fractions of the screen or of an element, from 0 to 1. */
export interface ScreenPoint {
  xPercent: number;
  yPercent: number;
}

export interface Swipe {
  from: ScreenPoint;
  to: ScreenPoint;
}

export interface ScrollDeviceDescriptor extends MobileStepDescriptor {
  scrollType: 'scroll_device_screen';
  scrollDirection: ScrollDirection;
  coordinates?: Swipe;
}

export interface ScrollWithinElementDescriptor extends MobileStepDescriptor {
  scrollType: 'scroll_within_element';
  scrollDirection: ScrollDirection;
  find: MobileFindDescriptor;
  coordinates?: Swipe;
}

export interface ScrollToElementDescriptor extends MobileStepDescriptor {
  scrollType: 'scroll_to_element';
  scrollDirection: ScrollDirection;
  targetElementDescriptor: MobileFindDescriptor;
  maxScrollAttempts?: number;
  coordinates?: Swipe;
}

export type ScrollStepDescriptor =
  ScrollDeviceDescriptor | ScrollWithinElementDescriptor | ScrollToElementDescriptor;

export interface SetOrientationDescriptor extends MobileStepDescriptor {
  orientation: string;
}

export interface PushFileDescriptor extends MobileStepDescriptor {
  files: { file: { id: string; name?: string }; path: string }[];
}

export interface PackageDescriptor extends MobileStepDescriptor {
  packageName?: string;
}

export interface UninstallAppDescriptor extends MobileStepDescriptor {
  appId?: string;
}

export interface OpenLinkDescriptor extends MobileStepDescriptor {
  url: string;
  packageName?: string;
}

export interface CreateVariableMobileDescriptor extends MobileStepDescriptor {
  name: string;
  generator: GeneratorDescriptor;
  find?: {
    findType?: string;
    findTarget?: { selector: MobileElementSelector };
    findOptions?: FindOptions;
  };
}
