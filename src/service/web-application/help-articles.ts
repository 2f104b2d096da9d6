/*
 * Holds the texts of the help, by topic and then by language. HelpPage takes the topic from the
 * address, shows the article in the person's language and lists the titles of all topics in the
 * order in which they stand here. The topics are also what links in the ui and trainer sources
 * name, so renaming one means changing those links too; the test of the articles fails for a
 * linked topic that is missing. The record type demands every language for each topic, so a new
 * language doesn't compile until all articles have it.
 */
import type { Language } from './texts.ts';

/**
 * One article in one language. Both members are shown as plain text, so markup or a link written
 * into them would appear letter by letter, and examples in double braces stay as they are. The
 * texts quote labels of buttons and state facts such as how long a run waits for a mail. Nothing
 * ties these to the code that they describe, so a change there has to be carried over by hand, in
 * each language. The test looks only at topics and notices neither an outdated text nor
 * translations that say different things.
 */
export interface Article {
  /**
   * HelpPage uses it in three places: as the heading, as the text of the link in the navigation,
   * and in the title of the document, where "Variables" becomes "Variables · vorn". In the
   * navigation it is all that a person sees of an article, so two articles of one language
   * shouldn't share a title. It isn't used to find an article and can be reworded or translated
   * freely, whereas the topic can't.
   */
  title: string;
  /**
   * Shown in this order, each as a paragraph of its own. HelpPage takes the text itself as the
   * React key, so no two paragraphs of one article may be the same. An empty list would leave the
   * page with only its title, because the general help text steps in only where the whole article
   * is missing. The languages needn't have the same number of paragraphs for the types or the
   * page, though keeping them in step makes translations easier to compare. The list is readonly
   * because every rendering shares it.
   */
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
  'adding-assertions': {
    en: {
      title: 'Assertions',
      paragraphs: [
        'An assertion checks that something is as it should be: what an element says, whether a box is ticked, the address of the page, a cookie or a variable.',
        'Choose “Assert” below the steps and click the element in the page. vorn proposes what it says now; change the value, or how it is compared.',
        'An assertion waits a while for what it expects, so a page may take its time.',
      ],
    },
    ja: {
      title: '検証',
      paragraphs: [
        '検証では、要素のテキスト、チェックの有無、ページのアドレス、Cookie、変数などが正しいかどうかを確かめます。',
        'ステップの下の「検証」を選び、ページ内の要素をクリックします。現在の値が入力されるので、値や比較の方法を変更できます。',
        '検証は期待する状態になるまでしばらく待つため、ページの表示に時間がかかっても問題ありません。',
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
  'valid-expressions': {
    en: {
      title: 'Texts that are new in every run',
      paragraphs: [
        'In a text, vorn replaces what stands in double braces.',
        '{{alphaLower:6}} becomes six small letters, {{alphaUpper:6}} six capitals, {{alpha:6}} both, {{digit:4}} four digits, {{alnum:8}} letters and digits.',
        '{{date}} is today, such as 2027-01-31. {{fake.person.firstName}}, {{fake.internet.email}} and {{fake.location.city}} are made up.',
        '{{@price}} is the value of the variable “price”, and {{@price * 2}} twice as much.',
      ],
    },
    ja: {
      title: '実行のたびに変わるテキスト',
      paragraphs: [
        'テキストの中の二重波かっこの部分は、実行時に値に置き換えられます。',
        '{{alphaLower:6}} は小文字 6 文字、{{alphaUpper:6}} は大文字 6 文字、{{alpha:6}} は大文字と小文字、{{digit:4}} は数字 4 桁、{{alnum:8}} は英数字 8 文字になります。',
        '{{date}} は 2027-01-31 のような今日の日付です。{{fake.person.firstName}}、{{fake.internet.email}}、{{fake.location.city}} は架空の値になります。',
        '{{@price}} は変数「price」の値、{{@price * 2}} はその 2 倍です。',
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
  'testing-emails': {
    en: {
      title: 'E-mails',
      paragraphs: [
        '“Create a mailbox” makes a new address in every run and keeps it in a variable. Use it where the page asks for an e-mail address.',
        '“Show inbox” lists the mails that have come. Choose one to check what it says, or open it and go on there, for example with the link that confirms an account.',
        'A run waits up to a minute for the mail.',
      ],
    },
    ja: {
      title: 'メール',
      paragraphs: [
        '「メールボックスを作成」を使うと、実行のたびに新しいアドレスが作られ、変数に保存されます。ページでメールアドレスを入力するときに使ってください。',
        '「受信トレイを表示」で、届いたメールを一覧できます。メールを選んで内容を検証したり、開いてアカウント確認のリンクなどから続けたりできます。',
        '実行時には、メールが届くまで最長 1 分待ちます。',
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
  snippets: {
    en: {
      title: 'JavaScript',
      paragraphs: [
        'A snippet is code that a step runs in the page. What its last line gives is its value: a step can check it or keep it in a variable.',
        'A reusable snippet is kept for the whole workspace. Its parameters are known in the code by their names, and each step can give them other values.',
      ],
    },
    ja: {
      title: 'JavaScript',
      paragraphs: [
        'スニペットは、ステップがページ内で実行するコードです。最後の行の結果が値になり、検証したり変数に保存したりできます。',
        '再利用可能なスニペットは、ワークスペース全体で使えます。パラメーターはコードの中で名前で参照でき、ステップごとに別の値を指定できます。',
      ],
    },
  },
  'api-test-scripts': {
    en: {
      title: 'Scripts of API tests',
      paragraphs: [
        '“Script before” runs before a request is sent, “Script after” when its answer is there. They are written as for Postman collections, with “pm”.',
        'pm.environment.set("token", pm.response.json().token) keeps a part of the answer. Later requests use it as {{@token}}.',
        'pm.test("It is paid", () => pm.expect(pm.response.json().paid).to.equal(true)) is a check of its own.',
      ],
    },
    ja: {
      title: 'API テストのスクリプト',
      paragraphs: [
        '「事前スクリプト」はリクエストの送信前に、「事後スクリプト」は応答を受け取った後に実行されます。Postman のコレクションと同じように「pm」を使って書きます。',
        'pm.environment.set("token", pm.response.json().token) で応答の一部を保存できます。後のリクエストでは {{@token}} として使えます。',
        'pm.test("It is paid", () => pm.expect(pm.response.json().paid).to.equal(true)) と書くと、独自の検証になります。',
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
