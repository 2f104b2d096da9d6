import type { OtherName } from '../../find/selectors/index.ts';
import { capitalized, type MobileElementSelector, type Phrase, say } from '../../model/page/index.ts';
import type { PageSourceElement } from '../../model/page/page-source.ts';
import { StepFailure } from '../step-failure.ts';
import type { DeviceElement, Driver, Rectangle } from './contract.ts';

/** How a text gets into a field; some keyboards and some apps want it their own way. */
export type TypingMode = 'text' | 'characters' | 'keyboard' | 'value';

/** What a step has found on the screen: an element of the app, or one of a page inside it. */
export interface ScreenTarget {
  /** "the element with text "Save"". */
  phrase: Phrase;
  /** What the element is now, where it has changed since it was recorded. */
  healed?: MobileElementSelector | undefined;
  /** The element itself is as it was, and something else stands beside it. */
  otherName?: OtherName | undefined;
  /** What has to be said beside the tick. */
  remark?: Phrase;
  /** In the device's unit. */
  rectangle: Rectangle;
  /** One of its attributes now; nothing where it has none of that name. */
  read(attribute: string): Promise<unknown>;
  enter(text: string, mode: TypingMode, clearFirst: boolean): Promise<void>;
  isSecret: boolean;
}

const gone = (phrase: Phrase) =>
  new StepFailure(say`${capitalized(phrase)} disappeared from the screen before it could be used.`);

/** An element of the page source. */
export function sourceTarget(
  element: PageSourceElement,
  phrase: Phrase,
  driver: Driver,
  healed?: MobileElementSelector,
): ScreenTarget {
  const { x, y, width, height, xpath } = element;
  const isSecret = String(element.password) === 'true' || element.type === 'XCUIElementTypeSecureTextField';
  return {
    phrase,
    healed,
    isSecret,
    rectangle: { x, y, width, height },
    read: async attribute => element[attribute],
    async enter(text, mode, clearFirst) {
      const handle = await driver.findElement('xpath', xpath);
      if (!handle) throw gone(phrase);
      await enterText(driver, handle, text, mode, clearFirst);
    },
  };
}

/** An element that the server has found by the user's own query. */
export async function handleTarget(
  handle: DeviceElement,
  phrase: Phrase,
  driver: Driver,
): Promise<ScreenTarget> {
  return {
    phrase,
    isSecret: (await handle.getAttribute('password').catch(() => null)) === 'true',
    rectangle: await handle.getRect(),
    read: async attribute => (await handle.getAttribute(attribute)) ?? undefined,
    enter: (text, mode, clearFirst) => enterText(driver, handle, text, mode, clearFirst),
  };
}

async function enterText(
  driver: Driver,
  handle: DeviceElement,
  text: string,
  mode: TypingMode,
  clearFirst: boolean,
): Promise<void> {
  if (clearFirst) await handle.clear();
  switch (mode) {
    case 'text':
      return handle.sendKeys(text);
    case 'characters':
      for (const character of text) await handle.sendKeys(character);
      return;
    case 'keyboard':
      await handle.click();
      return driver.typeKeys(text);
    case 'value':
      if (!clearFirst) await handle.clear();
      await handle.sendKeys(text);
  }
}
