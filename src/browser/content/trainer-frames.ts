/**
 * Moves and sizes panels in the page as messages ask, each handed to the handler that its
 * `frameAction` names. Tracking and dragging share the map of panels, keyed by element id, and a
 * drag tracks a panel not yet known, so neither has to come first. Sizing looks the element up by
 * itself, leaves the map alone, and finishes in two timers after the call has returned.
 */
export const TRAINER_FRAME_ACTION = 'vorn-iframe-update-trainer-view';

/** What a panel of the trainer inside the page asks for: it lives in a frame of its own and cannot move itself. */
export enum TrainerFrameAction {
  TRAINER_DRAG_MOVE = 'TRAINER_DRAG_MOVE',
  TRAINER_TRACK_DRAGGABLE_FRAME = 'TRAINER_TRACK_DRAGGABLE_FRAME',
  TRAINER_SET_SIZE = 'TRAINER_SET_SIZE',
}

interface TrainerFrameMessage {
  action: typeof TRAINER_FRAME_ACTION;
  frameAction: TrainerFrameAction;
  /** The panel's id in the page. */
  frameName: string;
  offsetX?: number;
  offsetY?: number;
  resizeHandlerOn?: boolean;
  width?: number | string;
  height?: number | string;
}

interface TrackedPanel {
  element: HTMLElement;
  left: number;
  top: number;
  stopFollowing?: () => void;
}

/** Between the panel and the window's edges, in pixels. */
const cornerMargin = 16;
const resizeDelayMs = 66;
const rewriteAfterMs = 200;
const animateSizeAfterMs = 700;

const panels = new Map<string, TrackedPanel>();

const toPixels = (length: number): string => `${Math.round(length)}px`;

function trackDraggableFrame(frameName: string, resizeHandlerOn?: boolean): TrackedPanel {
  const element = document.getElementById(frameName);
  if (!element) throw 'draggable vorn frame issue - no child found';
  // The function that removes an earlier resize listener is held only in the old entry, so it must
  // run before that entry is replaced.
  panels.get(frameName)?.stopFollowing?.();
  // An empty style or `auto` parses to NaN and counts as 0.
  const place = (value: string) => Number.parseInt(value, 10) || 0;
  const panel: TrackedPanel = { element, left: place(element.style.left), top: place(element.style.top) };
  if (resizeHandlerOn) panel.stopFollowing = keepInCorner(element);
  panels.set(frameName, panel);
  return panel;
}

/** Moves the panel back to the lower right corner when the window has another size; gives what ends it. */
function keepInCorner(element: HTMLElement): () => void {
  let pending: ReturnType<typeof setTimeout> | undefined;
  const move = () => {
    pending = undefined;
    if (!element.isConnected) return;
    const { width, height } = element.getBoundingClientRect();
    Object.assign(element.style, cornerFor(width, height));
  };
  const follow = () => {
    // Resize events come in bursts. The first starts the timer and the rest leave it running, so
    // the panel moves once per delay, by the window size of that moment.
    pending ??= setTimeout(move, resizeDelayMs);
  };
  window.addEventListener('resize', follow);
  return () => {
    window.removeEventListener('resize', follow);
    // A move still waiting would otherwise run after the following has ended.
    clearTimeout(pending);
  };
}

/**
 * A panel of 400 by 300 in a window of 1280 by 800 gets left 864px and top 484px.
 */
const cornerFor = (width: number, height: number) => ({
  left: toPixels(window.innerWidth - width - cornerMargin),
  top: toPixels(window.innerHeight - height - cornerMargin),
});

type Handler = (message: TrainerFrameMessage) => void;

const handlers: Record<TrainerFrameAction, Handler> = {
  [TrainerFrameAction.TRAINER_DRAG_MOVE]: ({ frameName, offsetX = 0, offsetY = 0 }) => {
    const panel = panels.get(frameName) ?? trackDraggableFrame(frameName);
    // Measured anew for each drag, because a corner move or a new size shifts the element without
    // updating its entry.
    const { left, top } = panel.element.getBoundingClientRect();
    Object.assign(panel, { left: left + offsetX, top: top + offsetY });
    Object.assign(panel.element.style, { top: toPixels(panel.top), left: toPixels(panel.left) });
  },
  [TrainerFrameAction.TRAINER_TRACK_DRAGGABLE_FRAME]: ({ frameName, resizeHandlerOn }) => {
    trackDraggableFrame(frameName, resizeHandlerOn);
  },
  [TrainerFrameAction.TRAINER_SET_SIZE]: resize,
};

function resize({ frameName, width = '', height = '' }: TrainerFrameMessage): void {
  const element = document.getElementById(frameName);
  if (!element) throw 'draggable vorn frame issue - no child found';
  const texts = { width: sizeText(width), height: sizeText(height) };
  // Reckoned from the size asked for, since the element still has its old one.
  const corner = cornerFor(
    resolveLength(texts.width, window.innerWidth),
    resolveLength(texts.height, window.innerHeight),
  );
  element.style.transition = 'all 0.3s linear 0s';
  setTimeout(() => {
    // Anchored at the start, so that `max-width` and the transition survive the rewrite while the
    // four old declarations go.
    const places = /^\s*(?:width|height|left|top)\s*:/;
    const others = element.style.cssText.split(';').filter(each => each.trim() && !places.test(each));
    const own = Object.entries({ ...texts, ...corner }).map(([name, value]) => ` ${name}: ${value}`);
    element.style.cssText = `${[...others, ...own].join(';\n')};`;
  }, rewriteAfterMs);
  // The move begun at 200 ms takes 300 ms and is over by now. From here on only size is animated,
  // so a drag no longer lags behind.
  setTimeout(() => {
    element.style.transition = 'width 0.5s linear 0s, height 0.5s linear 0s';
  }, animateSizeAfterMs);
}

const sizeText = (size: number | string): string => (typeof size === 'number' ? toPixels(size) : size);

/**
 * With a window length of 1200, `50%` gives 600 and `300px` gives 300; text without a leading
 * number gives 0.
 */
function resolveLength(text: string, whole: number): number {
  const length = Number.parseFloat(text) || 0;
  return /%|v[wh]$/.test(text.trim()) ? (length * whole) / 100 : length;
}

export function handleTrainerFrameAction(message: TrainerFrameMessage): void {
  if (Object.hasOwn(handlers, message.frameAction)) handlers[message.frameAction](message);
}
