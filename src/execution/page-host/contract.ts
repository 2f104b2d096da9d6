import type {
  Caret,
  DragOutcome,
  DragRepeat,
  ElementSelector,
  Phrase,
  PressPlace,
  PrimarySelectors,
} from '../../model/page/index.ts';
import type { SelectOptions } from '../../model/steps/script/index.ts';
import type { FindAnswer, FindInFrame, FindRequest } from '../find-host/contract.ts';

/**
 * What a step does inside a frame. Elements are called by the key under which the host keeps them: they cannot leave
 * the page. All arguments and answers are what JSON can hold.
 */
export interface FrameHost extends FindInFrame {
  /** What is to be read of the element comes with the answer: nobody has to ask twice. */
  find(request: FindRequest & { read?: ValueSource }): Promise<FindAnswer & { read?: ReadAnswer }>;
  /** Finds by the user's own query. Waits until something matches, and answers with nothing when nothing does. */
  query(request: QueryRequest): Promise<QueryAnswer>;
  /** Where the pointer has to be for the recorded element to show; nothing when it shows, or is not there at all. */
  placeToShow(selector: ElementSelector): Point | undefined;
  /** Whether the recorded element stands where it stood, and shows. */
  isShown(selector: ElementSelector): boolean;
  /** Whether it lies over the page, and not in its flow. */
  isFloating(key: string): boolean;
  /** Whether a long list, scrolled, has come to hold an element with the text of the recorded one. */
  scrollToRecorded(selector: ElementSelector, timeoutMs: number): Promise<boolean | undefined>;
  /** Waits until the element can be acted on, scrolling no further than needed. */
  makeReady(key: string, request: ReadyRequest): Promise<ReadyAnswer>;
  /** The element's middle, or the point of the window that is nearest to it; nothing when it has no place. */
  middleOf(key: string, place?: PressPlace | null): Point | undefined;
  /** Whether a pointer at that point is on the element. */
  isReached(key: string, at: Point): boolean;
  /** Called on the element that holds a frame, with a place inside that frame. */
  placeInOwner(
    owner: HTMLElement,
    inside: Point,
    mustBeFree: boolean,
  ): Promise<Point | { problem: ReadyProblem; by?: Phrase }>;
  /**
   * While the button is down: what the press has brought up may come in over the element, and would get the release. And
   * pages that let things be dragged listen for the release only once they have drawn the press.
   */
  letPassBy(): Promise<void>;
  /** Whether the press that came after `makeReady` reached the element. */
  pressed(key: string): PressAnswer;
  /** Puts the caret into the element and selects what it holds. */
  /** `place`: where somebody has taken hold of a slider. */
  beginTyping(key: string, place?: PressPlace): Promise<TypingAnswer>;
  /** Where the handle of a slider has that value. */
  placeOfValue(key: string, value: string): Point | undefined;
  /** Selects only what is not there yet in a field of several lines; gives what has to be written in its place. */
  selectChanged(key: string, text: string): string;
  /** Gives the next key that pastes something this text, in place of what the clipboard holds. */
  pasteWithKey(text: string): void;
  /** Whether the page takes it as pasted, and does with it what it likes. */
  paste(key: string, text: string): boolean;
  /** How many letters of the text need no key any more: fields with a fixed form write its signs themselves. */
  writtenSoFar(key: string, text: string): number;
  /** What a field has made of what was typed since then; nothing where it has had its part of it. */
  refusedText(key: string, typed: string): Refusal | undefined;
  /** Whether the cell has become a field with something in it. */
  isCellWritten(key: string): boolean;
  /** For fields that have a picker in place of a text, such as dates and colours. False: it can't have that value. */
  setValue(key: string, value: string, isPressed?: boolean): boolean;
  /** Whether it is an editor. */
  focus(key: string): Promise<boolean>;
  /**
   * Lets the page put the caret of the editor with the keyboard where it was when a step was recorded, and puts it there
   * where nothing else does. False: it does not stay there.
   */
  bringCaret(caret: Caret, longestMs: number): Promise<boolean>;
  /** The open dialog that keeps the keyboard from the element. */
  dialogOver(key: string): Phrase | undefined;
  /** Nothing where it has left the page. */
  hasKeyboard(key: string): boolean;
  /** The editor that has the keyboard now, if it is another than this one and of the recorded make. */
  nextEditor(key: string, recorded: ElementSelector): string | undefined;
  /** Whether what has the keyboard offers entries while somebody writes in it. */
  suggests(key: string, pressed: string): boolean;
  /** Until the page shows something more. */
  awaitElements(longestMs: number): Promise<void>;
  /** For keys that are for the page itself: until something fills its window, and stands there. */
  awaitLayer(key: string, longestMs: number): Promise<void>;
  /** Until the page has taken the text out of the field with the keyboard. */
  awaitEmptied(longestMs: number): Promise<void>;
  /** Whether a letter is written where the keyboard is, once an editor has had the time to draw it. */
  takesLetter(): Promise<boolean>;
  drawn(): Promise<void>;
  /** The page shows that more is to come. */
  isLoading(): boolean;
  /** The page has drawn what came of a key on the element: the caret has moved, a list has opened, the next picture stands. */
  hearKey(key: string): Promise<void>;
  /** Where somebody would let go of what is held; nothing where that place is not to be seen together with it. */
  pointBeside(
    key: string,
    place: PressPlace | undefined,
    heldKey: string,
    heldPlace: PressPlace | undefined,
  ): Point | undefined;
  /** How far everything around the element is scrolled. */
  scrolledAround(key: string): Point;
  /** Before a drag, to learn what changes by itself. */
  watchPage(key: string): void;
  /** Whether it is about a drawing, and one that the page can't read: nothing but its looks tell what becomes of it. */
  watchDrag(key: string): { isDrawn: boolean; isUnreadable: boolean };
  /** With the button still down: whether the page has taken along what is dragged. `targetKey`: what it will lie on. */
  hasFollowedDrag(at: Point, targetKey?: string): boolean;
  /** For what the page waits for since the last press: a person takes longer than a replay. */
  letTimePass(): void;
  /** Whether the page has answered the drag that was watched, by any change at all. */
  hasAnsweredDrag(): Promise<boolean>;
  /** Whether the last drag has led to what it did when it was recorded. Pages may take a moment for it. */
  compareDrag(recorded: DragOutcome, longestMs: number): Promise<DragRepeat>;
  /** The page has answered the pointer: what it moves has arrived. */
  rest(longestMs?: number): Promise<void>;
  /** The same, and whether something else lies at that point since then. */
  makesRoom(at: Point): Promise<boolean>;
  /** For what lies around a list and answers the press that opens it. */
  pressList(key: string): void;
  /** Gives the text of the chosen option. */
  choose(key: string, options: SelectOptions, type: 'exact' | 'any'): ChoiceAnswer;
  read(key: string, source: ValueSource): ReadAnswer;
  /** The element in the words of a step's sentence. */
  describe(key: string): Phrase;
  /** A file input that the element is, holds or stands for, under a key of its own. */
  fileInput(key: string): Promise<string | undefined>;
  /** What is dragged so rests there until the element opens. `heldAt`: where it was taken hold of. */
  restOnTheWay(sourceKey: string, key: string, heldAt?: PressPlace | null): Promise<void>;
  /** Plays a drag with the page's own drag events, for pages that take no other. False: nothing can be dropped there. */
  simulateDrag(
    sourceKey: string,
    targetKey: string,
    place?: PressPlace | null,
    heldAt?: PressPlace | null,
  ): Promise<boolean>;
  /** The same in three parts, of which the second is for the frame that it ends in. */
  dragAway(sourceKey: string, heldAt?: PressPlace | null): Promise<DragData>;
  dropFromOutside(targetKey: string, data: DragData, place?: PressPlace | null): Promise<boolean>;
  endDrag(sourceKey: string): void;
  /** Marks the element for a moment. */
  mark(key: string): void;
}

export interface QueryRequest {
  selectors: PrimarySelectors;
  which: 'first' | 'last' | 'any' | 'all';
  timeoutMs: number;
}

export interface QueryAnswer {
  count: number;
  /** Of the element that is meant; absent when nothing matches. */
  key?: string;
}

export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  width: number;
  height: number;
}

export interface ReadyRequest {
  timeoutMs: number;
  /** `press`: it must receive what happens at its place. `place`: it is enough that it is to be seen there. */
  needs: 'press' | 'typing' | 'place';
  /** Where in the element; its middle when not given. */
  place?: PressPlace;
  /** The browser's own menu would stay open over the page: nobody is there to close it. */
  keepsMenuClosed?: boolean;
  /** Where it has to be scrolled to, it comes to the middle. */
  isDragged?: boolean;
  /** So long something may lie over the element before that is told: the pointer may change it. */
  coveredMs?: number;
  /** The page was to come to the front already, and nothing more can be done for that. */
  mayBeHidden?: boolean;
}

/** `background`: the browser hardly lets the pointer move on pages that nobody sees. */
export type ReadyProblem =
  'background' | 'gone' | 'hidden' | 'moving' | 'disabled' | 'readonly' | 'covered' | 'outside';

/** What a page has given a drag to take along, by its kind. */
export type DragData = Record<string, string>;

/** The point is one of the frame's own window. */
export type ReadyAnswer =
  | {
      point: Point;
      box: Box;
      /** The page may do something between the press and the release: open a list, take it along, or read the last field. */
      takesTime?: boolean;
      /** The page itself tells what was pressed in it, and what was a double click. */
      isDrawn?: boolean;
    }
  | {
      problem: ReadyProblem;
      /** What covers the element. */
      by?: Phrase;
      /** The element may lie under what it belongs to, and come up when the pointer is there. */
      comesUpAt?: Point;
    };

export interface PressAnswer {
  /** What was hit in place of the element; it has felt nothing of it. */
  missed?: Phrase;
  /** Nothing has hit the page at all. */
  isUnfelt?: boolean;
}

export interface TypingAnswer {
  /** `none`: the keyboard would write somewhere else, or nowhere. */
  kind: 'text' | 'lines' | 'editor' | 'picker' | 'cell' | 'other' | 'none';
  /** Nothing has to be removed. */
  isEmpty: boolean;
  /** So many letters and no more. */
  maxLength?: number;
  /** The handle of a slider, where somebody would take hold of it. */
  handle?: PressPlace;
}

export interface Refusal {
  /** Not a single letter was taken. */
  isWhole: boolean;
}

/** `gone`: the list has left the page. */
export type ChoiceAnswer = { text: string } | { problem: Phrase | 'gone' };

export interface ValueSource {
  /** `seen`: "true" or "false", whatever the name. */
  kind: 'attribute' | 'css' | 'text' | 'seen';
  name: string;
}

export interface ReadAnswer {
  /** Absent when the element has no such attribute. */
  value?: string;
  /** Only elements of other kinds can have it. */
  isForeign?: boolean;
  /** The text must not be shown. */
  isSecret?: boolean;
}
