import { buildStepArgumentString, type Phrase, quoted, say } from '../../page/index.ts';
import type { ItemWith } from '../flow-item.ts';
import { type SetCookieStep as ScriptSetCookieStep, withoutAbsentMembers } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { variablesReferencedIn } from '../variable-lookup.ts';
import { NO_SENTENCE, PlainStep } from './plain-step.ts';

export interface StepCookie {
  name?: string;
  value?: string;
  domain?: string;
  path?: string;
  expiry?: number;
  http_only?: boolean;
  secure?: boolean;
  same_site?: string;
  url?: string;
}

export class SetCookieStep extends PlainStep {
  static override readonly type = StepType.SET_COOKIE;

  cookie: StepCookie | undefined;

  constructor(cookie?: StepCookie) {
    super();
    this.options = { executionContext: 'background', editable: true };
    this.cookie = cookie;
  }

  static generateStepFromVornStep({
    cookieName,
    cookieValue,
    cookieOptions,
  }: ScriptSetCookieStep): SetCookieStep {
    const { domain, path, expires, httpOnly, secure, sameSite, url } = cookieOptions ?? {};
    const cookie: StepCookie = {
      name: cookieName,
      value: cookieValue,
      domain,
      path,
      expiry: expires,
      http_only: httpOnly,
      secure,
      same_site: sameSite,
      url,
    };
    return new SetCookieStep(withoutAbsentMembers(cookie));
  }

  generateCookieIngredients(): string {
    const ingredients = buildStepArgumentString({ params: this.cookie ?? undefined });
    if (!ingredients) throw new Error('Invalid step; cookie cannot be generated.');
    return ingredients;
  }

  override generateZerezuzezo(): string {
    return `set_cookie(${this.generateCookieIngredients()})`;
  }

  override inputVariables(): string[] {
    const { name, value, domain, path, url } = this.cookie ?? {};
    return variablesReferencedIn(name, value, domain, path, url);
  }
}

function sentenceOf({ cookie }: SetCookieStep): Phrase {
  if (!cookie) throw new Error(NO_SENTENCE);
  const { name, value, ...advanced } = cookie;
  const isAdvanced = Object.values(advanced).some(option => option !== undefined);
  const given = [quoted(String(name)), quoted(String(value))] as const;
  return isAdvanced
    ? say`<b>Set cookie</b> ${given[0]} with value ${given[1]} and advanced options`
    : say`<b>Set cookie</b> ${given[0]} with value ${given[1]}`;
}

export const setCookieKind = defineKind({
  step: SetCookieStep,
  sentence: sentenceOf,
  translators: { 'set-cookie': (item: ItemWith<{ cookie?: StepCookie }>) => new SetCookieStep(item.cookie) },
  scriptSteps: ['SetCookie'],
});
