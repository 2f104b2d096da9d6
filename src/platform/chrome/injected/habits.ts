/** Addresses that no browser can show belong to the application or to the system's other programs. */
export function passOtherAddresses(tell: (what: string, ...args: unknown[]) => void): void {
  navigation.addEventListener('navigate', event => {
    const { url } = event.destination;
    if (!event.cancelable || /^(https?|about|data|blob|file|javascript|chrome-error):/.test(url)) return;
    event.preventDefault();
    tell('other-address', url);
  });
}

/** A key with its modifiers, as menus name it: "ctrl+shift+i". */
export function keyName(event: KeyboardEvent): string {
  const named = /^(?:Key|Digit)(.)$/.exec(event.code)?.[1] ?? event.key;
  const modifiers = [
    event.ctrlKey && 'ctrl',
    event.metaKey && 'meta',
    event.altKey && 'alt',
    event.shiftKey && named !== '+' && 'shift',
  ];
  return [...modifiers.filter(Boolean), named.toLowerCase()].join('+');
}

/** Where the scripts of a page can't reach: they could tell of keys that nobody has pressed. */
export function rememberKeys(nameOf: typeof keyName): void {
  const scope = globalThis as { lastKey?: string };
  const remember = (event: KeyboardEvent) => {
    if (event.isTrusted) scope.lastKey = nameOf(event);
  };
  addEventListener('keydown', remember, true);
}

/** What a page is expected to do in a desktop application and a browser does otherwise. Runs in the page. */
export function desktopHabits(
  tell: (what: string, ...args: unknown[]) => void,
  page: { isWindowPage: boolean; browserKeys: string[]; keyName: typeof keyName },
): { setKeys(keys: string[]): void; setTitle(title: string): void; refocus(): void } {
  const given = { title: '', shown: '' };
  let menuKeys = new Set<string>();
  let lastKeyDown = '';
  let focused: Element | null = null;
  const browserKeys = new Set(page.browserKeys);

  addEventListener('contextmenu', event => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    const target = event.composedPath()[0];
    const element = target instanceof Element ? target : undefined;
    const field = element?.closest<HTMLInputElement>('input, textarea');
    const isEditable = field
      ? !field.readOnly && !field.disabled
      : element instanceof HTMLElement && element.isContentEditable;
    const selected = field?.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0);
    const linkUrl = element?.closest<HTMLAnchorElement>('a[href]')?.href;
    tell('context-menu', {
      x: event.clientX,
      y: event.clientY,
      selectionText: selected || String(getSelection() ?? ''),
      isEditable,
      ...(linkUrl ? { linkUrl } : {}),
    });
  });

  addEventListener('keydown', event => {
    lastKeyDown = event.key;
    if (event.defaultPrevented) return;
    const key = page.keyName(event);
    if (!menuKeys.has(key) && !browserKeys.has(key)) return;
    event.preventDefault();
    if (menuKeys.has(key)) tell('menu-key', key);
  });
  addEventListener('keyup', event => {
    if (event.key === 'Alt' && lastKeyDown === 'Alt' && !event.defaultPrevented) tell('menu-bar');
  });

  addEventListener('pointerdown', event => {
    tell('pointer', event.screenX, event.screenY);
    if (!page.isWindowPage || event.button !== 0) return;
    const region = event
      .composedPath()
      .filter(node => node instanceof Element)
      .map(element => getComputedStyle(element).getPropertyValue('app-region'))
      .find(value => value === 'drag' || value === 'no-drag');
    if (region !== 'drag') return;
    event.preventDefault();
    const start = { x: event.screenX, y: event.screenY };
    const holder = document.documentElement;
    holder.setPointerCapture(event.pointerId);
    tell('drag-start');
    const move = (at: PointerEvent) => tell('drag', at.screenX - start.x, at.screenY - start.y);
    const stop = () => holder.removeEventListener('pointermove', move);
    holder.addEventListener('pointermove', move);
    holder.addEventListener('lostpointercapture', stop, { once: true });
  });

  /** A page without a title has its window's. */
  const showTitle = () => {
    if (document.readyState === 'loading' || document.title !== given.shown) return;
    document.title = given.title;
    given.shown = given.title;
  };
  addEventListener('DOMContentLoaded', showTitle);
  if (page.isWindowPage) {
    window.close = () => tell('close');
    addEventListener('DOMContentLoaded', () => {
      const report = () => document.title && tell('title', document.title);
      new MutationObserver(report).observe(document.head, {
        childList: true,
        subtree: true,
        characterData: true,
      });
      report();
    });
  }

  // Whoever gives the focus to another frame forgets where it was; a menu gives it back.
  addEventListener('focusin', () => {
    focused = document.activeElement;
  });
  // A press gives it to something else, to nothing, or leaves it where it is without a word.
  for (const end of ['pointerup', 'contextmenu']) {
    addEventListener(end, () => {
      if (document.hasFocus()) focused = document.activeElement;
    });
  }

  return {
    refocus() {
      if (document.hasFocus() && focused instanceof HTMLElement) focused.focus({ preventScroll: true });
    },
    setTitle(title) {
      given.title = title;
      showTitle();
    },
    setKeys(keys) {
      menuKeys = new Set(keys);
    },
  };
}
