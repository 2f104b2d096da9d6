/** Every text of the application, as its English files hold them: a text that is not there does not compile. */
type Keys =
  | keyof typeof import('../../../resources/texts/en/accessibility-report.json')
  | keyof typeof import('../../../resources/texts/en/api-test-editor.json')
  | keyof typeof import('../../../resources/texts/en/api-test-files.json')
  | keyof typeof import('../../../resources/texts/en/api-test-generation.json')
  | keyof typeof import('../../../resources/texts/en/api-test-results.json')
  | keyof typeof import('../../../resources/texts/en/charts.json')
  | keyof typeof import('../../../resources/texts/en/database-query.json')
  | keyof typeof import('../../../resources/texts/en/form-accessibility.json')
  | keyof typeof import('../../../resources/texts/en/form-assertion.json')
  | keyof typeof import('../../../resources/texts/en/form-auth-code.json')
  | keyof typeof import('../../../resources/texts/en/form-condition.json')
  | keyof typeof import('../../../resources/texts/en/form-cookies.json')
  | keyof typeof import('../../../resources/texts/en/form-create-variable.json')
  | keyof typeof import('../../../resources/texts/en/form-email.json')
  | keyof typeof import('../../../resources/texts/en/form-find.json')
  | keyof typeof import('../../../resources/texts/en/form-flow-options.json')
  | keyof typeof import('../../../resources/texts/en/form-javascript.json')
  | keyof typeof import('../../../resources/texts/en/form-mobile.json')
  | keyof typeof import('../../../resources/texts/en/form-page-steps.json')
  | keyof typeof import('../../../resources/texts/en/form-test-details.json')
  | keyof typeof import('../../../resources/texts/en/form-use-variable.json')
  | keyof typeof import('../../../resources/texts/en/form-waits.json')
  | keyof typeof import('../../../resources/texts/en/guides.json')
  | keyof typeof import('../../../resources/texts/en/kit.json')
  | keyof typeof import('../../../resources/texts/en/links.json')
  | keyof typeof import('../../../resources/texts/en/menus.json')
  | keyof typeof import('../../../resources/texts/en/mobile-debug.json')
  | keyof typeof import('../../../resources/texts/en/mobile-devices.json')
  | keyof typeof import('../../../resources/texts/en/mobile-trainer.json')
  | keyof typeof import('../../../resources/texts/en/proxy-check.json')
  | keyof typeof import('../../../resources/texts/en/release-notes.json')
  | keyof typeof import('../../../resources/texts/en/runs.json')
  | keyof typeof import('../../../resources/texts/en/session.json')
  | keyof typeof import('../../../resources/texts/en/settings-file.json')
  | keyof typeof import('../../../resources/texts/en/settings-window.json')
  | keyof typeof import('../../../resources/texts/en/shell-errors.json')
  | keyof typeof import('../../../resources/texts/en/snippets.json')
  | keyof typeof import('../../../resources/texts/en/test-browser.json')
  | keyof typeof import('../../../resources/texts/en/trainer-answers.json')
  | keyof typeof import('../../../resources/texts/en/trainer-dialogs.json')
  | keyof typeof import('../../../resources/texts/en/trainer-failures.json')
  | keyof typeof import('../../../resources/texts/en/trainer-find.json')
  | keyof typeof import('../../../resources/texts/en/trainer-forms.json')
  | keyof typeof import('../../../resources/texts/en/trainer-menus.json')
  | keyof typeof import('../../../resources/texts/en/trainer-pdf.json')
  | keyof typeof import('../../../resources/texts/en/trainer-variables.json')
  | keyof typeof import('../../../resources/texts/en/trainer.json')
  | keyof typeof import('../../../resources/texts/en/troubleshooting.json')
  | keyof typeof import('../../../resources/texts/en/updates.json')
  | keyof typeof import('../../../resources/texts/en/variable-kinds.json')
  | keyof typeof import('../../../resources/texts/en/window-frame.json')
  | keyof typeof import('../../../resources/texts/en/windows.json');
/** Texts that count things have a form for one and one for several. */
type Base<Key> = Key extends `${infer Name}_one` | `${infer Name}_other` ? Name : Key;
export type FullTextKey = Base<Keys>;
type Bare<Key> = Key extends `${string}:${infer Name}` ? Name : never;
export type TextKey = FullTextKey | Bare<FullTextKey>;

/** A key that is written out has to be there; of one that is put together, some text has to fit. */
export type KnownKey<Key extends string> = Key extends TextKey
  ? Key
  : string extends Key
    ? Key
    : [Extract<TextKey, Key>] extends [never]
      ? never
      : Key;

/** How the keys go on that begin in this way. */
export type KeyAfter<Start extends string, Key = TextKey> = Key extends `${Start}${infer End}` ? End : never;
