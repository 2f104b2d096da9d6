import type { Language } from './texts.ts';

export interface Article {
  title: string;
  paragraphs: readonly string[];
}

/** By the topics to which the trainer's links lead. */
export const articles: Record<string, Record<Language, Article>> = {
  'guided-tour': {
    en: {
      title: 'The guided tour',
      paragraphs: [
        'The tour leads you through your first test in a small sample shop: you log in there, check what the page shows, let the test run by itself and save it. It takes two minutes.',
        'You can end it at any time. Your steps stay in the trainer.',
      ],
    },
    ja: {
      title: 'ガイドツアー',
      paragraphs: [
        '小さなサンプルショップで、最初のテストを一緒に作ります。ログインし、表示を確かめ、テストを自動で実行して保存するまで、2 分ほどです。',
        'ツアーはいつでも終了できます。ステップはトレーナーに残ります。',
      ],
    },
  },
  'adding-variables': {
    en: {
      title: 'Variables',
      paragraphs: [
        'A variable keeps a value under a name. Where a step takes a text, {{@city}} stands for the value of “city”.',
        '“Variables” below the steps opens the list of all variables with their values. What you enter as a current value counts until the trainer is closed, so you can try the steps with it.',
        '“Variables of the test” are what the test takes in. They are saved with the test, and their default values count in every run that gives no others.',
      ],
    },
    ja: {
      title: '変数',
      paragraphs: [
        '変数は、値に名前を付けて保存します。ステップのテキストに {{@city}} と書くと、「city」の値が使われます。',
        'ステップの下の「変数」から、すべての変数とその値の一覧を開けます。「現在の値」に入力した値はトレーナーを閉じるまで有効なので、その値でステップを試せます。',
        '「テストの変数」は、テストが受け取る変数です。テストと一緒に保存され、実行時に別の値を渡さなければデフォルト値が使われます。',
      ],
    },
  },
  'using-reusable-flows-in-the-trainer': {
    en: {
      title: 'Flows',
      paragraphs: [
        'A flow is a group of steps that several tests can use, for example to log in. When its steps change, they change in every test that uses it.',
        'Select steps and choose “Make a flow of them”, or start a new flow with “Add step” and record into it. “Flows” in the same menu puts a flow that exists already at the cursor.',
        'A flow can also run several times: choose “Edit” in its menu, and then a number, or a variable that holds one.',
        'Changes to a flow reach the other tests when you save.',
      ],
    },
    ja: {
      title: 'フロー',
      paragraphs: [
        'フローは、ログインなど、複数のテストで使えるステップのまとまりです。フローのステップを変更すると、それを使うすべてのテストで変わります。',
        'ステップを選択してフローにまとめるか、「ステップを追加」から新しいフローを始めて記録します。同じメニューの「フロー」から、既存のフローをカーソルの位置に挿入できます。',
        'フローは、決まった回数または変数の値の回数だけ繰り返し実行できます。フローのメニューの「編集」で、実行する回数を選びます。',
        'フローへの変更は、保存するとほかのテストにも反映されます。',
      ],
    },
  },
  'conditional-steps': {
    en: {
      title: 'Conditions',
      paragraphs: [
        'Steps between a condition and its end run only where the condition is met. “Else” begins the steps for all other cases.',
        'In the trainer the sign beside a condition tells whether it was met in the last run.',
      ],
    },
    ja: {
      title: '条件',
      paragraphs: [
        '条件とその終わりの間にあるステップは、条件を満たすときだけ実行されます。「それ以外」のあとには、ほかの場合のステップを置きます。',
        'トレーナーでは、条件の横の印で、前回の実行時に条件を満たしたかどうかがわかります。',
      ],
    },
  },
  'one-time-codes': {
    en: {
      title: 'One-time codes',
      paragraphs: [
        'Some log-ins ask for a code that changes every 30 seconds. A test can enter it if its credentials hold the secret that such codes are made from.',
        'Choose credentials with one-time codes in the settings of the session. “One-time code” in “Add step” then types the current code into the field that you pick.',
      ],
    },
    ja: {
      title: 'ワンタイムコード',
      paragraphs: [
        'ログイン時に、30 秒ごとに変わるコードが必要なサイトがあります。認証情報にコードの元になるシークレットが登録されていれば、テストでコードを入力できます。',
        'セッションの設定で、ワンタイムコード付きの認証情報を選んでください。「ステップを追加」の「ワンタイムコード」で、選択した入力欄に現在のコードが入力されます。',
      ],
    },
  },
  'branches-and-version-control': {
    en: {
      title: 'Branches',
      paragraphs: [
        'On a branch you can change a test without touching what others use. Every test starts on “master”.',
        'The branch stands at the top of the trainer. “New branch” takes your steps along; nothing is on the branch until you save.',
        'When you choose another branch, the trainer shows the test as it was saved there.',
      ],
    },
    ja: {
      title: 'ブランチ',
      paragraphs: [
        'ブランチを使うと、ほかの人が使っているテストに影響を与えずに変更できます。すべてのテストは「master」から始まります。',
        'ブランチはトレーナーの上部に表示されます。「新しいブランチ」は現在のステップを引き継ぎます。保存するまで、ブランチには何も書き込まれません。',
        '別のブランチを選ぶと、そのブランチに保存されたテストが表示されます。',
      ],
    },
  },
  'testing-in-webviews': {
    en: {
      title: 'Web pages inside apps',
      paragraphs: [
        'Some apps show web pages in a WebView. vorn finds the elements of such a page as it does in a browser, so they can be tapped and checked like everything else.',
        'For that the app has to allow it. Android: call WebView.setWebContentsDebuggingEnabled(true) in the build that you test. iOS 16.4 and later: set isInspectable of the WKWebView to true.',
        'Without it the app knows of the page only as one element, or describes it so slowly that the device does not answer in time.',
      ],
    },
    ja: {
      title: 'アプリ内の Web ページ',
      paragraphs: [
        'アプリによっては、Web ページを WebView で表示します。vorn はブラウザーと同じ方法でその要素を見つけるので、ほかの要素と同じようにタップや検証ができます。',
        'そのためには、アプリ側の許可が必要です。Android では、テストするビルドで WebView.setWebContentsDebuggingEnabled(true) を呼び出します。iOS 16.4 以降では、WKWebView の isInspectable を true にします。',
        '許可がないと、ページは 1 つの要素としてしか扱えません。また、画面の情報を時間内に取得できないことがあります。',
      ],
    },
  },
};
