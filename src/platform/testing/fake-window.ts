import type { ChannelArguments } from '../bridge-transport.ts';
import type {
  CloseRequest,
  DesktopView,
  DesktopWindow,
  Off,
  Rect,
  Size,
  WindowEvent,
  WindowOptions,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import { type FakePage, listenersOf } from './fake-page.ts';

export class FakeView implements DesktopView {
  readonly page: FakePage;
  bounds: Rect = { x: 0, y: 0, width: 0, height: 0 };
  isDestroyed = false;

  constructor(page: FakePage) {
    this.page = page;
  }
  setBounds(bounds: Rect): void {
    this.bounds = bounds;
  }
  destroy(): void {
    this.isDestroyed = true;
  }
}

export class FakeWindow implements DesktopWindow {
  readonly id: number;
  readonly page: FakePage;
  readonly options: WindowOptions;
  readonly views: FakeView[] = [];
  /** What was set last through the setters that have no getter. */
  readonly settings: Record<string, unknown> = {};
  private readonly events = new Map<string, Listeners<ChannelArguments>>();
  private readonly closeRequests = new Listeners<[CloseRequest]>();
  private readonly release: (window: FakeWindow) => void;
  private bounds: Rect;
  private text: string;
  private state = { destroyed: false, visible: true, focused: false };

  constructor(id: number, page: FakePage, options: WindowOptions, release: (window: FakeWindow) => void) {
    this.id = id;
    this.page = page;
    this.options = options;
    this.release = release;
    this.text = options.title;
    this.bounds = { x: options.x ?? 0, y: options.y ?? 0, width: options.width, height: options.height };
    this.state.visible = options.show !== false;
  }

  get title(): string {
    return this.text;
  }
  set title(title: string) {
    this.text = title;
    this.raise('title');
  }
  show(): void {
    this.state.visible = true;
    this.raise('show');
  }
  focus(): void {
    this.state.focused = true;
    this.raise('focus');
  }
  close(isQuitting = false): void {
    let prevented = false;
    this.closeRequests.emit({
      isQuitting,
      preventDefault: () => {
        prevented = true;
      },
    });
    if (!prevented) this.destroy();
  }
  destroy(): void {
    if (this.state.destroyed) return;
    this.state = { destroyed: true, visible: false, focused: false };
    this.release(this);
    this.raise('closed');
  }
  onCloseRequest(listener: (event: CloseRequest) => void): Off {
    return this.closeRequests.add(listener);
  }
  isDestroyed(): boolean {
    return this.state.destroyed;
  }
  isVisible(): boolean {
    return this.state.visible;
  }
  isFocused(): boolean {
    return this.state.focused;
  }
  outerSize(): Size {
    return { width: this.bounds.width, height: this.bounds.height };
  }
  contentSize(): Size {
    return this.outerSize();
  }
  getBounds(): Rect {
    return { ...this.bounds };
  }
  setBounds(bounds: Partial<Rect>): void {
    this.bounds = { ...this.bounds, ...bounds };
    if (bounds.width !== undefined || bounds.height !== undefined) this.raise('resize');
  }
  setAlwaysOnTop(value: boolean): void {
    this.settings.alwaysOnTop = value;
  }
  setParent(parent: DesktopWindow | null): void {
    this.settings.parent = parent;
  }
  waitFor(question: DesktopWindow): void {
    this.settings.waitsFor = question;
    question.on('closed', () => {
      this.settings.waitsFor = undefined;
    });
  }
  setAspectRatio(ratio: number): void {
    this.settings.aspectRatio = ratio;
  }
  setFullScreenable(value: boolean): void {
    this.settings.fullScreenable = value;
  }
  setMaximizable(value: boolean): void {
    this.settings.maximizable = value;
  }
  addView(view: DesktopView): void {
    this.removeView(view);
    this.views.push(view as FakeView);
  }
  removeView(view: DesktopView): void {
    const at = this.views.indexOf(view as FakeView);
    if (at >= 0) this.views.splice(at, 1);
  }
  on(event: WindowEvent, listener: () => void): Off {
    return listenersOf(this.events, event).add(listener);
  }
  raise(event: WindowEvent): void {
    this.events.get(event)?.emit();
  }
}
