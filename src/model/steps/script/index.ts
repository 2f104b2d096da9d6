/**
 * The script step model's public face. Several classes share their names with the trainer's steps: they are other
 * classes, so import them under a name of their own (`import { ClickStep as ScriptClickStep }`).
 */
export * from './action.ts';
export * from './condition-action.ts';
export type * from './descriptors.ts';
export * from './extract-action.ts';
export * from './find-action.ts';
export * from './javascript-action.ts';
export * from './key-press.ts';
export * from './script-values.ts';
export * from './step.ts';
export * from './value-actions.ts';
export * from './vocabulary.ts';
