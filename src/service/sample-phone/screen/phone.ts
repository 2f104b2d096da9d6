import { keyboard } from './keyboard.ts';
import { view } from './view.ts';

/** One screen of an app. It is made once, and stays as it was left when another one comes over it. */
export type Screen = HTMLElement;

export interface App {
  /** By which the automation server and links know it. */
  id: string;
  name: string;
  icon: SVGElement;
  /** The first screen after a start. */
  open(phone: Phone): Screen;
  /** The screen that a link leads to, where there is one. */
  follow?(phone: Phone, link: URL): Screen | undefined;
}

const launcherId = 'com.example.launcher';

/** The phone as its user knows it: a home screen, apps with their screens one over the other, and a keyboard. */
export class Phone {
  /** Grows whenever the screen may look different. */
  version = 0;
  /** Taps that have reached what lies under the finger. */
  taps = 0;
  private readonly running = new Map<string, Screen[]>();
  private readonly installed: Map<string, App>;
  private foreground: App | undefined;

  constructor(
    private readonly place: HTMLElement,
    private readonly apps: readonly App[],
  ) {
    this.installed = new Map(apps.map(app => [app.id, app]));
    this.watch();
    this.draw();
  }

  get currentPackage(): string {
    return this.foreground?.id ?? launcherId;
  }

  goHome(): void {
    this.foreground = undefined;
    this.draw();
  }

  /** Brings the app back as it was left, or starts it. */
  activate(id: string): boolean {
    const app = this.installed.get(id);
    if (!app) return false;
    this.foreground = app;
    if (!this.running.has(id)) this.running.set(id, [app.open(this)]);
    this.draw();
    return true;
  }

  /** False: it did not run. */
  terminate(id: string): boolean {
    const wasRunning = this.running.delete(id);
    if (this.foreground?.id === id) this.goHome();
    return wasRunning;
  }

  install(id: string): boolean {
    const app = this.apps.find(candidate => candidate.id === id);
    if (app) this.installed.set(id, app);
    this.draw();
    return app !== undefined;
  }

  remove(id: string): boolean {
    this.terminate(id);
    const wasInstalled = this.installed.delete(id);
    this.draw();
    return wasInstalled;
  }

  /** With `appId`, no other app may open it. */
  openLink(address: string, appId?: string): boolean {
    const link = new URL(address);
    for (const app of this.installed.values()) {
      const screen = appId && app.id !== appId ? undefined : app.follow?.(this, link);
      if (!screen) continue;
      this.activate(app.id);
      this.show(screen);
      return true;
    }
    return false;
  }

  show(screen: Screen): void {
    this.screens.push(screen);
    this.draw();
  }

  /** From this screen on, "back" leaves the app. */
  startOver(screen: Screen): void {
    this.screens.splice(0, Number.POSITIVE_INFINITY, screen);
    this.draw();
  }

  back(): void {
    if (keyboard.isShown) {
      keyboard.hide();
      return;
    }
    if (this.screens.length > 1) {
      this.screens.pop();
      this.draw();
    } else this.goHome();
  }

  /** The pages on the screen say when they look different, and when they were tapped. */
  private watch(): void {
    addEventListener('message', ({ data }) => {
      if (data === 'changed') this.version++;
      else if (data === 'tapped') this.taps++;
    });
  }

  private get screens(): Screen[] {
    return this.running.get(this.currentPackage) ?? [];
  }

  private draw(): void {
    keyboard.hide();
    const shown = this.screens.at(-1) ?? this.homeScreen();
    if (shown.isConnected) return;
    const scrolled = [...this.place.querySelectorAll<HTMLElement>('.scroll')];
    for (const list of scrolled) list.dataset.top = String(list.scrollTop);
    this.place.replaceChildren(shown);
    for (const list of shown.querySelectorAll<HTMLElement>('.scroll')) {
      list.scrollTop = Number(list.dataset.top ?? 0);
    }
  }

  private homeScreen(): Screen {
    const icons = [...this.installed.values()].map(({ id, name, icon }) =>
      view('button', { class: 'launch', click: () => this.activate(id) }, icon.cloneNode(true), name),
    );
    return view('main', { class: 'home' }, ...icons);
  }
}
