import { type Phrase, say } from '../../page/index.ts';
import { literalAddress } from '../../page/template/index.ts';
import type { ItemWith } from '../flow-item.ts';
import { navigationToZerezuzezo, type NavigateStep as ScriptNavigateStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { NO_SENTENCE, PlainStep } from './plain-step.ts';
import { VisitUrlStep } from './visit-url.ts';

const typedUrl = 'typed_url';

/** Reloads the page, or goes through those that were visited. */
class NavigationStep extends PlainStep {
  static override readonly type = StepType.NAVIGATION;

  navigationType: string | undefined;
  /** Where the page had saved by then what was changed before. */
  savedTo?: string;

  constructor(navigationType?: string, savedTo?: string) {
    super();
    if (savedTo) this.savedTo = savedTo;
    this.options = { executionContext: 'background' };
    this.navigationType = navigationType;
  }

  static generateStepFromVornStep(scriptStep: ScriptNavigateStep): NavigationStep {
    return new NavigationStep(scriptStep.navigation, scriptStep.savedTo);
  }

  override generateZerezuzezo(): string {
    const { navigationType: navigation = '', savedTo } = this;
    return navigationToZerezuzezo({ navigation, ...(savedTo && { savedTo }) });
  }
}

const sentences = new Map([
  ['reload', say`<b>Page reload</b> performed`],
  ['back', say`<b>Go back</b> to the page before`],
  ['forward', say`<b>Go forward</b> to the next page`],
  // Older tests hold such steps without their address.
  [typedUrl, say`<b>Visit</b> a typed URL`],
]);

function sentenceOf({ navigationType = '' }: NavigationStep): Phrase {
  const sentence = sentences.get(navigationType);
  if (!sentence) throw new Error(NO_SENTENCE);
  return sentence;
}

export const navigationKind = defineKind({
  step: NavigationStep,
  sentence: sentenceOf,
  translators: {
    // An address that the user typed is visited again; only reloads are navigations of their own.
    navigation: ({
      type,
      navigationType = type,
      url,
      savedTo,
    }: ItemWith<{ type?: string; navigationType?: string; savedTo?: string }>) =>
      navigationType === typedUrl && url
        ? new VisitUrlStep(literalAddress(url))
        : new NavigationStep(navigationType, savedTo),
  },
  scriptSteps: ['Navigate'],
});
