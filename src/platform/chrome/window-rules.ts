import type { Display, Rect, Size } from '../desktop.ts';

/** What the application allows for a window's size; the browser's own windows can be dragged to any. */
export interface SizeRules {
  minWidth: number;
  minHeight: number;
  isResizable: boolean;
  aspectRatio: number;
}

/** The size that a window gets when a person has dragged it from `before` to `now`. */
export function allowedSize(now: Size, before: Size, rules: SizeRules): Size {
  if (!rules.isResizable) return before;
  const width = Math.max(now.width, rules.minWidth);
  const height = Math.max(now.height, rules.minHeight);
  if (!rules.aspectRatio) return { width, height };
  return now.width === before.width
    ? { width: Math.round(height * rules.aspectRatio), height }
    : { width, height: Math.round(width / rules.aspectRatio) };
}

export function centred(size: Size, { workArea }: Display): Rect {
  const width = Math.min(size.width, workArea.width);
  const height = Math.min(size.height, workArea.height);
  return {
    x: Math.round(workArea.x + (workArea.width - width) / 2),
    y: Math.round(workArea.y + (workArea.height - height) / 2),
    width,
    height,
  };
}

/** So much of a window has to be on a screen, across and down, for a person to find it and to take hold of it. */
const leastSeen = 100;

export function isWithinReach(area: Rect, displays: Display[]): boolean {
  const seen = (from: number, length: number, screenFrom: number, screenLength: number) =>
    Math.min(from + length, screenFrom + screenLength) - Math.max(from, screenFrom) >=
    Math.min(leastSeen, length);
  return displays.some(
    ({ bounds }) =>
      seen(area.x, area.width, bounds.x, bounds.width) && seen(area.y, area.height, bounds.y, bounds.height),
  );
}

/** The display that shows most of the area, or else the nearest one. */
export function displayAt(displays: Display[], area: Rect): Display {
  const closeness = ({ bounds }: Display) => {
    const across = Math.min(area.x + area.width, bounds.x + bounds.width) - Math.max(area.x, bounds.x);
    const down = Math.min(area.y + area.height, bounds.y + bounds.height) - Math.max(area.y, bounds.y);
    return across > 0 && down > 0 ? across * down : Math.min(across, 0) + Math.min(down, 0);
  };
  return displays.reduce((best, display) => (closeness(display) > closeness(best) ? display : best));
}
