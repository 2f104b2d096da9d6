import type { Slice } from '../slice.ts';

/** The step forms keep what the user has not saved yet themselves; the place in the state stays. */
export type FormState = Record<string, unknown>;

export const form: Slice<FormState> = { initial: () => ({}), cases: {} };
