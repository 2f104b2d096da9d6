import type { WindowTools } from './overlay.ts';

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
export function openMenus({ tell, hear, openOverlay }: WindowTools): void {
  const top = document.createElement('header');
  const bar = document.createElement('div');
  bar.id = 'bar';
  bar.setAttribute('role', 'menubar');
  top.append(bar);
  document.body.prepend(top);

  let menus: DrawnEntry[] = [];
  let isBarKept = false;
  /** The menu that is open now: its place in the bar, if it hangs from there, and what closes it. */
  let opened: { layer: HTMLElement; at: number; close(): void } | undefined;

  const showBar = () =>
    bar.classList.toggle('shown', menus.length > 0 && (isBarKept || opened !== undefined));

  const open = (at: number) => {
    opened?.close();
    const layer = document.createElement('div');
    const close = openOverlay(layer, 'menus', () => {
      markInBar(-1);
      opened = undefined;
      showBar();
    });
    layer.parentElement?.addEventListener(
      'pointerdown',
      event => event.target === layer.parentElement && close(),
    );
    layer.addEventListener('keydown', event => event.key === 'Escape' && close());
    opened = { layer, at, close };
    showBar();
    return opened;
  };

  const markInBar = (at: number) => {
    for (const [place, name] of [...bar.children].entries())
      name.setAttribute('aria-expanded', String(place === at));
  };

  const openFromBar = (wanted: number, byKeyboard: boolean) => {
    const at = (wanted + menus.length) % menus.length;
    const { layer } = opened && opened.at >= 0 ? opened : open(at);
    opened!.at = at;
    layer.replaceChildren();
    markInBar(at);
    const { left, bottom } = bar.children[at]!.getBoundingClientRect();
    const menu = draw(layer, menus[at]?.entries ?? [], left, bottom + 2);
    (byKeyboard ? itemsOf(menu)[0] : menu)?.focus();
  };

  const choose = (entry: DrawnEntry) => {
    if (!entry.isEnabled || !opened) return;
    const isFromBar = opened.at >= 0;
    opened.close();
    tell('menu-choice', entry.id, isFromBar);
  };

  /** A menu that opens beneath a pointer at rest is entered by it, too; who chooses by keyboard moves no pointer. */
  const whenPointedAt = (element: HTMLElement, act: () => void) => {
    let isPointedAt = false;
    element.addEventListener('pointermove', () => {
      if (!isPointedAt) act();
      isPointedAt = true;
    });
    element.addEventListener('pointerleave', () => {
      isPointedAt = false;
    });
  };

  const itemsOf = (menu: Element) => [...menu.querySelectorAll<HTMLElement>('[role^=menuitem]')];

  const draw = (layer: Element, entries: DrawnEntry[], left: number, top: number, parent?: HTMLElement) => {
    const menu = document.createElement('div');
    menu.setAttribute('role', 'menu');
    menu.tabIndex = -1;
    menu.append(...entries.map(entry => drawEntry(layer, menu, entry)));
    menu.addEventListener('keydown', event => move(event, menu, parent));
    layer.append(menu);
    const { width, height } = menu.getBoundingClientRect();
    const otherSide = (parent ? parent.getBoundingClientRect().left + 2 : left) - width;
    menu.style.left = `${left + width > innerWidth ? Math.max(4, otherSide) : left}px`;
    menu.style.top = `${Math.max(4, Math.min(top, innerHeight - height - 4))}px`;
    return menu;
  };

  const drawEntry = (layer: Element, menu: Element, entry: DrawnEntry) => {
    const item = document.createElement('div');
    if (entry.kind === 'separator') {
      item.setAttribute('role', 'separator');
      return item;
    }
    const isCheckable = entry.kind !== 'normal';
    item.setAttribute('role', isCheckable ? `menuitem${entry.kind}` : 'menuitem');
    if (isCheckable) item.setAttribute('aria-checked', String(entry.isChecked));
    if (!entry.isEnabled) item.setAttribute('aria-disabled', 'true');
    if (entry.entries) item.setAttribute('aria-haspopup', 'menu');
    item.tabIndex = -1;
    const label = document.createElement('span');
    const keys = document.createElement('kbd');
    label.textContent = entry.label;
    keys.textContent = entry.entries ? '›' : entry.keys;
    item.append(label, keys);

    const openInner = () => {
      const { right, top } = item.getBoundingClientRect();
      return draw(layer, entry.entries!, right - 2, top - 5, item);
    };
    const hasInner = entry.entries && entry.isEnabled;
    whenPointedAt(item, () => {
      while (layer.lastElementChild !== menu) layer.lastElementChild?.remove();
      item.focus();
      if (hasInner) openInner();
    });
    item.addEventListener('click', () => entry.entries || choose(entry));
    item.addEventListener('keydown', event => {
      if (!['Enter', ' ', 'ArrowRight'].includes(event.key) || (event.key === 'ArrowRight' && !hasInner))
        return;
      event.preventDefault();
      event.stopPropagation();
      if (hasInner) itemsOf(openInner())[0]?.focus();
      else choose(entry);
    });
    return item;
  };

  const move = (event: KeyboardEvent, menu: HTMLElement, parent?: HTMLElement) => {
    const items = itemsOf(menu);
    const at = items.indexOf(document.activeElement as HTMLElement);
    const letter = event.key.toLowerCase();
    const named = [...items.slice(at + 1), ...items].find(item =>
      item.textContent?.toLowerCase().startsWith(letter),
    );
    const steps: Record<string, () => void> = {
      ArrowDown: () => items[(at + 1) % items.length]?.focus(),
      ArrowUp: () => items.at(Math.max(at, 0) - 1)?.focus(),
      Home: () => items[0]?.focus(),
      End: () => items.at(-1)?.focus(),
      ArrowLeft: () => {
        if (parent) {
          menu.remove();
          parent.focus();
        } else if (opened && opened.at >= 0) openFromBar(opened.at - 1, true);
      },
      ArrowRight: () => opened && opened.at >= 0 && openFromBar(opened.at + 1, true),
    };
    const step = steps[event.key] ?? (letter.length === 1 && named ? () => named.focus() : undefined);
    if (!step) return;
    event.preventDefault();
    event.stopPropagation();
    step();
  };

  hear('menu-bar', (entries: DrawnEntry[], isAlwaysShown: boolean) => {
    menus = entries;
    isBarKept = isAlwaysShown;
    bar.replaceChildren(
      ...entries.map((entry, at) => {
        const name = document.createElement('button');
        name.textContent = entry.label;
        name.setAttribute('role', 'menuitem');
        name.setAttribute('aria-haspopup', 'menu');
        name.setAttribute('aria-expanded', String(opened?.at === at));
        name.tabIndex = -1;
        name.addEventListener('pointerdown', event => {
          event.preventDefault();
          if (opened?.at === at) opened.close();
          else openFromBar(at, false);
        });
        whenPointedAt(name, () => {
          if (opened && opened.at >= 0 && opened.at !== at) openFromBar(at, false);
        });
        return name;
      }),
    );
    showBar();
  });
  hear('open-menu-bar', () => {
    if (opened) opened.close();
    else if (menus.length) openFromBar(0, true);
  });
  hear('popup-menu', (entries: DrawnEntry[], frameId: number, x: number, y: number) => {
    const frame = document.getElementById(`page-${frameId}`)?.getBoundingClientRect();
    draw(open(-1).layer, entries, (frame?.left ?? 0) + x, (frame?.top ?? 0) + y).focus();
  });
}
