import type { Verb } from '../step-run.ts';
import { accessibilityVerbs } from './accessibility-verbs.ts';
import { checkVerbs } from './check-verbs.ts';
import { contextVerbs } from './context-verbs.ts';
import { cookieVerbs } from './cookie-verbs.ts';
import { downloadVerbs } from './download-verbs.ts';
import { fieldVerbs } from './field-verbs.ts';
import { flowVerbs } from './flow-verbs.ts';
import { keyboardVerbs } from './keyboard-verbs.ts';
import { pageVerbs } from './page-verbs.ts';
import { pointerVerbs } from './pointer-verbs.ts';
import { requestVerbs } from './request-verbs.ts';
import { variableVerbs } from './variable-verbs.ts';
import type { Verbs, WebCode } from './verbs.ts';

/** Every kind of step that runs in a browser. The type makes sure that none is missing. */
const all: Verbs<WebCode> = {
  ...accessibilityVerbs,
  ...checkVerbs,
  ...contextVerbs,
  ...cookieVerbs,
  ...downloadVerbs,
  ...fieldVerbs,
  ...flowVerbs,
  ...keyboardVerbs,
  ...pageVerbs,
  ...pointerVerbs,
  ...requestVerbs,
  ...variableVerbs,
};

// biome-ignore lint/suspicious/noExplicitAny: the verb runs the descriptors of its own code
export function findVerb(actionCode: string): Verb<any> | undefined {
  return Object.hasOwn(all, actionCode) ? all[actionCode as WebCode] : undefined;
}
