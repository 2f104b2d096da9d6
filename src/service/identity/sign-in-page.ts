import { html } from 'hono/html';

const texts = {
  en: {
    title: 'Log in to vorn',
    continueAs: 'Continue as',
    refuse: 'Refuse',
    note: 'This is the local identity provider. It knows one person.',
  },
  ja: {
    title: 'vorn にログイン',
    continueAs: '次のユーザーで続行：',
    refuse: '拒否する',
    note: 'ローカルの ID プロバイダーです。登録されているユーザーは 1 人だけです。',
  },
};

export function signInPage(user: { name: string; email: string }, query: string, language = 'en') {
  const lang = language.startsWith('ja') ? 'ja' : 'en';
  const text = texts[lang];
  return html`<!doctype html>
<html lang="${lang}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${text.title}</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #f7f6fb; color: #1d1c26;
    font: 400 14px/20px 'Inter Variable', Inter, system-ui, sans-serif }
  form { width: 320px; padding: 32px; background: #fff; border: 1px solid #e6e4ee; border-radius: 10px }
  i { display: block; width: 32px; height: 32px; border-radius: 8px; background: #5a53c7; color: #fff;
    font: 700 20px/32px system-ui; text-align: center }
  h1 { font-size: 18px; line-height: 28px; font-weight: 600; margin: 16px 0 4px }
  p { margin: 0 0 24px; color: #5c5a6b }
  button { width: 100%; min-height: 40px; margin-top: 8px; padding: 8px 16px; border: 1px solid #e6e4ee;
    border-radius: 6px; background: #fff; color: inherit; font: inherit; font-weight: 600; cursor: pointer }
  button[value=allow] { background: #5a53c7; border-color: #5a53c7; color: #fff }
  button:focus-visible { outline: 2px solid #5a53c7; outline-offset: 2px }
  small { font: inherit; font-weight: 400; display: block }
</style>
<form method="post" action="${query}">
  <i aria-hidden="true">v</i>
  <h1>${text.title}</h1>
  <p>${text.note}</p>
  <button name="decision" value="allow" autofocus>${text.continueAs} ${user.name}<small>${user.email}</small></button>
  <button name="decision" value="refuse">${text.refuse}</button>
</form>
</html>`;
}
