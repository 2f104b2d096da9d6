/**
 * The page model's public face. What evaluates templates stands apart in `template/`, away from tested pages.
 * `for-hosts.ts` in its folders holds what nothing here calls.
 */
export * from './assertable-attributes.ts';
export * from './find/ancestors.ts';
export * from './find/email.ts';
export * from './find/find-type.ts';
export * from './find/for-hosts.ts';
export * from './find/guards.ts';
export * from './find/hints.ts';
export * from './find/preferences.ts';
export * from './find/shown-values.ts';
export * from './find/types.ts';
export * from './find/wait-until.ts';
export * from './press-place.ts';
export * from './recorded-event.ts';
export * from './reporting.ts';
export * from './selectors/attribute-keys.ts';
export * from './selectors/email-selectors.ts';
export * from './selectors/equality.ts';
export * from './selectors/for-hosts.ts';
export * from './selectors/guards.ts';
export * from './selectors/overrides.ts';
export * from './selectors/selector-store.ts';
export * from './selectors/types.ts';
export * from './selectors/value.ts';
export * from './text/base64.ts';
export * from './text/display-text.ts';
export * from './text/file-names.ts';
export * from './text/for-hosts.ts';
export * from './text/phrase.ts';
export * from './text/script-text.ts';
export * from './text/symbol.ts';
export * from './text/template-patterns.ts';
export * from './text/variable-references.ts';
export * from './text/zerezuzezo-utils.ts';
export * from './uuid.ts';
export * from './variables/for-hosts.ts';
export * from './variables/javascript-descriptor.ts';
export * from './variables/kinds.ts';
export * from './variables/namespace-map.ts';
export * from './variables/records.ts';
export * from './variables/references.ts';
export * from './variables/resolve.ts';
export * from './variables/sources.ts';
export * from './variables/user-namespace.ts';
export * from './variables/value-functions.ts';
