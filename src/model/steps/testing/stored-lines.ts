const button = '{selector_type: "element", tag_name: "button", text: "Save \\"all\\"", uuid: "u1"}';
const find = `find_one(${button})`;
const configured = `find_one({selector: ${button}, configuration: {"ordinalPreference":{"ascending":false,"position":2},"propertyPreferences":{"text":{"comparator":"contains","intended":true,"value":"Sa"}}}, shadowParents: [{selector_type: "element", uuid: "s1"}]}, {selector_type: "element", tag_name: "form", uuid: "u2"}, {"autoHealOptions":{"isAutoHealAuthorized":false},"waitUntil":{"properties":{"u1":["text"]},"timeoutSeconds":30}})`;
const custom =
  'find_all({"foundElementSelectors":{"tag_name":"li","uuid":"u3"},"primarySelectors":{"css_query":"li > a"}})';
const email =
  'find_email({selector: {selector_type: "email", subject: "Hi"}, configuration: {emailPreferences: {from: [{comparator: "contains", value: "@x.org"}]}}})';
const snippet =
  '{"inlineSnippet":{"body":"return \\"{{a}}\\" + 1;\\nx","parameters":[{"default_value":"{{@user.a}}","name":"p"}]},"parameterOverrides":[]}';

/** Every form in which steps are stored, after the name of the step. */
export const storedLines: readonly (readonly [name: string, line: string])[] = [
  ['Click', `${find}.click()`],
  ['Click', `${configured}.click()`],
  ['DoubleClick', `${custom}.double_click()`],
  ['Hover', `${find}.hover()`],
  ['RightClick', `${find}.right_click()`],
  ['ClickAndHold', `${find}.click_and_hold({isHtml5:true})`],
  ['Release', `${find}.release({isHtml5: false, steps: 20})`],
  ['EnterTextOnPage', `${find}.enter_text("a \\\\ \\"b\\"\\n{{alpha:3}}\\u2028")`],
  ['EnterTextOnPage', `${find}.enter_text(user.rows[2]['id'])`],
  ['EnterAuthCode', `${find}.enter_auth_code()`],
  ['SendKeys', `${find}.send_keys({"key":"a","mac":{"key":"a","metaKey":true}},{"key":"Enter"})`],
  ['Select', `${find}.select({index: -1, selector_type: "select", uuid: "o1"}, "exact")`],
  ['SetFiles', `${find}.set_files({id: "f1", name: "a.pdf", size: 12}, {id: "f2", name: "b"})`],
  ['SetFiles', `${find}.set_files()`],
  ['OpenEmail', `${email}.open_email("t1")`],
  ['SwitchContext', 'switch_context_to("root")'],
  ['SwitchContext', 'find_tab("initial").switch_context_to()'],
  ['SwitchContext', 'find_tab({selector_type: "tab", title: "Home", uuid: "t1"}).switch_context_to()'],
  ['SwitchContext', `${find}.switch_context_to()`],
  ['Assert', `${configured}.evaluate_presence("present").assert()`],
  [
    'Assert',
    `${find}.extract_attribute("color", {extraction_type: "css"}).evaluate_condition("contains", "red", {caseInsensitive: true}).assert({observationScope: "element", onFailure: "FailTestAtEnd"})`,
  ],
  ['Assert', `${custom}.count().evaluate_condition("greater_than", user.total).assert()`],
  [
    'Assert',
    `${email}.extract_email_attribute("subject").evaluate_condition("matches_regex", "/^a/i").assert()`,
  ],
  [
    'Assert',
    'find_cookie({name: "sid"}).extract_attribute("value").evaluate_condition("equals", "").assert()',
  ],
  [
    'Assert',
    'get_current_location().extract_attribute("href").evaluate_condition("ends_with", "/x").assert()',
  ],
  [
    'Assert',
    'get_variable_value(user.total).evaluate_condition("equals", "5").assert({onFailure: "ContinueWithWarning"})',
  ],
  [
    'Assert',
    'evaluate_ai_prompt("Is \\"it\\"\\nred?", {"metaPrompt":"m","criteria":["c \\"1\\""]}).assert()',
  ],
  ['If', `${find}.evaluate_presence("not_present").conditional_if()`],
  ['If', `evaluate_js(${snippet}).conditional_if()`],
  ['ElseIf', `conditional_else().${find}.count().evaluate_condition("equals", "2").conditional_else_if()`],
  ['ElseIf', 'conditional_else().evaluate_ai_prompt("Is it red?", {}).conditional_else_if()'],
  ['Else', 'conditional_else()'],
  ['End', 'conditional_end()'],
  ['CreateVariable', 'generate_random_string("{{alpha:6}}-{{@user.a}}").as("code")'],
  ['CreateVariable', 'generate_email_address().as("mail")'],
  ['CreateVariable', `${find}.extract_attribute("innerText").as("total")`],
  ['CreateVariable', `${custom}.count().as("rows")`],
  ['CreateVariable', 'find_cookie({name: "sid"}).extract_attribute("value").as("session")'],
  ['CreateVariable', `evaluate_js(${snippet}).as("sum")`],
  ['EvaluateJavaScript', `evaluate_js(${snippet})`],
  ['EvaluateJavaScript', 'evaluate_js({"encodedJS":"return `1`"})'],
  ['EvaluateFlow', 'evaluate_flow({"flowInvariantId":"i1"}, {"iterations":[{"x":-1}]})'],
  [
    'DatabaseQuery',
    'database_query({"assertions":[{"assertion":"equals","value":-5}],"snippet":{"snippetInvariantId":"q1"},"variables":[{"name":"row"}]})',
  ],
  [
    'SendHttpRequest',
    'send_http_request({"assertions":[{"assertion":"matches_regex","source":"body","value":"/a/"}],"options":{"onFailure":"FailTestAtEnd"},"request":{"headers":{"Content-Type":"a/b"},"method":"GET","url":"{{@app.url}}"}})',
  ],
  ['VisitUrl', 'visit_url("https://a.b/?q=\\"x\\"")'],
  ['VisitUrl', 'visit_url(user.startUrl)'],
  ['Navigate', 'navigate("reload")'],
  ['SetViewport', 'set_viewport({ size : { width : 1000, height : 800 } })'],
  ['SetViewport', 'set_viewport()'],
  ['Wait', 'wait(1500)'],
  ['Echo', 'echo("# Log in\\n{{@user.name}}")'],
  [
    'AwaitTab',
    'await_tab({selector_type: "tab", title: "Inbox", uuid: "t1", configuration: {"propertyPreferences":{"title":{"intended":true}}}})',
  ],
  ['AwaitUploads', 'await_uploads()'],
  ['CheckDownload', 'await_download().check_download({file_name: "a.csv", file_size_bytes: 12})'],
  ['CheckDownload', 'await_pdf({"uuid":"p1"}).check_download({})'],
  ['AccessibilityCheck', 'accessibility_check()'],
  ['AccessibilityCheck', `${find}.accessibility_check({"failOn":{"severity":"minor"},"tags":["wcag2a"]})`],
  ['SetCookie', 'set_cookie({expiry: 5, http_only: true, name: "sid", same_site: "Lax", value: "\\"1\\""})'],
  ['RemoveCookie', 'remove_cookie({ name : "{{@user.cookie}}" })'],
  ['ClearCookies', 'clear_cookies()'],
  ['unknown_verb', `${find}.some_call(1, user.x).unknown_verb("a", {b: [1, 2]})`],
];
