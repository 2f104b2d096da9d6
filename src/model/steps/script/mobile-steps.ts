import {
  fieldsOf,
  formatSymbol,
  inEnglish,
  isVornSymbolObject,
  type Phrase,
  phraseOf,
  quoted,
  say,
  variableNamed,
} from '../../page/index.ts';
import { attributePhrase } from '../selector-labels.ts';
import { FindAction, MobileFindAction } from './find-action.ts';
import type {
  CreateVariableMobileDescriptor,
  EnterTextDescriptor,
  MobileStepDescriptor,
  OpenLinkDescriptor,
  PackageDescriptor,
  PushFileDescriptor,
  SetOrientationDescriptor,
  TapDescriptor,
  UninstallAppDescriptor,
} from './mobile-descriptors.ts';
import { isPasswordField, targetPhrase, withTarget } from './mobile-sentence.ts';
import { findUniqueVariableReferencesInValue, type ScriptRecord } from './script-values.ts';
import { VornStepV2 } from './version2-step.ts';
import { VariableGenerator } from './vocabulary.ts';

/** A step of a mobile test: it is made of its descriptor alone. */
export abstract class MobileStep<
  Descriptor extends MobileStepDescriptor = MobileStepDescriptor,
> extends VornStepV2<Descriptor> {
  static readonly stepName: string;
  /** The codes are of several styles; stored runs hold them as they are. */
  static readonly code: string;

  constructor(descriptor: Descriptor) {
    super(new.target.stepName, descriptor, new.target.code);
  }

  static override fromYaml(
    this: new (
      descriptor: never,
    ) => VornStepV2,
    _name: string,
    body: ScriptRecord,
  ): unknown {
    return withoutOwnSentence(new this({ ...body } as never));
  }

  abstract sentence(): Phrase;

  override stepDescription(): string {
    return inEnglish(this.sentence());
  }
}

/** Flows hold the sentence of each step. Kept in the step itself, it would outlive what it says. */
function withoutOwnSentence<Step extends VornStepV2>(step: Step): Step {
  const { descriptor } = step;
  if (descriptor.description === step.stepDescription()) delete descriptor.description;
  return step;
}

export const TapType = { tap: 'tap', long: 'long' } as const;
export type TapType = (typeof TapType)[keyof typeof TapType];

export class TapStep extends MobileStep<TapDescriptor> {
  static override readonly stepName = 'Tap';
  static override readonly yamlZereZuzezoNames = [TapStep.stepName];
  static override readonly code = 'tap';

  readonly findAction: MobileFindAction;

  constructor(descriptor: TapDescriptor) {
    super(descriptor);
    this.findAction = MobileFindAction.fromDescriptor(descriptor.find);
    this.actions.push(this.findAction);
  }

  override sentence(): Phrase {
    const { type, find } = this.descriptor;
    const press = type === TapType.long ? say`<b>Perform long press</b> on` : say`<b>Tap</b> on`;
    return withTarget(press, find);
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.descriptor.find);
  }
}

/** As a text it presses the key with which a keyboard ends an entry: "Go", "Search" or a bent arrow. */
export const enterKey = '\n';

export class EnterTextStep extends MobileStep<EnterTextDescriptor> {
  static override readonly stepName = 'EnterText';
  static override readonly yamlZereZuzezoNames = [EnterTextStep.stepName];
  static override readonly code = 'enter_text';

  /** Older flows name the element by its selector and the kind of find, and always replaced the field's text. */
  // biome-ignore lint/suspicious/noExplicitAny: as in the base, it is the class that it is called on
  static override fromYaml(_name: string, body: ScriptRecord): any {
    const { selector, findType, ...descriptor } = body;
    if (body.find || !selector || !findType) {
      return withoutOwnSentence(new EnterTextStep({ ...body } as EnterTextDescriptor));
    }
    const find = {
      findType: FindAction.formattedFindTypeToZerezuzezo[findType] ?? findType,
      findTarget: { selector },
    };
    const step = new EnterTextStep({ ...descriptor, find, clearExistingText: true } as EnterTextDescriptor);
    return withoutOwnSentence(step);
  }

  override sentence(): Phrase {
    const { text, find } = this.descriptor;
    const entered = quoted(isVornSymbolObject(text) ? formatSymbol(text) : String(text));
    const entry = isPasswordField(find)
      ? say`<b>Enter</b> password in`
      : say`<b>Enter</b> text ${entered} in`;
    return withTarget(text === enterKey ? say`<b>Press</b> ${'[ENTER]'} in` : entry, find);
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue([this.descriptor.find, this.descriptor.text]);
  }
}

export class SetOrientationStep extends MobileStep<SetOrientationDescriptor> {
  static override readonly stepName = 'SetOrientation';
  static override readonly yamlZereZuzezoNames = [SetOrientationStep.stepName];
  static override readonly code = 'set_orientation';

  override sentence(): Phrase {
    const orientation = phraseOf(this.descriptor.orientation.toLowerCase());
    return say`<b>Set orientation</b> of device to ${orientation}`;
  }
}

export class NavigateBackStep extends MobileStep {
  static override readonly stepName = 'NavigateBack';
  static override readonly yamlZereZuzezoNames = [NavigateBackStep.stepName];
  static override readonly code = 'navigate_back';

  override sentence(): Phrase {
    return say`<b>Navigate back</b>`;
  }
}

export class NavigateHomeStep extends MobileStep {
  static override readonly stepName = 'NavigateHome';
  static override readonly yamlZereZuzezoNames = [NavigateHomeStep.stepName];
  static override readonly code = 'navigate_home';

  override sentence(): Phrase {
    return say`<b>Navigate home</b>`;
  }
}

export class PushFileStep extends MobileStep<PushFileDescriptor> {
  static override readonly stepName = 'PushFile';
  static override readonly yamlZereZuzezoNames = [PushFileStep.stepName];
  static override readonly code = 'PushFile';

  override sentence(): Phrase {
    const files = this.descriptor.files ?? [];
    const [first] = files;
    if (!first || files.length > 1) return say`<b>Push</b> ${files.length} files to the test device`;
    const name = first.file?.name;
    const path = quoted(first.path);
    return name
      ? say`<b>Push</b> the file ${quoted(name)} to the test device at path ${path}`
      : say`<b>Push</b> file to the test device at path ${path}`;
  }
}

export class InstallAppStep extends MobileStep<PackageDescriptor> {
  static override readonly stepName = 'InstallApp';
  static override readonly yamlZereZuzezoNames = [InstallAppStep.stepName];
  static override readonly code = 'installApp';

  override sentence(): Phrase {
    const { packageName } = this.descriptor;
    return packageName
      ? say`<b>Install</b> app - ${packageName}`
      : say`<b>Install</b> primary app under test`;
  }
}

export class UninstallAppStep extends MobileStep<UninstallAppDescriptor> {
  static override readonly stepName = 'UninstallApp';
  static override readonly yamlZereZuzezoNames = [UninstallAppStep.stepName];
  static override readonly code = 'uninstallApp';

  override sentence(): Phrase {
    const { appId } = this.descriptor;
    return appId ? say`<b>Uninstall</b> app - ${appId}` : say`<b>Uninstall</b> primary app under test`;
  }
}

export class PrepareSessionStep extends MobileStep {
  static override readonly stepName = 'PrepareSession';
  static override readonly yamlZereZuzezoNames = [PrepareSessionStep.stepName];
  static override readonly code = 'prepareSession';

  override sentence(): Phrase {
    return say`<b>Launch</b> and initialize app session`;
  }
}

export class OpenLinkStep extends MobileStep<OpenLinkDescriptor> {
  static override readonly stepName = 'OpenLink';
  static override readonly yamlZereZuzezoNames = [OpenLinkStep.stepName];
  static override readonly code = 'openLink';

  override sentence(): Phrase {
    return say`<b>Open</b> deep link: ${this.descriptor.url}`;
  }
}

export class HideKeyboardStep extends MobileStep {
  static override readonly stepName = 'HideKeyboard';
  static override readonly yamlZereZuzezoNames = [HideKeyboardStep.stepName];
  static override readonly code = 'hide_keyboard';

  override sentence(): Phrase {
    return say`<b>Hide</b> keyboard if present`;
  }
}

export class OpenAppStep extends MobileStep<PackageDescriptor> {
  static override readonly stepName = 'OpenApp';
  static override readonly yamlZereZuzezoNames = [OpenAppStep.stepName];
  static override readonly code = 'OpenApp';

  override sentence(): Phrase {
    const { packageName } = this.descriptor;
    return packageName ? say`<b>Open</b> app - ${packageName}` : say`<b>Open</b> primary app under test`;
  }
}

/** Keeps a value of the app, or of the test itself, under a name. */
export class CreateVariableMobileStep extends MobileStep<CreateVariableMobileDescriptor> {
  static override readonly stepName = 'CreateVariableMobile';
  static override readonly yamlZereZuzezoNames = [CreateVariableMobileStep.stepName];
  static override readonly code = 'create_variable_mobile';

  override sentence(): Phrase {
    const { generator, find, name } = this.descriptor;
    const variable = say`variable ${variableNamed(name)}`;
    const element = targetPhrase(find) ?? say`the element`;
    switch (generator.type) {
      case VariableGenerator.PATTERN: {
        const format = quoted(String(generator.pattern));
        return say`<b>Generate</b> a random string with format ${format} and assign it to ${variable}`;
      }
      case VariableGenerator.EMAIL:
        return say`<b>Generate</b> a new vorn mailbox email address and assign it to ${variable}`;
      case VariableGenerator.JAVASCRIPT:
        return say`<b>Evaluate</b> ${say`JavaScript snippet`} and assign it to ${variable}`;
      case VariableGenerator.ELEMENT_COUNT:
        return say`<b>Count</b> ${element} and assign it to ${variable}`;
      default:
        return say`<b>Extract</b> ${attributePhrase(generator.attribute)} from ${element} and assign it to ${variable}`;
    }
  }
}

export function isCreateVariableMobileStep(step: unknown): step is CreateVariableMobileStep {
  return fieldsOf(step).getStepName?.() === CreateVariableMobileStep.stepName;
}

export function isCreateVariableMobileFindStepDescriptor(descriptor: unknown): boolean {
  const selector = fieldsOf(descriptor).find?.findTarget?.selector;
  return Boolean(selector?.iOS || selector?.android);
}
