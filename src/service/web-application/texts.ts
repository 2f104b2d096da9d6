/*
 * Holds the wording of the web application in English and Japanese, and puts times into words. The
 * English table defines which keys exist, and the types hold the Japanese one to the same set.
 * Components take the language from the context and get a function that looks up a key and fills
 * in its values. The time functions are given the language as an argument, so they also work
 * outside a component.
 */
import { createContext, useContext } from 'react';

/**
 * A name in braces is a placeholder that the caller fills, as {count} in 'test.steps'. Some keys
 * are put together at run time, as resultOf does with 'run.' and the outcome, so a search for the
 * whole key does not find each use.
 */
const en = {
  'login.title': 'Train tests without code',
  'login.text': 'Use your application in a real browser. vorn turns what you do into a test.',
  'login.button': 'Log in',
  'login.failed': 'The log-in did not succeed. Please try again.',
  'login.done': 'You are logged in',
  'login.refused': 'The log-in was refused',
  'login.return': 'Go on in the vorn desktop application. You can close this page.',
  'login.open': 'Open vorn',
  logout: 'Log out',
  'logout.title': 'Log out while a test is being trained?',
  'logout.text': 'The trainer and its browser close, and steps that are not saved are lost.',
  'logout.stay': 'Stay logged in',
  workspace: 'Workspace',
  branch: 'Branch',
  language: 'Language',
  tests: 'Tests',
  'tests.new': 'New test',
  'tests.empty': 'Your tests appear here. Start with “New test”.',
  'tests.reader': 'There are no tests yet.',
  'tests.none': 'Train your first test',
  'tests.none.text':
    'Give it a name and the address of a page. A browser opens, and what you do there becomes the test.',
  'test.steps': '{count} steps',
  'test.step': '1 step',
  'test.saved': 'saved {time}',
  'test.request': '1 request',
  'test.requests': '{count} requests',
  'test.type': 'Browser test',
  'test.type.api': 'API test',
  'test.edit': 'Edit in the trainer',
  'test.edit.api': 'Edit the requests',
  'test.run': 'Run',
  'test.noSteps': 'This test has no steps yet.',
  'test.missing': 'This test does not exist any more, or not on this branch.',
  runs: 'Last runs',
  'run.at': 'Run on {time}',
  'run.test': 'Open the test',
  'run.missing': 'The result of this run is not there any more.',
  'run.running': 'Running',
  'run.passed': 'Passed',
  'run.failed': 'Failed',
  'run.failed.in': 'Failed in step {step}',
  'run.stopped': 'Stopped',
  'run.step.healed': 'Healed: it has changed, and is now the {reason}.',
  'run.step.failed': 'Failed: {reason}',
  'run.step.unmet': 'The condition does not hold.',
  'run.step.passed.sign': 'Passed',
  'run.step.healed.sign': 'Healed',
  'run.step.failed.sign': 'Failed',
  'run.step.unmet.sign': 'Condition not met',
  'run.step.skipped.sign': 'Did not run',
  'new.title': 'New test',
  'new.kind': 'Kind of test',
  'new.browser': 'Browser',
  'new.browser.text': 'Use a website, as a visitor would',
  'new.api': 'API',
  'new.api.text': 'Send requests, check the answers',
  'new.api.name.example': 'For example: Invoices',
  'new.api.address': 'Address of the API',
  'new.api.start': 'Open the editor',
  'new.name': 'Name',
  'new.name.example': 'For example: Send an invoice',
  'new.address': 'Address of the page to start on',
  'new.address.wrong': 'Enter a complete address, for example https://example.com',
  'new.size': 'Window size',
  'new.width': 'Width',
  'new.height': 'Height',
  'new.environments': 'Environment',
  'new.credentials': 'Credentials',
  'new.none': 'None',
  'new.start': 'Open the browser',
  cancel: 'Cancel',
  'desktop.needed': 'Training needs the vorn desktop application.',
  readOnly: 'You may read this workspace, but not change it.',
  'trainer.initializing': 'The trainer is starting …',
  'trainer.started': 'A test is being trained in the browser beside this window.',
  'trainer.error': 'The trainer could not start. Please try again; the log file tells more.',
  'service.failed': 'The service did not answer. Check the connection, then try again.',
  retry: 'Try again',
  loading: 'Loading …',
  help: 'Help',
  'help.text':
    'Use the page in the browser beside the trainer, and your actions become steps. Play them, change them, save them. The topics tell more.',
  now: 'just now',
};

/**
 * The type refuses a missing or an unknown key, but does not compare placeholders. They must be
 * spelled as in English, though they may stand elsewhere in the sentence, as {step} does in
 * 'run.failed.in'. Singular keys are needed here too, even where the wording equals the plural.
 */
const ja: Record<TextKey, string> = {
  'login.title': 'コードを書かずにテストを作成',
  'login.text': '実際のブラウザーでアプリケーションを操作すると、その操作がテストになります。',
  'login.button': 'ログイン',
  'login.failed': 'ログインできませんでした。もう一度お試しください。',
  'login.done': 'ログインしました',
  'login.refused': 'ログインは拒否されました',
  'login.return': 'vorn デスクトップアプリケーションに戻ってください。このページは閉じてかまいません。',
  'login.open': 'vorn を開く',
  logout: 'ログアウト',
  'logout.title': 'テストのトレーニング中です。ログアウトしますか？',
  'logout.text': 'トレーナーとそのブラウザーが閉じ、保存していないステップは失われます。',
  'logout.stay': 'ログインしたままにする',
  workspace: 'ワークスペース',
  branch: 'ブランチ',
  language: '言語',
  tests: 'テスト',
  'tests.new': '新規テスト',
  'tests.empty': 'テストはここに表示されます。「新規テスト」から始めてください。',
  'tests.reader': 'テストはまだありません。',
  'tests.none': '最初のテストを作成しましょう',
  'tests.none.text': '名前とページのアドレスを入力するとブラウザーが開き、そこでの操作がテストになります。',
  'test.steps': '{count} ステップ',
  'test.step': '1 ステップ',
  'test.saved': '保存：{time}',
  'test.request': '1 リクエスト',
  'test.requests': '{count} リクエスト',
  'test.type': 'ブラウザーテスト',
  'test.type.api': 'APIテスト',
  'test.edit': 'トレーナーで編集',
  'test.edit.api': 'リクエストを編集',
  'test.run': '実行',
  'test.noSteps': 'このテストにはまだステップがありません。',
  'test.missing': 'このテストは存在しないか、このブランチにはありません。',
  runs: '最近の実行',
  'run.at': '実行日時：{time}',
  'run.test': 'テストを開く',
  'run.missing': 'この実行の結果はもうありません。',
  'run.running': '実行中',
  'run.passed': '成功',
  'run.failed': '失敗',
  'run.failed.in': 'ステップ {step} で失敗',
  'run.stopped': '停止',
  'run.step.healed': '修復済み：要素が変わり、現在は {reason} です。',
  'run.step.failed': '失敗：{reason}',
  'run.step.unmet': '条件を満たしていません。',
  'run.step.passed.sign': '成功',
  'run.step.healed.sign': '修復済み',
  'run.step.failed.sign': '失敗',
  'run.step.unmet.sign': '条件不成立',
  'run.step.skipped.sign': '未実行',
  'new.title': '新規テスト',
  'new.kind': 'テストの種類',
  'new.browser': 'ブラウザー',
  'new.browser.text': '訪問者と同じようにサイトを使います',
  'new.api': 'API',
  'new.api.text': 'リクエストを送り、応答を確認します',
  'new.api.name.example': '例：請求書',
  'new.api.address': 'APIのアドレス',
  'new.api.start': 'エディターを開く',
  'new.name': '名前',
  'new.name.example': '例：請求書を送る',
  'new.address': '開始ページのアドレス',
  'new.address.wrong': '完全なアドレスを入力してください。例：https://example.com',
  'new.size': 'ウィンドウサイズ',
  'new.width': '幅',
  'new.height': '高さ',
  'new.environments': '環境',
  'new.credentials': '認証情報',
  'new.none': 'なし',
  'new.start': 'ブラウザーを開く',
  cancel: 'キャンセル',
  'desktop.needed': 'テストの作成には vorn デスクトップアプリケーションが必要です。',
  readOnly: 'このワークスペースは閲覧のみ可能です。',
  'trainer.initializing': 'トレーナーを起動しています…',
  'trainer.started': '隣のブラウザーでテストを作成中です。',
  'trainer.error':
    'トレーナーを起動できませんでした。もう一度お試しください。詳細はログファイルをご覧ください。',
  'service.failed': 'サービスが応答しません。接続を確認してもう一度お試しください。',
  retry: '再試行',
  loading: '読み込み中…',
  help: 'ヘルプ',
  'help.text':
    'トレーナーの横のブラウザーでページを操作すると、操作がステップになります。ステップは再生、変更、保存できます。詳しくは各トピックをご覧ください。',
  now: 'たった今',
};

/**
 * Taken from the table itself, which is why `en` has no type of its own: declared as a record of
 * strings, it would accept any key.
 */
export type TextKey = keyof typeof en;
/**
 * These codes also go to Intl, so they must be valid language tags. Another one needs an entry in
 * both records below and a case in preferredLanguage, which otherwise falls back to English.
 */
export type Language = 'en' | 'ja';

/**
 * Each language is named in itself, so that people can find theirs whatever the page is set to.
 */
export const languages: Record<Language, string> = { en: 'English', ja: '日本語' };
const texts: Record<Language, Record<TextKey, string>> = { en, ja };

/**
 * A stored choice goes before the browser's language. Comparing the beginning lets 'ja-JP' count
 * as Japanese; anything else, such as 'de', gives English.
 */
export function preferredLanguage(): Language {
  const stored = localStorage.getItem('vorn.language') ?? navigator.language;
  return stored.startsWith('ja') ? 'ja' : 'en';
}

/**
 * English applies to components that stand under no provider.
 */
export const LanguageContext = createContext<Language>('en');

/**
 * As a hook, it must be called at the top of a component, but the function it returns may be used
 * anywhere, even in a condition. That function is a new one at each drawing, so an effect that
 * depended on it would run each time.
 */
export function useText() {
  const language = useContext(LanguageContext);
  // A placeholder without a value becomes empty, while 0 is kept: 'test.steps' with a count of 0
  // gives '0 steps'. Because the replacement is a function, a value containing '$&' is inserted as
  // it is.
  return (key: TextKey, values: Record<string, string | number> = {}) =>
    texts[language][key].replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''));
}

/** "5 minutes ago", "yesterday", and the day itself when it lies further back. */
export function relativeTime(time: number, language: Language, now = Date.now()): string {
  // Past times are negative, and halves round towards zero: 30 seconds ago gives 0 and 90 seconds
  // ago gives -1. A time in the future, as from a clock that is ahead, is positive and reads as
  // just now.
  const minutes = Math.round((time - now) / 60_000);
  // With 'auto', one day back reads "yesterday" instead of "1 day ago".
  const format = new Intl.RelativeTimeFormat(language, { numeric: 'auto' });
  if (minutes > -1) return texts[language].now;
  // Each check has only a lower bound, so they must run from the nearest span to the furthest.
  if (minutes > -60) return format.format(minutes, 'minute');
  // The limit is checked in minutes before rounding, so 100 minutes give 2 hours, and 23 hours 59
  // minutes still give "24 hours ago".
  if (minutes > -24 * 60) return format.format(Math.round(minutes / 60), 'hour');
  // Days are spans of 24 hours, not calendar days: 36 hours is -1.5, rounds to -1 and reads
  // "yesterday", whatever the date was.
  if (minutes > -7 * 24 * 60) return format.format(Math.round(minutes / 60 / 24), 'day');
  // From seven full days on, the date is written out with its year, in the time zone of the
  // reader's device.
  return new Intl.DateTimeFormat(language, { day: 'numeric', month: 'long', year: 'numeric' }).format(time);
}

/** "1 January at 3:04 PM" */
export const momentOf = (time: number, language: Language): string =>
  new Intl.DateTimeFormat(language, {
    day: 'numeric',
    month: 'long',
    hour: 'numeric',
    minute: '2-digit',
  }).format(time);
