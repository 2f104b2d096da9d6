/*
 * Plays a full disk by making the writes of an in-memory store fail, and checks that tokens are
 * still issued, verified and refused a second time.
 */
import { expect, test, vi } from 'vitest';
import { Records } from '../records.ts';
import { Tokens } from './tokens.ts';

test('people log in and stay logged in while the disk is full, and each refresh token serves once', async () => {
  const records = new Records(':memory:');
  const tokens = await Tokens.open(records, { accessSeconds: 60, refreshSeconds: 600 });
  const before = await tokens.issue('ann');
  const full = () => {
    throw Object.assign(new Error('database or disk is full'), { errcode: 13 });
  };
  // `tokens` holds this same `records` object, so its own calls meet the spies; reads go on
  // working.
  const writes = [vi.spyOn(records, 'create'), vi.spyOn(records, 'erase')];
  for (const write of writes) write.mockImplementation(full);
  let { refresh_token } = await tokens.issue('ann');
  // The first token has a row that can't be erased, the second was never stored: `refresh` treats
  // the two differently.
  for (const given of [before.refresh_token, refresh_token]) {
    const next = await tokens.refresh(given);
    expect(await tokens.verify(next!.access_token)).toEqual({ userId: 'ann' });
    expect(await tokens.refresh(given)).toBeUndefined();
    refresh_token = next!.refresh_token;
  }
  for (const write of writes) write.mockRestore();
  expect(await tokens.refresh(refresh_token)).toBeDefined();
  // Its row is still in the store, as the erasing failed. Only the memory of spent tokens refuses
  // it now.
  expect(await tokens.refresh(before.refresh_token)).toBeUndefined();
});
