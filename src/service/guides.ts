/*
 * Describes, purely as data, a guided tour in which a new user logs in to a small shop, adds a
 * check, plays the test and saves it. The steps point either at controls of the trainer or at
 * elements of the shop's page, and each brings its title and text in English and Japanese. Nothing
 * is carried out here: the tour is exported as one record under the id "first-test", and its
 * selectors have to agree with the markup they point at.
 */
import type { GuideRecord, GuideStep } from '../ui/shell/guides/guide.ts';

/**
 * Builds an attribute selector: "play-button" gives [data-pendo-id="trainer-play-button"].
 * Renaming such an attribute in the trainer leaves the step without its anchor. The name goes in
 * unescaped, so it must not contain a double quote.
 */
const inTrainer = (name: string) => `[data-pendo-id="trainer-${name}"]`;
/**
 * Page and selector belong together and are spread into the step that asks for a click on the
 * heading.
 */
const heading = { page: '/invoices.html', anchor: 'main h1' };

/**
 * The order tells the story: the check needs the invoices page, which comes after the log-in.
 * Steps refer to each other by id, so renaming "assert" also means changing `openedBy` in
 * "heading" and "ok". Texts repeat facts from the fields, such as the four characters that `least`
 * demands for the password, and both languages must change with them.
 */
const steps: GuideStep[] = [
  {
    id: 'list',
    place: 'trainer',
    anchor: inTrainer('step-list'),
    advance: 'next',
    title: { en: 'This is your test', ja: 'これがテストです' },
    text: {
      en: 'Each line is a step. So far the test only opens a small shop. You add the rest by using its page.',
      ja: '1 行が 1 つのステップです。今は小さなショップを開くだけです。続きは、ページを操作して追加します。',
    },
  },
  {
    id: 'email',
    place: 'page',
    page: '/',
    anchor: '#email',
    advance: 'typed',
    title: { en: 'Log in, as a customer would', ja: 'お客さまのようにログインします' },
    text: {
      en: 'Type any e-mail address, for example ann@example.com.',
      ja: 'メールアドレスを入力してください。例：ann@example.com',
    },
  },
  {
    id: 'password',
    place: 'page',
    page: '/',
    anchor: '#password',
    advance: 'typed',
    least: 4,
    title: { en: 'Now a password', ja: '次はパスワードです' },
    text: {
      en: 'Any four characters open this shop.',
      ja: 'このショップは、どの 4 文字でも開きます。',
    },
  },
  {
    id: 'log-in',
    place: 'page',
    page: '/',
    anchor: '#submit',
    advance: 'click',
    title: { en: 'Log in', ja: 'ログイン' },
    text: {
      en: 'Click the button, or press Enter.',
      ja: 'ボタンをクリックするか、Enter キーを押してください。',
    },
  },
  {
    id: 'steps',
    place: 'trainer',
    anchor: inTrainer('step-list'),
    advance: 'next',
    title: { en: 'What you did is a test now', ja: '操作がテストになりました' },
    text: {
      en: 'Everything you do in the page is written down here, in words.',
      ja: 'ページでの操作は、すべてここに言葉で記録されます。',
    },
  },
  {
    id: 'assert',
    place: 'trainer',
    anchor: inTrainer('toolbar-add-assertion-button'),
    advance: 'click',
    title: { en: 'Add a check', ja: '検証を追加します' },
    text: {
      en: 'A test also has to see whether the page is right. Click here, then choose what to check.',
      ja: 'テストでは、ページが正しいかどうかも確かめます。ここをクリックして、確かめるものを選びましょう。',
    },
  },
  {
    id: 'heading',
    place: 'page',
    openedBy: 'assert',
    ...heading,
    advance: 'click',
    title: { en: 'Click the heading', ja: '見出しをクリックしてください' },
    text: {
      en: 'Whoever sees “Invoices” is logged in. Click it, or press Enter, and the test will look for it.',
      ja: '「Invoices」が見えれば、ログインできています。クリックするか Enter キーを押すと、テストがこの見出しを確かめます。',
    },
  },
  {
    id: 'ok',
    place: 'trainer',
    openedBy: 'assert',
    anchor: inTrainer('save-cancel-pair-ok'),
    advance: 'click',
    title: { en: 'This is what is checked', ja: '検証の内容です' },
    text: {
      en: 'The heading has to read “Invoices”. Click OK to add the check.',
      ja: '見出しが「Invoices」であることを確かめます。OK をクリックして追加します。',
    },
  },
  {
    id: 'play',
    place: 'trainer',
    anchor: inTrainer('play-button'),
    advance: 'click',
    title: { en: 'Let it run by itself', ja: '自動で実行してみましょう' },
    text: {
      en: 'Click here and watch the browser: vorn repeats everything you did.',
      ja: 'ここをクリックしてブラウザーをご覧ください。vorn が操作をすべて繰り返します。',
    },
  },
  {
    id: 'save',
    place: 'trainer',
    after: [inTrainer('pause-button'), inTrainer('play-button')],
    anchor: inTrainer('save-test-button'),
    advance: 'click',
    title: { en: 'Save your test', ja: 'テストを保存します' },
    text: {
      en: 'The sign at each step says how it went. Saved, the test can run again at any time.',
      ja: '各ステップの印が結果です。保存すると、テストをいつでも実行できます。',
    },
  },
];

/** What new users are led through. */
export const guides: GuideRecord[] = [{ id: 'first-test', steps }];
