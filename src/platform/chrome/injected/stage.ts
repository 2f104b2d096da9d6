import type { Rect, Size } from '../../desktop.ts';
import type { WindowTools } from './overlay.ts';

/** What a window knows of itself; a window has no event for being moved or for losing the focus in a frame. */
export interface WindowState {
  bounds: Rect;
  content: Size;
  isFocused: boolean;
  isMinimized: boolean;
}

/** The window's own page: it holds the application's page and the views as frames. Runs in the page. */
export function openStage({ tell, hear }: WindowTools, look: string): void {
  const style = document.createElement('style');
  style.textContent = look;
  const stage = document.createElement('main');
  stage.id = 'stage';
  document.head.append(style);
  document.body.append(stage);
  const frameOf = (id: number) => document.getElementById(`page-${id}`) as HTMLIFrameElement | null;

  hear('add-frame', (id: number, data: string, allow: string, title: string) => {
    const frame = document.createElement('iframe');
    frame.id = `page-${id}`;
    frame.dataset.page = data;
    // The application's own page is what the window is called after. A title would show wherever the pointer rests.
    frame.ariaLabel = title || document.title;
    frame.allow = allow;
    frame.allowFullscreen = true;
    // All that pages do, but lead the window itself to another one.
    const actions = 'scripts same-origin forms popups popups-to-escape-sandbox downloads modals pointer-lock';
    frame.sandbox.add(...actions.split(' ').map(action => `allow-${action}`));
    stage.append(frame);
    // A window's keys are for the page that it shows. The frame's own `focus` would keep them from one pressed later.
    frame.addEventListener('load', () => {
      if (document.activeElement === document.body) frame.contentWindow?.focus();
    });
  });
  hear('remove-frame', (id: number) => frameOf(id)?.remove());
  // Held by its distance to every edge, a view follows the window before the application lays it out anew.
  hear('place-frame', (id: number, { x, y, width, height }: Rect) => {
    const frame = frameOf(id);
    if (!frame) return;
    Object.assign(frame.style, {
      left: `${x}px`,
      top: `${y}px`,
      width: `calc(100% - ${stage.clientWidth - width}px)`,
      height: `calc(100% - ${stage.clientHeight - height}px)`,
    });
  });
  hear('focus-frame', (id: number) => frameOf(id)?.focus());
  // A script gave a frame the focus; a click in one tells nothing here.
  stage.addEventListener('focusin', ({ target }) =>
    tell('frame-focus', Number((target as Element).id.slice(5))),
  );
  // What stands around the stage has its sizes from the root's letters.
  hear('zoom', (factor: number) => {
    stage.style.setProperty('zoom', String(factor));
    document.documentElement.style.fontSize = `${factor * 100}%`;
  });
  hear('title', (title: string) => {
    for (const frame of stage.children) if (frame.ariaLabel === document.title) frame.ariaLabel = title;
    document.title = title;
  });
  hear('language', (language: string) => {
    document.documentElement.lang = language;
  });
  hear('background', (colour: string) => document.body.style.setProperty('--page', colour));
  hear('icon', (address: string) => {
    const icon = Object.assign(document.createElement('link'), { rel: 'icon', href: address });
    document.head.append(icon);
  });

  let told = '';
  const watch = () => {
    const state: WindowState = {
      bounds: { x: screenX, y: screenY, width: outerWidth, height: outerHeight },
      content: { width: stage.clientWidth, height: stage.clientHeight },
      isFocused: document.hasFocus(),
      isMinimized: document.visibilityState === 'hidden',
    };
    const text = JSON.stringify(state);
    if (text !== told) tell('state', state);
    told = text;
  };
  new ResizeObserver(watch).observe(stage);
  for (const event of ['resize', 'focus', 'blur', 'visibilitychange']) addEventListener(event, watch, true);
  setInterval(watch, 250);
  // Nobody listens while the window is being moved, and it may have ended up where no screen shows it.
  setInterval(() => {
    told = '';
  }, 2000);
  watch();

  // The browser asks before it closes the window, and the main process answers for the application.
  const keep = (event: Event) => event.preventDefault();
  addEventListener('beforeunload', keep);
  hear('let-go', () => removeEventListener('beforeunload', keep));
}
