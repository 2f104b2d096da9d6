import { randomUUID } from 'node:crypto';
import type { ElementHandle, Frame } from 'puppeteer-core';
import { answerExtension } from './extension-answers.ts';
import { findsBy } from './locators.ts';
import { ProtocolError } from './protocol-error.ts';
import { type Point, type SamplePhone, sampleApp, screenSize, statusBarHeight } from './sample-phone.ts';
import { systemVersions } from './sample-records.ts';
import type { PhoneControl } from './screen/main.ts';
import { pixelRatio } from './systems.ts';

declare const control: PhoneControl;

type PhoneElement = ElementHandle<Element>;

const elementKey = 'element-6066-11e4-a52e-4f735466cecf';
export const nativeContext = 'NATIVE_APP';

/** What one client does with the phone, from "new session" to its end. */
export class PhoneSession {
  readonly id = randomUUID();
  context = nativeContext;
  private readonly elements = new Map<string, PhoneElement>();

  constructor(readonly phone: SamplePhone) {}

  get capabilities(): object {
    const { system } = this.phone;
    const { width, height } = screenSize;
    const top = statusBarHeight * pixelRatio;
    const common = {
      deviceName: 'Sample phone',
      platformVersion: systemVersions[system],
      pixelRatio,
      statBarHeight: statusBarHeight * this.phone.scale,
      viewportRect: { left: 0, top, width, height: height - top },
    };
    return system === 'ios'
      ? { ...common, platformName: 'iOS', automationName: 'XCUITest', bundleId: sampleApp }
      : {
          ...common,
          platformName: 'Android',
          automationName: 'UiAutomator2',
          deviceApiLevel: 34,
          appPackage: sampleApp,
          deviceScreenSize: `${width}x${height}`,
        };
  }

  async find(using: string, value: string): Promise<object[]> {
    const locator = findsBy(this.phone.system, using, value);
    const found = await this.phone.page
      .evaluateHandle(xpath => control.tree().find(xpath), locator)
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
      return top.control.tree().widgetOf(node)?.node.getAttribute(wanted) ?? null;
    }, attribute);
  }

  async rectangle(element: PhoneElement) {
    const place = await element.evaluate(node => {
      const top = window.top as typeof window & { control: PhoneControl };
      return top.control.tree().widgetOf(node)?.place;
    });
    if (!place)
      throw new ProtocolError('stale element reference', 'The element is not on the screen any more.');
    const { left, top, right, bottom } = place;
    return { x: left, y: top, width: right - left, height: bottom - top };
  }

  async center(element: PhoneElement): Promise<Point> {
    const { x, y, width, height } = await this.rectangle(element);
    return { x: x + width / 2, y: y + height / 2 };
  }

  /** By the names of their contexts. */
  async webViews(): Promise<Map<string, Frame>> {
    const { page } = this.phone;
    const app = await page.evaluate(() => control.phone.currentPackage);
    const frames = page.mainFrame().childFrames();
    return new Map(frames.map((frame, at) => [`WEBVIEW_${app}${at ? `_${at}` : ''}`, frame]));
  }

  async run(script: string, args: unknown[]): Promise<unknown> {
    if (script.startsWith('mobile:')) {
      return answerExtension(this.phone, script, (args[0] ?? {}) as Record<string, unknown>);
    }
    const frame = (await this.webViews()).get(this.context);
    if (!frame) throw new ProtocolError('unknown command', 'Scripts run in the page of a web view only.');
    // As text: pages may forbid that texts become functions.
    return frame
      .evaluate(`(function () { ${script}\n}).apply(null, ${JSON.stringify(args)})`)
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
