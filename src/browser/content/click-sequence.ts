import { isTextField, membersOf } from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { controls, placeInBox } from './press-place.ts';
import {
  beforeEachRecord,
  type RecordMessage,
  sendAtOnce,
  sendRecordMessage,
} from './records/record-message.ts';

/** As systems count two clicks as a double click. */
const doubleClickMs = 500;

/** Further clicks select words there, and what is written in their place is recorded as a whole. */
const isWritable = (element: Element) => isTextField(element) && !(element as HTMLInputElement).readOnly;

/** The first click may have brought it to the front, drawn it anew or laid the frame of a selection over it. */
function isSameThing(pressed: Element, before: Element | undefined): boolean {
  if (pressed === before || !before) return pressed === before;
  const [words, known] = [pressed, before].map(each => membersOf(each).textContent?.trim());
  return (!words || words === known) && !membersOf(pressed).closest(controls);
}

/** Makes one step of clicks that follow each other quickly on one element. */
export class ClickSequence {
  /** The last recorded click, which may become the first half of a double click. */
  private first: RecordMessage | undefined;
  private pressed: Element | undefined;
  /** Waits for the browser's word on whether it was the second half. */
  private second: RecordMessage | undefined;
  private isInEditor = false;
  /** In an editor, where a third click selects more than the word. */
  private double: RecordMessage | undefined;
  private isDoubleSent = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** How many the browser counts with the present one: systems let people take their time. */
  private count = 0;

  constructor() {
    beforeEachRecord(() => this.sendDouble());
  }

  end(): void {
    this.first = undefined;
  }

  /** With the press; 0 where the page keeps the browser's mouse events from coming. */
  setCount(count: number): void {
    this.count = count;
  }

  /** The click may be the second half of a double click, or a third one. */
  continuesWith(message: RecordMessage, target: Element): boolean {
    return [this.first, this.double].some(last => this.follows(message, target, last));
  }

  private follows(message: RecordMessage, target: Element, last: RecordMessage | undefined): boolean {
    if (!last) return false;
    const isInPlace = last.xPath === message.xPath;
    if (this.count) return this.count > 1 && (isInPlace || isSameThing(target, this.pressed));
    const { sourceEventTimeStamp = 0 } = message;
    return isInPlace && sourceEventTimeStamp - (last.sourceEventTimeStamp ?? 0) < doubleClickMs;
  }

  /** `pressedAt` counts where a double click selects one word of several. */
  add(message: RecordMessage, target: Element, pressedAt?: PressPlace): void {
    this.sendSecond();
    if (this.follows(message, target, this.double)) {
      const { double } = this;
      this.double = undefined;
      if (sendSelection(message, target)) return;
      this.double = double;
    }
    if (!this.follows(message, target, this.first)) {
      this.pressed = target;
      this.send(message);
      return;
    }
    if (isWritable(target)) {
      this.first = message;
      return;
    }
    const selectsWord = pressedAt && !message.place && isOneOfSeveral(String(getSelection()), target);
    this.second = selectsWord ? { ...message, place: pressedAt } : message;
    this.isInEditor = (target as HTMLElement).isContentEditable;
    // In case the page has taken the element away, and there is no click on it.
    setTimeout(() => this.sendSecond());
  }

  /** Without a click that tells, the press has counted. */
  sendSecond(count = this.count): void {
    const { first, second, isInEditor } = this;
    this.second = undefined;
    if (!second) return;
    if (!count || count % 2 || !first) {
      this.send(second);
      return;
    }
    this.first = undefined;
    // As it was before the page felt the first click, whose time stamp tells which step this one takes the place of.
    const { place = first.place } = second;
    const double = { ...first, ...(place && { place }), listener: 'double-click' };
    if (!isInEditor) {
      sendRecordMessage(double);
      return;
    }
    this.double = double;
    this.isDoubleSent = false;
    this.timer = setTimeout(() => this.sendDouble(), doubleClickMs);
  }

  /** A third click may still follow. */
  private sendDouble(): void {
    clearTimeout(this.timer);
    if (!this.double || this.isDoubleSent) return;
    this.isDoubleSent = true;
    sendAtOnce(this.double);
  }

  private send(message: RecordMessage): void {
    this.first = message;
    sendRecordMessage(message);
    this.double = undefined;
  }
}

const isOneOfSeveral = (word: string, { textContent }: Element): boolean =>
  word.trim() !== '' && textContent?.includes(word) === true && textContent.trim() !== word.trim();

/** A third click selects the whole paragraph. No step clicks three times, but the pointer can go over the text. */
function sendSelection(message: RecordMessage, target: Element): boolean {
  const selection = getSelection();
  if (!selection?.rangeCount || selection.isCollapsed) return false;
  const lines = [...selection.getRangeAt(0).getClientRects()].filter(({ width }) => width > 0);
  const [start, end] = [lines[0], lines.at(-1)];
  if (!start || !end) return false;
  const box = target.getBoundingClientRect();
  const placeAt = (clientX: number, { top, height }: DOMRect) =>
    placeInBox(box, { clientX, clientY: top + height / 2 });
  sendRecordMessage({
    ...message,
    listener: 'click_hold',
    isHtml5: false,
    place: placeAt(start.left, start),
  });
  sendRecordMessage({ ...message, listener: 'release', isHtml5: false, place: placeAt(end.right, end) });
  return true;
}
