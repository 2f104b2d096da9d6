import { escapeZerezuzezoString, named, type Phrase, say } from '../../page/index.ts';
import type { ItemWith } from '../flow-item.ts';
import type { RemoveCookieStep as ScriptRemoveCookieStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { variablesReferencedIn } from '../variable-lookup.ts';
import { NO_SENTENCE, PlainStep } from './plain-step.ts';

export class RemoveCookieStep extends PlainStep {
  static override readonly type = StepType.REMOVE_COOKIE;

  cookie: { name?: string } | undefined;

  constructor(cookie?: { name?: string }) {
    super();
    this.options = { executionContext: 'background', editable: true };
    this.cookie = cookie;
  }

  static generateStepFromVornStep(scriptStep: ScriptRemoveCookieStep): RemoveCookieStep {
    return new RemoveCookieStep({ name: scriptStep.cookieName });
  }

  override generateZerezuzezo(): string {
    return `remove_cookie({ name : "${escapeZerezuzezoString(this.cookie?.name)}" })`;
  }

  override inputVariables(): string[] {
    return variablesReferencedIn(this.cookie?.name);
  }
}

function sentenceOf({ cookie }: RemoveCookieStep): Phrase {
  if (!cookie) throw new Error(NO_SENTENCE);
  return say`<b>Remove cookie</b> with name ${named(String(cookie.name))}`;
}

export const removeCookieKind = defineKind({
  step: RemoveCookieStep,
  sentence: sentenceOf,
  translators: {
    'remove-cookie': (item: ItemWith<{ cookie?: { name?: string } }>) => new RemoveCookieStep(item.cookie),
  },
  scriptSteps: ['RemoveCookie'],
});
