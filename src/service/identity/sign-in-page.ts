/*
 * Builds the two HTML pages on which a person answers a log-in: one asks whether to continue as
 * the given user or to refuse, the other asks for a key that stands in a file. Both hand `page` a
 * callback for the inside of the form; `page` chooses the language first and then calls it with
 * that language's texts, so heading and content agree. The form posts to the `query` it was given.
 * Nothing is decided here: whether a key was wrong comes in from the caller.
 */
import { html, raw } from 'hono/html';
import { cssVariables } from '../../ui/shell/theme/tokens.ts';

/**
 * Both languages need the same keys: `page` passes either one to callbacks typed after `en`, so a
 * key missing in `ja` doesn't compile. `continueAs` is a function because the name stands at the
 * end in English and at the start in Japanese.
 */
const texts = {
  en: {
    title: 'Log in to vorn',
    continueAs: (name: string) => `Continue as ${name}`,
    refuse: 'Refuse',
    note: 'This is the local identity provider. It knows one person.',
    whose: 'Log in from the vorn application, or show that this service is yours: only you can read its key.',
    key: 'Key, from the file',
    wrong: 'This is not the key.',
    go: 'Continue',
  },
  ja: {
    title: 'vorn にログイン',
    continueAs: (name: string) => `${name} として続行`,
    refuse: '拒否する',
    note: 'ローカルの ID プロバイダーです。登録されているユーザーは 1 人だけです。',
    whose:
      'vorn アプリケーションからログインするか、このサービスがご自分のものであることをキーで示してください。キーを読めるのは本人だけです。',
    key: '次のファイルにあるキー',
    wrong: 'キーが違います。',
    go: '続行',
  },
};

/**
 * Joined once, when the module loads: the entries `--a` with `1px` and `--b` with `red` become
 * `--a: 1px; --b: red`, ready to stand inside `:root { }`.
 */
const variables = Object.entries(cssVariables)
  .map(([name, value]) => `${name}: ${value}`)
  .join('; ');

type Content = ReturnType<typeof html>;

/**
 * Both buttons share the name `decision`, and a browser sends only the value of the one pressed,
 * `allow` or `refuse`. `html` escapes the name and the address.
 */
export function signInPage(user: { name: string; email: string }, query: string, language?: string) {
  return page(
    query,
    language,
    text => html`<p>${text.note}</p>
  <button name="decision" value="allow" autofocus>${text.continueAs(user.name)}<small>${user.email}</small></button>
  <button name="decision" value="refuse">${text.refuse}</button>`,
  );
}

/** For a log-in that was not begun by the application: any account of the machine can open this page. */
export function keyPage(file: string, isWrong: boolean, query: string, language?: string) {
  // The button has no name, so the form posts `key` alone. As the only button it gets the accent
  // colour through `:only-of-type`.
  return page(
    query,
    language,
    text => html`<p>${text.whose}</p>
  <label>${text.key} <code>${file}</code>
    <input name="key" type="password" required autofocus autocomplete="off">
  </label>
  ${isWrong ? html`<p role="alert">${text.wrong}</p>` : ''}
  <button>${text.go}</button>`,
  );
}

function page(query: string, language = 'en', content: (text: typeof texts.en) => Content): Content {
  // `ja` and `ja-JP` give Japanese; anything else, such as `fr`, gives English, and so does a
  // missing language through the default.
  const lang = language.startsWith('ja') ? 'ja' : 'en';
  const text = texts[lang];
  // `raw` keeps quotes in the CSS values as they are: `html` would turn them into entities, which
  // browsers don't decode inside `<style>`.
  return html`<!doctype html>
<html lang="${lang}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${text.title}</title>
<style>
  @font-face { font-family: 'Inter Variable'; font-weight: 100 900; src: url(/static/inter.woff2) }
  :root { ${raw(variables)} }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: var(--ground-soft);
    color: var(--ink); font: var(--type-text); font-size: 0.875rem; line-height: 1.25rem }
  form { width: 320px; padding: 32px; background: var(--ground); border: 1px solid var(--line);
    border-radius: var(--radius-large) }
  i { display: block; width: 32px; height: 32px; border-radius: var(--radius); background: var(--accent);
    color: var(--on-accent); font-size: 1.25rem; font-style: normal; font-weight: 700; line-height: 2rem; text-align: center }
  h1 { font-size: 1.125rem; line-height: 1.75rem; font-weight: 600; margin: 16px 0 4px }
  p { margin: 0 0 24px; color: var(--ink-soft) }
  button { width: 100%; min-height: 40px; margin-top: 8px; padding: 8px 16px; border: 1px solid var(--line);
    border-radius: var(--radius); background: var(--ground); color: inherit; font: inherit; font-weight: 600; cursor: pointer }
  button[value=allow], button:only-of-type { background: var(--accent); border-color: var(--accent); color: var(--on-accent) }
  button:focus-visible, input:focus-visible { outline: 2px solid var(--accent); outline-offset: 2px }
  small { font: inherit; font-weight: 400; display: block }
  code { display: block; overflow-wrap: anywhere; color: var(--ink-soft) }
  input { box-sizing: border-box; width: 100%; height: 40px; margin-top: 8px; padding: 0 12px; font: inherit;
    border: 1px solid var(--ink-faint); border-radius: var(--radius) }
  [role=alert] { margin: 8px 0; color: var(--bad) }
</style>
<form method="post" action="${query}">
  <i aria-hidden="true">v</i>
  <h1>${text.title}</h1>
  ${content(text)}
</form>
</html>`;
}
