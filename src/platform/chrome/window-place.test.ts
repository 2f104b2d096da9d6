import { expect, test, vi } from 'vitest';
import { WindowPlace } from './window-place.ts';

const screen = { x: 0, y: 0, width: 1600, height: 1000 };
const at = { x: 40, y: 30, width: 1000, height: 800 };

/** A window that the window manager puts elsewhere for a while, whatever the browser is asked for. */
function openWindow(elsewhere = at, untilMove = 0) {
  const place = new WindowPlace({ minWidth: 800, minHeight: 450 } as never, at, () => [
    { bounds: screen, workArea: screen } as never,
  ]);
  let now = elsewhere;
  let moves = 0;
  const send = async (command: string, { bounds }: { bounds?: Record<string, number> }) => {
    if (command === 'Browser.setWindowBounds' && ++moves > untilMove) now = { ...at, x: bounds!.left! };
    return { bounds: { ...now, left: now.x, top: now.y, windowState: 'normal' } };
  };
  const window = { windowId: 1, session: { send } };
  const tell = (told: typeof at) =>
    place.changed(
      { bounds: told, content: { width: 1000, height: 780 }, isMinimized: false } as never,
      window as never,
    );
  return { place, window, tell, now: () => now };
}

test('a window is left where a person puts it, and where it was as long as it has no size', async () => {
  const { place, window, tell } = openWindow();
  await place.reveal(window as never);
  const moved = { ...at, x: 60 };
  await vi.waitFor(() => {
    tell(moved);
    expect(place.bounds).toEqual(moved);
  });
  tell({ x: 0, y: 0, width: 0, height: 0 });
  expect(place.bounds).toEqual(moved);
});

test('a place that no screen shows is nobody’s wish, however long the window is held there', async () => {
  const aside = { ...at, x: 30 - at.width };
  const { place, window, tell, now } = openWindow(aside, 25);
  await place.reveal(window as never);
  await vi.waitFor(() => expect(now()).toEqual(at), { timeout: 10_000 });
  // It has settled when a person can move it.
  await vi.waitFor(() => {
    tell({ ...at, x: 50 });
    expect(place.bounds.x).toBe(50);
  });
  tell(aside);
  expect(place.bounds.x).toBe(50);
  await vi.waitFor(() => expect(now().x).toBe(50));
});

test('a window comes back from its icon to its place, however late the window manager brings it', async () => {
  const { place, window, now } = openWindow({ ...at, x: 30 - at.width });
  const { send } = window.session;
  let looks = Number.POSITIVE_INFINITY;
  const sendToIcon = async (command: string, { bounds }: { bounds?: Record<string, unknown> }) => {
    if (bounds?.windowState) looks = 5;
    else if (looks <= 0) return send(command, { bounds } as never);
    else if (!bounds) looks--;
    return { bounds: { windowState: 'minimized' } };
  };
  await place.reveal({ windowId: 1, session: { send: sendToIcon } } as never);
  await vi.waitFor(() => expect(now()).toEqual(at));
});
