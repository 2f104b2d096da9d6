import type {
  ActiveElement,
  DeviceElement,
  Driver,
  LocatorStrategy,
  Rectangle,
  Size,
  Touch,
} from './contract.ts';
import { type Method, type ServerConnection, ServerError } from './server-connection.ts';

/** The member under which the protocol names an element. */
const elementKey = 'element-6066-11e4-a52e-4f735466cecf';
type ElementReference = ActiveElement & { [elementKey]: string };

/** One session on an automation server. */
export class WebDriver implements Driver {
  constructor(
    private readonly server: ServerConnection,
    private readonly sessionId: string,
    private readonly isIos: boolean,
    private readonly signal?: AbortSignal,
  ) {}

  during = (signal: AbortSignal): Driver => new WebDriver(this.server, this.sessionId, this.isIos, signal);

  takeScreenshot = () => this.ask<string>('/screenshot');
  getPageSource = () => this.ask<string>('/source');
  isKeyboardShown = () => this.execute('mobile: isKeyboardShown') as Promise<boolean>;
  getCurrentPackage = () => this.execute('mobile: getCurrentPackage') as Promise<string>;
  getOrientation = () => this.ask<string>('/orientation');
  getWindowSize = async (): Promise<Size> => {
    const { width, height } = await this.ask<Rectangle>('/window/rect');
    return { width, height };
  };

  hideKeyboard = () => this.tell('/execute/sync', { script: 'mobile: hideKeyboard', args: [] });
  setOrientation = (orientation: string) => this.tell('/orientation', { orientation });
  back = () => this.tell('/back');

  async getActiveElement(): Promise<ActiveElement> {
    const reference = await this.ask<ElementReference>('/element/active');
    const element = this.element(reference);
    // Servers can be told to send attributes along; else each is asked for.
    const type = reference.type ?? (await element.getAttribute(this.isIos ? 'type' : 'class'));
    const password =
      reference['attribute/password'] ?? (this.isIos ? undefined : await element.getAttribute('password'));
    return { ...(type && { type }), ...(password != null && { 'attribute/password': password }) };
  }

  async findElement(using: LocatorStrategy, value: string): Promise<DeviceElement | undefined> {
    try {
      return this.element(await this.call<ElementReference>('POST', '/element', { using, value }));
    } catch (error) {
      if (error instanceof ServerError && error.kind === 'no such element') return undefined;
      throw error;
    }
  }

  async findElements(using: LocatorStrategy, value: string): Promise<DeviceElement[]> {
    const references = await this.call<ElementReference[]>('POST', '/elements', { using, value });
    return references.map(reference => this.element(reference));
  }

  execute<Answer>(command: string, options?: object): Promise<Answer> {
    return this.runInPage(command, ...(options ? [options] : []));
  }

  runInPage<Result>(script: string, ...args: unknown[]): Promise<Result> {
    return this.call('POST', '/execute/sync', { script, args });
  }

  async touch({ points: [first, ...others], holdMs = 50, moveMs = 400, restMs = 0 }: Touch): Promise<void> {
    if (!first) return;
    const place = ({ x, y }: { x: number; y: number }, duration: number) => ({
      type: 'pointerMove',
      duration: Math.round(duration),
      x: Math.round(x),
      y: Math.round(y),
      origin: 'viewport',
    });
    const actions = [
      place(first, 0),
      { type: 'pointerDown', button: 0 },
      { type: 'pause', duration: holdMs },
      ...others.map(point => place(point, moveMs / others.length)),
      ...(restMs ? [{ type: 'pause', duration: restMs }] : []),
      { type: 'pointerUp', button: 0 },
    ];
    const finger = { type: 'pointer', id: 'finger', parameters: { pointerType: 'touch' }, actions };
    await this.tell('/actions', { actions: [finger] });
  }

  async typeKeys(text: string): Promise<void> {
    const actions = [...text].flatMap(value => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ]);
    await this.tell('/actions', { actions: [{ type: 'key', id: 'keyboard', actions }] });
  }

  async pushFile(remotePath: string, payload: string): Promise<void> {
    await this.execute('mobile: pushFile', { remotePath, payload });
  }

  getContexts = () => this.ask<string[]>('/contexts');
  switchContext = (name: string) => this.tell('/context', { name });

  private element(reference: ElementReference): DeviceElement {
    const id = reference[elementKey];
    const path = `/element/${encodeURIComponent(id)}`;
    return {
      id,
      getRect: () => this.ask<Rectangle>(`${path}/rect`),
      getAttribute: name => this.ask<string | null>(`${path}/attribute/${encodeURIComponent(name)}`),
      click: () => this.tell(`${path}/click`),
      clear: () => this.tell(`${path}/clear`),
      sendKeys: text => this.tell(`${path}/value`, { text }),
    };
  }

  private ask = <Value>(path: string) => this.call<Value>('GET', path);
  private async tell(path: string, body?: object): Promise<void> {
    await this.call('POST', path, body);
  }
  private call<Value>(method: Method, path: string, body?: object): Promise<Value> {
    return this.server.call(method, `/session/${this.sessionId}${path}`, body, this.signal);
  }
}
