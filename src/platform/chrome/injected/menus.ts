/** A menu entry as the window draws it; `id` goes back to the main process when it is chosen. */
export interface DrawnEntry {
  id: number;
  kind: 'normal' | 'separator' | 'checkbox' | 'radio';
  label: string;
  keys: string;
  isChecked: boolean;
  isEnabled: boolean;
  entries?: DrawnEntry[];
}

/** The window's menu bar and its context menus, by pointer and by keyboard. Runs in the window's own page. */
export function openMenus(
  tell: (what: string, ...args: unknown[]) => void,
  hear: (what: string, listener: (...args: any[]) => void) => void,
): void {
  const bar = document.createElement('nav');
  bar.id = 'bar';
  bar.setAttribute('role', 'menubar');
  document.body.prepend(bar);
  const layer = document.createElement('dialog');
  layer.className = 'menus';
  document.body.append(layer);

  let menus: DrawnEntry[] = [];
  let openAt = -1;
  let returnTo: Element | null = null;
  const isBarShown = { always: false, now: false };
  const showBar = () =>
    bar.classList.toggle('shown', menus.length > 0 && (isBarShown.always || isBarShown.now));

  const close = () => {
    if (layer.open) layer.close();
  };
  layer.addEventListener('close', () => {
    layer.replaceChildren();
    bar.querySelector('[aria-expanded=true]')?.setAttribute('aria-expanded', 'false');
    openAt = -1;
    isBarShown.now = false;
    showBar();
    if (returnTo instanceof HTMLElement) returnTo.focus();
  });
  layer.addEventListener('pointerdown', event => {
    if (event.target === layer) close();
  });
  // A menu lies over the bar, so the bar's other names are found by their places.
  layer.addEventListener('pointermove', event => {
    if (event.target !== layer || openAt < 0) return;
    const at = [...bar.children].findIndex(name => {
      const { left, right, bottom } = name.getBoundingClientRect();
      return event.clientX >= left && event.clientX < right && event.clientY < bottom;
    });
    if (at >= 0 && at !== openAt) openFromBar(at, false);
  });

  const choose = (entry: DrawnEntry) => {
    if (!entry.isEnabled) return;
    const isFromBar = openAt >= 0;
    close();
    tell('menu-choice', entry.id, isFromBar);
  };

  const items = (menu: Element) => [...menu.querySelectorAll<HTMLElement>(':scope > [role^=menuitem]')];

  const draw = (entries: DrawnEntry[], left: number, top: number, parent?: HTMLElement): HTMLElement => {
    const menu = document.createElement('div');
    menu.setAttribute('role', 'menu');
    menu.tabIndex = -1;
    for (const entry of entries) {
      const item = document.createElement('div');
      menu.append(item);
      if (entry.kind === 'separator') {
        item.setAttribute('role', 'separator');
        continue;
      }
      const isCheckable = entry.kind === 'checkbox' || entry.kind === 'radio';
      item.setAttribute('role', isCheckable ? `menuitem${entry.kind}` : 'menuitem');
      if (isCheckable) item.setAttribute('aria-checked', String(entry.isChecked));
      if (!entry.isEnabled) item.setAttribute('aria-disabled', 'true');
      item.tabIndex = -1;
      const label = document.createElement('span');
      const keys = document.createElement('kbd');
      label.textContent = entry.label;
      keys.textContent = entry.entries ? '›' : entry.keys;
      item.append(label, keys);
      const openInner = () => {
        const place = item.getBoundingClientRect();
        return draw(entry.entries!, place.right - 2, place.top - 5, item);
      };
      item.addEventListener('pointerenter', () => {
        for (const other of layer.querySelectorAll('[role=menu]')) {
          if (menu.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) other.remove();
        }
        item.focus();
        if (entry.entries && entry.isEnabled) openInner();
      });
      item.addEventListener('click', () => {
        if (!entry.entries) choose(entry);
      });
      item.addEventListener('keydown', event => {
        if (event.key !== 'Enter' && event.key !== ' ' && event.key !== 'ArrowRight') return;
        if (entry.entries && entry.isEnabled) items(openInner())[0]?.focus();
        else if (event.key !== 'ArrowRight') choose(entry);
        else return;
        event.preventDefault();
        event.stopPropagation();
      });
    }
    menu.addEventListener('keydown', event => move(event, menu, parent));
    layer.append(menu);
    const { width, height } = menu.getBoundingClientRect();
    const beside = parent ? parent.getBoundingClientRect().left - width + 2 : left - width;
    menu.style.left = `${left + width > innerWidth ? Math.max(4, beside) : left}px`;
    menu.style.top = `${Math.max(4, Math.min(top, innerHeight - height - 4))}px`;
    return menu;
  };

  const move = (event: KeyboardEvent, menu: HTMLElement, parent?: HTMLElement) => {
    const all = items(menu);
    const at = all.indexOf(document.activeElement as HTMLElement);
    const letter = event.key.toLowerCase();
    const byLetter = [...all.slice(at + 1), ...all].find(item =>
      item.textContent?.toLowerCase().startsWith(letter),
    );
    const next: Record<string, () => unknown> = {
      ArrowDown: () => all[(at + 1) % all.length]?.focus(),
      ArrowUp: () => all.at((at < 0 ? 0 : at) - 1)?.focus(),
      Home: () => all[0]?.focus(),
      End: () => all.at(-1)?.focus(),
      Tab: close,
      ArrowLeft: () => {
        if (parent) {
          menu.remove();
          parent.focus();
        } else if (openAt >= 0) openFromBar((openAt + menus.length - 1) % menus.length, true);
      },
      ArrowRight: () => openAt >= 0 && openFromBar((openAt + 1) % menus.length, true),
    };
    const act = next[event.key] ?? (letter.length === 1 && byLetter && (() => byLetter.focus()));
    if (!act) return;
    event.preventDefault();
    event.stopPropagation();
    act();
  };

  const open = () => {
    if (layer.open) return;
    returnTo = document.activeElement;
    layer.showModal();
  };

  const openFromBar = (at: number, byKeyboard: boolean) => {
    const name = bar.children[at];
    const menu = menus[at];
    if (!name || !menu) return;
    open();
    layer.replaceChildren();
    bar.querySelector('[aria-expanded=true]')?.setAttribute('aria-expanded', 'false');
    name.setAttribute('aria-expanded', 'true');
    openAt = at;
    const { left, bottom } = name.getBoundingClientRect();
    const drawn = draw(menu.entries ?? [], left, bottom + 2);
    (byKeyboard ? items(drawn)[0] : drawn)?.focus();
  };

  hear('menu-bar', (entries: DrawnEntry[], isAlwaysShown: boolean) => {
    menus = entries;
    isBarShown.always = isAlwaysShown;
    bar.replaceChildren(
      ...entries.map((entry, at) => {
        const name = document.createElement('button');
        name.textContent = entry.label;
        name.setAttribute('role', 'menuitem');
        name.setAttribute('aria-haspopup', 'menu');
        name.setAttribute('aria-expanded', 'false');
        name.tabIndex = -1;
        name.addEventListener('pointerdown', event => {
          event.preventDefault();
          openFromBar(at, false);
        });
        return name;
      }),
    );
    if (openAt < 0) showBar();
  });
  hear('open-menu-bar', () => {
    if (!menus.length || layer.open) return;
    isBarShown.now = true;
    showBar();
    openFromBar(0, true);
  });
  hear('popup-menu', (entries: DrawnEntry[], frameId: number, x: number, y: number) => {
    close();
    const frame = document.getElementById(`page-${frameId}`)?.getBoundingClientRect();
    open();
    draw(entries, (frame?.left ?? 0) + x, (frame?.top ?? 0) + y).focus();
  });
}
