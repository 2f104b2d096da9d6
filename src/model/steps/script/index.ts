/**
 * The script step model's public face. Several classes share their names with the trainer's steps: they are other
 * classes, so import them under a name of their own (`import { ClickStep as ScriptClickStep }`). What nothing here
 * calls is for services that read or write scripts.
 */
export * from './action.ts';
export * from './bare-step.ts';
export * from './browser-steps.ts';
export * from './check-steps.ts';
export * from './classes.ts';
export * from './condition-action.ts';
export * from './condition-steps.ts';
export * from './cookie-steps.ts';
export * from './cookie-utils.ts';
export * from './create-variable-step.ts';
export type * from './descriptors.ts';
export * from './element-step.ts';
export * from './email-find.ts';
export * from './entry-args.ts';
export * from './evaluate-steps.ts';
export * from './extract-action.ts';
export * from './find-action.ts';
export * from './flow-snippets.ts';
export * from './importer.ts';
export * from './input-steps.ts';
export * from './javascript-action.ts';
export * from './key-press.ts';
export type * from './mobile-descriptors.ts';
export * from './mobile-sentence.ts';
export * from './mobile-steps.ts';
export * from './perform-assertion.ts';
export * from './pointer-steps.ts';
export * from './press-args.ts';
export * from './request-steps.ts';
export * from './script-values.ts';
export * from './scroll-step.ts';
export * from './step.ts';
export * from './step-adapter.ts';
export * from './tab-steps.ts';
export * from './undoing.ts';
export * from './value-actions.ts';
export * from './version2-step.ts';
export * from './visit-url-step.ts';
export * from './vocabulary.ts';
