import type { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import type { chosenFiles } from './chosen-files.ts';
import type { sendPending } from './records/record-message.ts';

/** Where a frame stands in the test browser. */
export interface FrameIdentity {
  /** 0 for a page's root frame. */
  frameId: string | number;
  /** "initial" for the first page of a session. */
  pageId: string;
}

declare global {
  interface WindowEventMap {
    /** The page's own world tells of a window that only the browser can answer. */
    'vorn-file-window': Event;
  }

  interface Window {
    /** Written by the main process: with the script, or as soon as it knows the frame. */
    __vornFrameInfo?: FrameIdentity;
    __vornIsWalkthrough?: boolean;
    /** Of the page that shows guided tours; only its messages are passed on. */
    __vornWalkthroughOrigin?: string;
    /** The elements of the document, open shadow roots included, that a selector names. */
    vornShadowDOMQuerySelectorAll?: (selector: string) => Element[];

    /** The main process reaches the frame through it. */
    __vorn?: {
      CoreTrainerApis: typeof CoreTrainerApis;
      chosenFiles: typeof chosenFiles;
      sendPending: typeof sendPending;
    };
    /** The frame belongs to a session. */
    __vornInit?: boolean;
    /** The messages of the guide's page are passed on. */
    __vornWalkthroughConfigured?: boolean;
  }
}
