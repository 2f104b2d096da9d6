import { expect, test, vi } from 'vitest';
import { soon } from './waiting.ts';

test('nobody waits longer because the clock is set back', async () => {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(0);
  expect(await soon(() => undefined, 20)).toBeUndefined();
  clock.mockRestore();
});
