import { expect, test, vi } from 'vitest';
import { WindowPlace } from './window-place.ts';

test('a window is left where a person puts it, and where it was as long as it has no size', async () => {
  const at = { x: 40, y: 30, width: 1000, height: 800 };
  const place = new WindowPlace({ minWidth: 800, minHeight: 450 } as never, at);
  const bounds = { left: at.x, top: at.y, windowState: 'normal' };
  const window = { windowId: 1, session: { send: async () => ({ bounds }) } } as never;
  const tell = (told: typeof at) =>
    place.changed(
      { bounds: told, content: { width: 1000, height: 780 }, isMinimized: false } as never,
      window,
    );
  await place.reveal(window);
  const moved = { ...at, x: 60 };
  await vi.waitFor(() => {
    tell(moved);
    expect(place.bounds).toEqual(moved);
  });
  tell({ x: 0, y: 0, width: 0, height: 0 });
  expect(place.bounds).toEqual(moved);
});
