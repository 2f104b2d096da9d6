import { expect, test, vi } from 'vitest';
import { ElementSelectorStore } from '../../find/selectors/index.ts';
import { inEnglish } from '../page/index.ts';
import {
  EchoStep,
  ExecuteFlowStep,
  FlowValidation,
  generateHumanizedSteps,
  getEchoHeading,
  getPriorSwitchContextStep,
  type StepIndex,
  sentenceOfScript,
  sentenceOfStored,
  stepDescription,
  type TrainerStep,
  ZerezuzezoImporter,
} from './index.ts';
import { importFlowSteps } from './script/index.ts';

const variables = () => ({
  'user.total': { name: 'user.total', humanizedName: 'total', variableType: 'input', value: '5' },
});
const snippets = { i: { id: 's', invariant_id: 'i', name: 'Sum  up', body: 'return 1' } };

function stepsOf(script: string): TrainerStep[] {
  const target = { steps: [], flowSelectors: new ElementSelectorStore() };
  const importer = new ZerezuzezoImporter(target, variables(), snippets);
  importer.run({ script });
  return importer.flowSteps.steps;
}

const humanize = (steps: TrainerStep[], prefix: StepIndex = []) => generateHumanizedSteps(prefix, steps, {});

const save = 'find_one({selector_type: "element", tag_name: "button", text: "Save", uuid: "b"})';
const paid =
  'find_one({selector_type: "element", tag_name: "td", text: "Paid", spoken_kind: "cell", spoken_name: "Paid", spoken_row: "Ann", spoken_value: "Status", uuid: "p"})';
const field = (rest: string) =>
  `find_one({selector_type: "element", tag_name: "INPUT", label: "Mail", uuid: "f"${rest}})`;
const list = 'find_one({selector_type: "element", tag_name: "select", name: "size", uuid: "l"})';
const rows = 'find_all({"primarySelectors":{"xpath":"//li"}})';
const button =
  'find_first({"foundElementSelectors":{"tag_name":"BUTTON","uuid":"x"},"primarySelectors":{"css_query":"a  b"}})';
const waiting = (properties: string) =>
  `find_one({selector_type: "element", tag_name: "button", text: "Save", uuid: "b"}, {selector_type: "element", uuid: "a"}, {"waitUntil":{"properties":${properties},"timeoutSeconds":30}})`;

test.each([
  [`${save}.click()`, 'Click on the "Save" button'],
  [`${save}.click({heldMs: 1200, ctrlKey: true})`, 'Ctrl+click on the "Save" button for 1.2 seconds'],
  [`${button}.hover()`, 'Hover over first <button> element matching css query "a b"'],
  [`find_any({"primarySelectors":{"xpath":"//li"}}).click()`, 'Click on any element matching xpath "//li"'],
  [`${save}.click_and_hold({isHtml5:true})`, 'Simulate click and hold on the "Save" button'],
  [`${save}.release({isHtml5: false, steps: 20})`, 'Release on the "Save" button'],
  [`${field('')}.enter_text("a@b.c")`, 'Enter "a@b.c" in the "Mail" text field'],
  [
    `${field(', inputElementType: "password"')}.enter_text("secret")`,
    'Enter password in the "Mail" text field',
  ],
  [
    `${field(', inputElementType: "password"')}.send_keys({"key":"s"},{"key":"Enter"})`,
    'Press •[ENTER] in the "Mail" text field',
  ],
  [`${field('')}.enter_text(user.total)`, 'Enter the value of variable "total" in the "Mail" text field'],
  [
    `${field('')}.send_keys({"ctrlKey":true,"key":"s","mac":{"key":"s","metaKey":true}})`,
    'Press Default: Ctrl+S, Mac: Cmd+S in the "Mail" text field',
  ],
  [`${save}.send_keys({"ctrlKey":true,"key":"s"})`, 'Press Ctrl+S'],
  [`${save}.send_keys({"key":"Escape"})`, 'Press [ESCAPE]'],
  [`${save}.send_keys({"key":"Enter"})`, 'Press [ENTER] in the "Save" button'],
  [`${field('')}.send_keys({"key":"l"},{"key":"a"})`, 'Press "la" in the "Mail" text field'],
  [`${list}.select({position: "3"}, "exact")`, 'Select the third option from the "size" list'],
  [`${list}.select({position: 0}, "exact")`, 'Clear the selected value from the "size" list'],
  [
    `${list}.select({index: 4}, "exact")`,
    'Select the option from the "size" list position equals the value of "5"',
  ],
  [
    `${list}.select({text: "{{@user.total}}"}, "exact")`,
    'Select the option from the "size" list using the variable "total"',
  ],
  [
    `${list}.select({text: "{{@user.total}} kg"}, "exact")`,
    'Select the option from the "size" list using "{{@user.total}} kg"',
  ],
  [`${save}.set_files({name: "a.csv"}, {name: "b"})`, 'Set file input to "a.csv","b"'],
  ['switch_context_to("root")', 'Switch context to the root frame'],
  ['find_tab("initial").switch_context_to()', 'Switch context to the initial tab'],
  [
    'find_email({selector: {selector_type: "email", subject: "Hi"}}).open_email("t")',
    'Open the email with the exact subject of "Hi"',
  ],
  [`${save}.evaluate_presence("present").assert()`, 'Assert presence of the "Save" button'],
  [`${save}.evaluate_presence("not_present").conditional_if()`, 'IF the "Save" button is absent'],
  [
    `${waiting('{"b":["text","id"]}')}.evaluate_presence("present").assert()`,
    'Wait up to 30 seconds until target element matching Text and ID attributes is present',
  ],
  [
    `${waiting('{"a":["text"]}')}.evaluate_presence("present").assert()`,
    'Wait up to 30 seconds until ancestor element matching Text attribute is present',
  ],
  [
    `${rows}.count().evaluate_condition("greater_than", "3").assert()`,
    'Assert count of all elements matching xpath "//li" is greater than "3"',
  ],
  [
    `${save}.extract_attribute("title").evaluate_condition("ends_without", user.total).assert()`,
    'Assert "title" of the "Save" button ends without the value of the variable "total"',
  ],
  [
    'get_current_location().extract_attribute("href").evaluate_condition("contains", "/a").assert()',
    'Assert whole address of current URL contains "/a"',
  ],
  [
    `${save}.extract_attribute("innerText").evaluate_condition("equals", "{{@web.defaults.credentials.password}}", {"caseInsensitive":true}).assert()`,
    'Assert text of the "Save" button equals "{{@app.defaults.password}}", ignoring upper and lower case',
  ],
  [
    `${paid}.extract_attribute("innerText").evaluate_condition("equals", "Open").assert()`,
    'Assert text of "Status" in the row "Ann" equals "Open"',
  ],
  [
    `${paid}.extract_attribute("innerText").as("state")`,
    'Extract text from "Status" in the row "Ann" and assign it to variable "state"',
  ],
  [`${paid}.evaluate_presence("present").assert()`, 'Assert presence of the "Paid" cell in the row "Ann"'],
  [
    'conditional_else().evaluate_ai_prompt("Is it\\nblue?",{}).conditional_else_if()',
    'ELSE IF GenAI Assert: Is it blue?',
  ],
  [
    'conditional_else().get_variable_value(user.total).evaluate_condition("equals", "5").conditional_else_if()',
    'ELSE IF value of variable "total" equals "5"',
  ],
  [
    'get_variable_value(user.total).evaluate_presence("not_present").assert()',
    'Assert value of variable "total" is absent',
  ],
  [
    'generate_random_string("{{alpha:6}}").as("code")',
    'Generate a random string with format "{{alpha:6}}" and assign it to variable "code"',
  ],
  [
    'find_cookie({name: "sid"}).extract_attribute("value").as("s")',
    'Extract value of the cookie with name "sid" and assign it to variable "s"',
  ],
  ['evaluate_js({"snippetInvariantId":"i"})', 'Evaluate reusable JavaScript snippet "Sum up"'],
  [
    'evaluate_js({"snippetInvariantId":"gone"}).conditional_if()',
    'IF reusable JavaScript snippet (DELETED: gone) returns true',
  ],
  [
    'database_query({assertions: [{assertion: "equals"}], snippet: {inlineSnippet: {name: "Users"}, parameterOverrides: []}, variables: [{name: "id"}]})',
    'Execute one-time database query "Users", make 1 assertion against the result, and create variable "id" from it',
  ],
  [
    'send_http_request({"assertions":[{"assertion":"equals","source":"status","value":200}],"method":"post","url":"https://a.b","variables":[{"name":"id","source":"json","target":"id"}]})',
    'Send POST request to "https://a.b"; assert the status equals "200"; and store "id" of the JSON body in variable "id"',
  ],
  ['visit_url(user.total)', 'Visit URL assigned to variable "total"'],
  ['navigate("typed_url")', 'Visit a typed URL'],
  ['wait(1500)', 'Wait for 1.5 seconds'],
  ['set_viewport({ size : { height : 800 } })', 'Set viewport size to height 800'],
  [
    'set_cookie({domain: "a.b", name: "a", value: "1"})',
    'Set cookie "a" with value "1" and advanced options',
  ],
  ['await_tab({selector_type: "tab", url: "https://a.b"})', 'Wait for the tab with URL "https://a.b"'],
  [
    'await_download().check_download({file_name: "a.csv", file_size_bytes: 9})',
    'Assert file name equals "a.csv" for download "a.csv"\tAssert size equals 9 for download "a.csv"',
  ],
  ['set_viewport()', 'Set viewport size'],
  ['navigate("back")', 'Go back to the page before'],
  ['await_pdf({"uuid":"t"}).check_download({})', 'Testing PDF: Assert file downloaded'],
  [
    'accessibility_check({"failOn":{"severity":"serious"},"runInMainFrame":true})',
    'Run an accessibility check against the current page. Fail on serious severity or worse.',
  ],
])('%s', (line, sentence) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(humanize(stepsOf(line)).map(record => record.step)).toEqual([sentence]);
});

test('records tell where a step stands and which flow it is', () => {
  const flow = { id: 'f1', invariant_id: 'f', flow_type: 'login', description: 'Log in' };
  const steps = [...stepsOf('wait(1)'), new ExecuteFlowStep({ flowInvariantId: 'f', flow })];
  expect(humanize(steps, [2])).toMatchObject([
    { stepIndex: [2, 0], visibleIndex: '3.1', isAutoLoginFlow: false, collapsed: false, validation: [] },
    {
      visibleIndex: '3.2',
      isAutoLoginFlow: true,
      collapsed: true,
      flowId: 'f1',
      step: 'Start flow "Log in"',
    },
  ]);
  const missing = new ExecuteFlowStep({ flowInvariantId: 'f', isError: true, flowError: 'gone' });
  expect(humanize([missing])[0]!.step).toBe('Missing flow "f"');
  expect(stepDescription({ userDescription: 'Say \\"hi\\" to C:\\\\new', step: 'Click' })).toBe(
    'Say "hi" to C:\\new',
  );
  expect(stepDescription({ userDescription: '', step: 'Click' })).toBe('Click');
});

test('a step that lacks something leaves the others in the list, and keeps the test from being saved', () => {
  const records = humanize(stepsOf('wait(1)\nnavigate("sideways")\n//navigate("sideways")'));
  expect(records.map(({ step }) => step)).toEqual([
    'Wait for 0.001 seconds',
    'Incomplete step: navigation',
    'Incomplete step: navigation',
  ]);
  expect([...FlowValidation.validateStepsForSave(records).keys()]).toEqual(['2']);
});

test.each([
  ['# Log in', 1, 'LOG IN'],
  ['##### x', 3, 'X'],
  ['#', undefined, 'as it was'],
  ['#  ', undefined, 'as it was'],
  ['no # heading', undefined, 'as it was'],
])('the echo "%s" heads the steps after it at level %s', (message, level, title) => {
  expect(getEchoHeading(new EchoStep(message), 'as it was')).toMatchObject({
    isStepHeading: level !== undefined,
    updatedDescription: title,
    ...(level && { stepTitleStyle: `echo-heading-step-level-${level}` }),
  });
  expect(getEchoHeading(new EchoStep(message), '', true)).toEqual({ isStepHeading: false });
});

const drag = (start: boolean, end: boolean) =>
  `${save}.click_and_hold({isHtml5:${start}})\n${save}.release({isHtml5: ${end}})`;
const IF = `${save}.evaluate_presence("present").conditional_if()`;
const ELSEIF = `conditional_else().${save}.evaluate_presence("present").conditional_else_if()`;
const ELSE = 'conditional_else()';
const END = 'conditional_end()';

test.each<[string, string[], string[]]>([
  ['whole and nested blocks', [IF, ELSEIF, IF, END, ELSE, END, 'wait(1)'], []],
  ['an IF without END', [IF, 'wait(1)', IF, END], ['1']],
  ['branches outside of a block', [ELSE, END, ELSEIF], ['1', '2', '3']],
  ['branches after the ELSE', [IF, ELSE, ELSEIF, ELSE, END], ['3', '4']],
  ['a block whose END is disabled', [IF, `//${END}`], ['1']],
  ['disabled steps alone', [`//${IF}`, `//${ELSE}`], []],
  ['drags of one kind', [drag(true, true), drag(false, false)], []],
  ['a drag that changes its kind', [drag(true, false)], ['1']],
  ['a hold without release', [`${save}.click_and_hold({isHtml5:false})`, drag(false, false)], ['1']],
])('the check before saving: %s', (_, script, faulty) => {
  const findings = FlowValidation.validateStepsForSave(humanize(stepsOf(script.join('\n'))));
  expect([...findings.keys()]).toEqual(faulty);
});

test('the tab and frame that were current at a step', () => {
  const tab = 'find_tab("initial").switch_context_to()';
  const steps = stepsOf([tab, `${save}.switch_context_to()`, 'wait(1)', tab, 'wait(1)'].join('\n'));
  expect(getPriorSwitchContextStep(steps, 0, 4, 'frame')).toBeUndefined();
  expect(getPriorSwitchContextStep(steps, 0, 99, 'tab')).toBe(steps[3]);
  expect(getPriorSwitchContextStep(steps, 0, 2, 'frame')).toBe(steps[1]);
  expect(getPriorSwitchContextStep([], 0, 4, 'tab')).toBeUndefined();
});

test.each([
  ['visit_url(web.defaults.url)', 'Visit URL assigned to variable "app.url"'],
  [`${field('')}.enter_text(user.title)`, 'Enter the value of variable "title" in the "Mail" text field'],
])('without a session, too, variables have the names that people know: %s', (script, sentence) => {
  expect(inEnglish(sentenceOfScript(importFlowSteps({ script })[0]!)!)).toBe(sentence);
});

test('a stored step has its sentence in parts, unless somebody has put it into other words', () => {
  const script = [`${field('')}.enter_text("12\\" of {{@user.total}}")`, `${save}.click()`].join('\n');
  const script_description = 'Enter "12\\" of {{@total}}" in the "Mail" text field\nOrder the lamp';
  const [entry, other] = importFlowSteps({ script, script_description });
  expect(sentenceOfStored(entry!)?.parts[0]).toMatchObject({ kind: 'value', text: '12" of {{@total}}' });
  expect(sentenceOfStored(other!)).toBeUndefined();
});

test.each([
  [`${field('')}.enter_text(flow.buyer)`, 'Enter "{{@flow.buyer}}" in the "Mail" text field'],
  ['visit_url(user.shop)', 'Visit URL "{{@shop}}"'],
  [
    `${save}.extract_attribute("innerText").evaluate_condition("equals", user.word).assert()`,
    'Assert text of the "Save" button equals "{{@word}}"',
  ],
])('a variable that was typed as a reference is told as one: %s', (script, script_description) => {
  const [step] = importFlowSteps({ script, script_description });
  expect(inEnglish(sentenceOfStored(step!)!)).toMatch(/variable "\S+"/);
});

test('a stored step that runs a reusable snippet is told with its name, which the script lacks', () => {
  const snippet = '{"parameterOverrides":[],"snippetId":"1","snippetInvariantId":"s"}';
  const checks = '[{"assertion":"equals","source":"result","target":"0.id","value":"2"}]';
  const script = `database_query({"assertions":${checks},"options":{},"snippet":${snippet},"variables":[]})`;
  const line = 'Execute reusable database query "Orders" and make 1 assertion against the result';
  const [step] = importFlowSteps({ script, script_description: line });
  expect(sentenceOfStored(step!)).toMatchObject({ words: '<b>Execute</b> {} and {}' });
});
