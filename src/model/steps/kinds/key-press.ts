import { isWholePage, quotedText } from '../../../find/selectors/index.ts';
import {
  buildStepArgumentString,
  type FindOptions,
  type Phrase,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { MAX_DOM_EVENT_IDENTIFIERS } from '../base-step.ts';
import { isPasswordField, valuePhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import {
  humanizeKeys,
  keyIsSpecial,
  MODIFIER_KEY_HUMANIZED_MAP,
  type ModifierKey,
  modifierKeys,
} from '../keys.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type { HeldKeys, KeyPress, SendKeysStep as ScriptSendKeysStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { ElementStep } from './element-step.ts';

type PickedModifiers = HeldKeys & { windows?: HeldKeys; mac?: HeldKeys };

export class KeyPressStep extends ElementStep {
  static override readonly type = StepType.KEYPRESS;
  static override readonly refusal = 'No FindDescriptor found for Key Press Step';

  keyInfoArray: KeyPress[];
  canBeCollapsed = true;

  constructor(findDescriptor?: StepFindDescriptor, keyInfoArray: KeyPress[] = [], findOptions?: FindOptions) {
    super(findDescriptor, findOptions);
    this.keyInfoArray = keyInfoArray;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptSendKeysStep,
    context: RebuildContext,
  ): KeyPressStep {
    const { findDescriptor, findOptions } = KeyPressStep.getElementFind(scriptStep, context);
    return new KeyPressStep(findDescriptor, scriptStep.keys, findOptions);
  }

  override generateZerezuzezo(): string {
    const presses = this.keyInfoArray.map(press => buildStepArgumentString({ params: press, legacy: true }));
    return `${this.findDescriptorToZerezuzezo()}.send_keys(${presses.join(',')})`;
  }

  /** Keys pressed one after the other on one element are one step, unless one of them is a shortcut. */
  isCollapsible(previous: unknown): boolean {
    return (
      previous instanceof KeyPressStep &&
      previous.getTargetElementSelector()?.xpath === this.getTargetElementSelector()?.xpath &&
      !hasActiveModifiers(previous.keyInfoArray[0]) &&
      !hasActiveModifiers(this.keyInfoArray[0])
    );
  }

  mergePreviousStep(previous: KeyPressStep): void {
    this.keyInfoArray = [...previous.keyInfoArray, ...this.keyInfoArray];
    this.findDescriptor = previous.findDescriptor;
    this.sourceEventIdentifiers = [...previous.sourceEventIdentifiers, ...this.sourceEventIdentifiers].slice(
      -MAX_DOM_EVENT_IDENTIFIERS,
    );
  }

  getModifiers(press: KeyPress | undefined, withPlatforms = false): PickedModifiers {
    return pickModifiers(press, withPlatforms);
  }

  getActiveModifiers(press: KeyPress | undefined, withPlatforms = false): string[] {
    return activeModifiers(press, withPlatforms);
  }

  hasActiveModifiers(press: KeyPress | undefined): boolean {
    return hasActiveModifiers(press);
  }
}

function pickFlags(press: HeldKeys | undefined): HeldKeys {
  const flags = modifierKeys.filter(flag => press && flag in press);
  return Object.fromEntries(flags.map(flag => [flag, press![flag]]));
}

function pickModifiers(press: KeyPress | undefined, withPlatforms: boolean): PickedModifiers {
  const picked: PickedModifiers = pickFlags(press);
  if (withPlatforms && press?.windows) picked.windows = pickFlags(press.windows);
  if (withPlatforms && press?.mac) picked.mac = pickFlags(press.mac);
  return picked;
}

function activeModifiers(press: KeyPress | undefined, withPlatforms = false): string[] {
  return Object.entries(pickModifiers(press, withPlatforms)).flatMap(([flag, value]) => {
    if (typeof value !== 'object') return value ? [flag] : [];
    return Object.values(value).some(Boolean) ? [flag] : [];
  });
}

const hasActiveModifiers = (press: KeyPress | undefined): boolean => activeModifiers(press).length > 0;

/** As it stands on the key: "Ctrl+S". */
const onKey = (name: string): string => (/^[a-z]$/.test(name) ? name.toUpperCase() : name);

/** One key press with its variants on other platforms: "Default: Ctrl+S, Mac: Cmd+S". */
function humanizeKeyInfo(
  step: KeyPressStep,
  press: KeyPress | undefined,
  name = humanizeKeys([press?.key ?? ''])[0]!,
): string {
  if (!press) return '';
  const text =
    activeModifiers(press)
      .map(flag => `${MODIFIER_KEY_HUMANIZED_MAP[flag as ModifierKey]}+`)
      .join('') +
    (isPasswordField(step) && !keyIsSpecial(press.key)
      ? '•'
      : hasActiveModifiers(press)
        ? onKey(name)
        : name);
  const variants = [
    press.mac?.key && `, Mac: ${humanizeKeyInfo(step, press.mac)}`,
    press.windows?.key && `, Windows: ${humanizeKeyInfo(step, press.windows)}`,
  ].filter(Boolean);
  return variants.length ? `Default: ${text}${variants.join('')}` : text;
}

function sentenceOf(step: KeyPressStep): Phrase {
  const presses = step.keyInfoArray ?? [];
  const isTyping = presses.every(press => !hasActiveModifiers(press) && !press.mac && !press.windows);
  const names = isTyping ? humanizeKeys(presses.map(({ key }) => key)) : [];
  const keys = presses.map((press, at) => humanizeKeyInfo(step, press, names[at])).join(isTyping ? '' : ', ');
  const plain = keys.replace(/^Default: /, '');
  const isText = isTyping && presses.length > 1 && presses.every(({ key }) => [...key].length === 1);
  const said = isText && /[^\s•]/.test(keys) ? quotedText(keys) : keys;
  const target = step.getTargetElementSelector() ?? {};
  const { tag_name = '', inputElementType = '' } = target;
  const isAnywhere = presses.every(({ key, ctrlKey, metaKey }) => ctrlKey || metaKey || key === 'Escape');
  const isWrittenIn = !['a', 'button'].includes(tag_name) && !/^(?:checkbox|radio)$/.test(inputElementType);
  // Nothing that people write in has the keyboard: the page hears of each key.
  const isForPage = isWholePage(target) && !target.spoken_name;
  if (plain === keys && (isForPage || (isAnywhere && !isWrittenIn))) return say`<b>Press</b> ${said}`;
  return plain === keys
    ? say`<b>Press</b> ${said} in ${valuePhrase(step)}`
    : say`<b>Press</b> Default: ${plain} in ${valuePhrase(step)}`;
}

export const keyPressKind = defineKind({
  step: KeyPressStep,
  sentence: sentenceOf,
  translators: {
    keypress: (item: ItemWith<{ keyInfoArray?: KeyPress[] }>, store, findOptions) =>
      new KeyPressStep(createFindDescriptor(item, store), item.keyInfoArray, findOptions),
  },
  scriptSteps: ['SendKeys'],
});
