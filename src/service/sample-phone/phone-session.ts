import { randomUUID } from 'node:crypto';
import type { ElementHandle, Frame } from 'puppeteer-core';
import { extensionAnswers } from './extension-answers.ts';
import { ProtocolError } from './protocol-error.ts';
import { type Point, pixelRatio, type SamplePhone, sampleApp, statusBarHeight } from './sample-phone.ts';
import type { PhoneControl } from './screen/main.ts';

declare const control: PhoneControl;

export type PhoneElement = ElementHandle<Element>;

const elementKey = 'element-6066-11e4-a52e-4f735466cecf';
export const nativeContext = 'NATIVE_APP';

/** The locators of the protocol as XPath. */
const locators: Record<string, (value: string) => string> = {
  xpath: value => value,
  'class name': value => `//*[@class=${quoted(value)}]`,
  'accessibility id': value => `//*[@content-desc=${quoted(value)}]`,
  id: value => `//*[@resource-id=${quoted(value.includes(':id/') ? value : `${sampleApp}:id/${value}`)}]`,
};

const quoted = (text: string): string => {
  if (!text.includes('"')) return `"${text}"`;
  return `concat("${text.replaceAll('"', `", '"', "`)}")`;
};

/** What one client does with the phone, from "new session" to its end. */
export class PhoneSession {
  readonly id = randomUUID();
  context = nativeContext;
  private readonly elements = new Map<string, PhoneElement>();

  constructor(readonly phone: SamplePhone) {}

  get capabilities(): object {
    const { width, height } = this.phone.size;
    return {
      platformName: 'Android',
      automationName: 'UiAutomator2',
      deviceName: 'Sample phone',
      platformVersion: '14',
      deviceApiLevel: 34,
      appPackage: sampleApp,
      deviceScreenSize: `${width}x${height}`,
      pixelRatio,
      statBarHeight: statusBarHeight,
      viewportRect: { left: 0, top: statusBarHeight, width, height: height - statusBarHeight },
    };
  }

  async find(using: string, value: string): Promise<object[]> {
    const locator = locators[using];
    if (!locator)
      throw new ProtocolError('invalid argument', `The sample phone does not find by "${using}".`);
    const found = await this.phone.page
      .evaluateHandle(xpath => control.tree().find(xpath), locator(value))
      .catch(() => {
        throw new ProtocolError('invalid argument', `This is no XPath: ${value}`);
      });
    const elements = [...(await found.getProperties()).values()].flatMap(
      handle => (handle.asElement() as PhoneElement | null) ?? [],
    );
    await found.dispose();
    return elements.map(element => this.refer(element));
  }

  async activeElement(): Promise<object> {
    const handle = await this.phone.page.evaluateHandle(() => {
      const { activeElement } = document;
      return activeElement === document.body ? null : activeElement;
    });
    const element = handle.asElement() as PhoneElement | null;
    if (!element) throw new ProtocolError('no such element', 'Nothing has the focus.');
    return this.refer(element);
  }

  async element(id: string): Promise<PhoneElement> {
    const element = this.elements.get(id);
    if (!element) throw new ProtocolError('no such element', 'There is no such element.');
    const isThere = await element.evaluate(node => node.isConnected).catch(() => false);
    if (!isThere)
      throw new ProtocolError('stale element reference', 'The element is not on the screen any more.');
    return element;
  }

  /** As the page source has it now; null where it has not. */
  attribute(element: PhoneElement, name: string): Promise<string | null> {
    const attribute = name === 'className' ? 'class' : name;
    return element.evaluate((node, wanted) => {
      const top = window.top as typeof window & { control: PhoneControl };
      return top.control.tree().nodeOf(node)?.getAttribute(wanted) ?? null;
    }, attribute);
  }

  async rectangle(element: PhoneElement) {
    const bounds = (await this.attribute(element, 'bounds'))?.match(/\d+/g)?.map(Number);
    if (!bounds)
      throw new ProtocolError('stale element reference', 'The element is not on the screen any more.');
    const [left, top, right, bottom] = bounds as [number, number, number, number];
    return { x: left, y: top, width: right - left, height: bottom - top };
  }

  async center(element: PhoneElement): Promise<Point> {
    const { x, y, width, height } = await this.rectangle(element);
    return { x: x + width / 2, y: y + height / 2 };
  }

  /** By the names of their contexts. */
  async webViews(): Promise<Map<string, Frame>> {
    const frames = this.phone.page.mainFrame().childFrames();
    return new Map(frames.map((frame, at) => [`WEBVIEW_${sampleApp}${at ? `_${at}` : ''}`, frame]));
  }

  async run(script: string, args: unknown[]): Promise<unknown> {
    const extension = extensionAnswers[script];
    if (extension) return extension(this.phone, (args[0] ?? {}) as Record<string, unknown>);
    if (script.startsWith('mobile:'))
      throw new ProtocolError('unknown command', `Unknown extension: ${script}`);
    const frame = (await this.webViews()).get(this.context);
    if (!frame) throw new ProtocolError('unknown command', 'Scripts run in the page of a web view only.');
    return frame
      .evaluate((code, given) => new Function(code).apply(null, given as never), script, args)
      .catch(error => {
        throw new ProtocolError('javascript error', error.message);
      });
  }

  private refer(element: PhoneElement): object {
    const id = randomUUID();
    this.elements.set(id, element);
    return { [elementKey]: id };
  }
}
