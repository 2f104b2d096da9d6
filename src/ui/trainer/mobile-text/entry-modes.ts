import type { EnterTextDescriptor } from '../../../model/steps/script/index.ts';

/** How the text gets into the field; each but the first has a flag of its own in the step. */
export const EnterTextMode = {
  atOnce: 'atOnce',
  charByChar: 'sendCharByChar',
  nativeKeyboard: 'useNativeKeyboard',
  setValue: 'setValue',
} as const;
export type EnterTextMode = (typeof EnterTextMode)[keyof typeof EnterTextMode];

const flags = {
  [EnterTextMode.charByChar]: 'sendCharByChar',
  [EnterTextMode.nativeKeyboard]: 'useNativeKeyboard',
  [EnterTextMode.setValue]: 'useSetValue',
} as const;
const modesWithFlag = Object.keys(flags) as (keyof typeof flags)[];

/** Only a text that went in at once is entered again where the field did not take all of it. */
export const hasRetry = (mode: EnterTextMode): boolean => mode === EnterTextMode.atOnce;

export const modeOf = (descriptor: Partial<EnterTextDescriptor>): EnterTextMode =>
  modesWithFlag.find(mode => descriptor[flags[mode]]) ?? EnterTextMode.atOnce;

/** The descriptor with what belongs to the mode, and without what does not. */
export function withMode(
  descriptor: EnterTextDescriptor,
  mode: EnterTextMode,
  disableRetryOnFailure: boolean,
): EnterTextDescriptor {
  const {
    sendCharByChar: _,
    useNativeKeyboard: __,
    useSetValue: ___,
    doNotRetry: ____,
    ...rest
  } = descriptor;
  return {
    ...rest,
    ...(mode !== EnterTextMode.atOnce && { [flags[mode]]: true }),
    ...(hasRetry(mode) && disableRetryOnFailure && { doNotRetry: true }),
  };
}
