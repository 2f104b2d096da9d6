import type { Verb } from '../step-run.ts';
import { pointerVerbs } from './pointer-verbs.ts';

/** Every kind of step that runs in a browser, by its action code. */
export const verbs: Record<string, Verb<any>> = {
  ...pointerVerbs,
};
