import type { SelectorPrototypeField } from './selectors/attribute-keys.ts';
import type { AppStateAttribute, OtherAttribute } from './selectors/types.ts';

/** The recorder's listeners; each name stands for its number and each number for its name. */
enum RecordedEventListener {
  'accessibility-check',
  'assert-cookie',
  'assert-email',
  'assert-variable',
  'await-tab',
  'await-uploads',
  'clear-cookies',
  click,
  click_hold,
  conditional_else,
  conditional_end,
  'double-click',
  download,
  'download-pdf',
  echo,
  'end-flow',
  'evaluate-js-snippet',
  hover,
  input,
  keypress,
  location,
  'mouse-select',
  navigation,
  'open-email',
  release,
  'remove-cookie',
  'send-http-request',
  'set-cookie',
  'set-files',
  'set-variable',
  'start-flow',
  'switch-context-to',
  'synthetic-click',
  url,
  'visit-url',
  viewport,
  wait,
}

export type RecordedEventListenerName = keyof typeof RecordedEventListener;

/** The fields that only later readers of the record add. */
type AddedLater =
  | 'url'
  | 'title'
  | 'uuid'
  | 'xPath'
  | 'cssQuery'
  | 'boundingX'
  | 'boundingY'
  | 'boundingHeight'
  | 'boundingWidth'
  | 'inputValue';

/** What a page tells about one captured event: the action and the element that it was aimed at. */
export interface BaseEventMessage
  extends Partial<Record<Exclude<SelectorPrototypeField, AddedLater>, string>> {
  /** "record" for captured events. */
  action: string;
  /** A name of `RecordedEventListener`, or "right-click". */
  listener: string;
  xPath?: string | null;
  context?: unknown;
  /** A number for list items, progress bars and meters. */
  inputValue?: string | number;
  text: string;
  visible: string;
  clickable: string;
  appState?: AppStateAttribute[];
  /** Only for an element with one to three of them. */
  otherAttributes?: OtherAttribute[];
}
