/*
 * Checks that script text survives the trip through the step model unchanged. The tests import the
 * lines of the table, write the resulting steps out again and compare the text character for
 * character, so a table line must stand exactly as the writer spaces, quotes and orders it. The
 * same lines also pass through JSON records, through an edit that replaces a step with its own
 * copy, and through one long flow. Both import helpers end in a new importer with its own target,
 * so steps and selectors do not carry over between imports.
 */
import { expect, test, vi } from 'vitest';
import { ElementSelectorStore } from '../../find/selectors/index.ts';
import {
  type Flow,
  findKindOfScriptStep,
  revive,
  StepType,
  stepKinds,
  translateToZereZuzezo,
  translateToZerezuzezoStep,
  ZerezuzezoImporter,
} from './index.ts';
import { parseStatements, parseZereZuzezoIntoV2Step } from './script/index.ts';
import { storedLines } from './testing/stored-lines.ts';

/**
 * The uuid matters beyond this line: waitUntil.properties in the table refers to u1, and the
 * whole-flow test expects it among the stored selectors, so these places have to change together.
 */
const button = '{selector_type: "element", tag_name: "button", text: "Save", uuid: "u1", xpath: "//button"}';
const ancestor = '{selector_type: "element", tag_name: "form", uuid: "u2", xpath: "//form"}';
const find = `find_one(${button})`;
/**
 * String.raw leaves the backslashes as typed, so the script receives the escapes themselves and
 * not the characters they stand for. In C:\\new an escaped backslash is followed by the letter n;
 * a reader that handled \n before \\ would turn that into a line break, and the line would come
 * back different.
 */
const strange = String.raw`a \"quote\", a \\ backslash\nand a line, {{@user.name}} and C:\\new \u2028`;
const cookie = 'find_cookie({name: "sid"})';
const email = 'find_email({selector: {from: "a@b.c", selector_type: "email", subject: "Hi"}})';
const query = '{"encodedJS":"return 1"}';
/**
 * The ids agree with the snippet that importFlow supplies: invariant id i1 belongs to the snippet
 * with id s1. The override holds a variable reference, so a variable nested inside the arguments
 * makes the trip too.
 */
const reusable =
  '{"parameterOverrides":[{"name":"a","value":"{{@user.name}}"}],"snippetId":"s1","snippetInvariantId":"i1"}';
const inline =
  '{"inlineSnippet":{"body":"return a","name":"Sum","parameters":[{"default_value":"1","name":"a"}],"snippet_type":"javascript"},"parameterOverrides":[]}';

/** Every kind of step with every way of being written. */
const lines: Record<string, string[]> = {
  [StepType.CLICK]: [
    `${find}.click({afterMs: 900})`,
    `${find}.click()`,
    `${find}.click({heldMs: 800})`,
    `${find}.click({savedTo: "/notes/0"})`,
    `find_one(${button}, ${ancestor}).click()`,
    `find_one({selector: ${button}, configuration: {"ordinalPreference":{"ascending":true,"position":2}}}).click()`,
    `find_one({selector: ${button}, configuration: {"propertyPreferences":{"data-x\\"y":{"comparator":"contains","intended":true,"value":"Sa"}}}, shadowParents: [${ancestor}]}, ${ancestor}, {"autoHealOptions":{"isAutoHealAuthorized":false},"waitUntil":{"properties":{"u1":["text"]},"timeoutSeconds":30}}).click()`,
    'find_last({"foundElementSelectors":{"tag_name":"li","uuid":"u3","xpath":"//li"},"primarySelectors":{"css_query":"li > a[title=\\"x\\"]"}}, {"hints":{"elementExpectation":"missing"}}).click()',
    'find_all({"foundElementSelectors":{"selector_type":"element","uuid":"u3"},"primarySelectors":{"xpath":"//li"}}).click()',
    'find_any({"foundElementSelectors":[{"uuid":"u3","xpath":"//li"},{"uuid":"u4","xpath":"//ul"}],"primarySelectors":{"xpath":"//li"}}).click()',
  ],
  [StepType.DOUBLE_CLICK]: [
    `${find}.double_click()`,
    `${find}.double_click({caret: {after: " you", before: "and \\"", from: 12, to: 14}, place: {x: 80.5, y: 50}})`,
  ],
  [StepType.RIGHT_CLICK]: [
    `${find}.right_click()`,
    `${find}.right_click({ctrlKey: true, place: {x: 5, y: 90}})`,
  ],
  [StepType.HOVER]: [`${find}.hover()`],
  [StepType.CLICK_HOLD]: [
    `${find}.click_and_hold({isHtml5:true})`,
    `${find}.click_and_hold({isHtml5:false})`,
    `${find}.click_and_hold({isHtml5:false,place:{x:0,y:50}})`,
    `${find}.click_and_hold({isHtml5:false,heldMs:310,start:{x:8,y:-3},moves:[{x:2,y:0},{x:18,y:-5}]})`,
  ],
  [StepType.RELEASE]: [
    `${find}.release({hasMoved: false, isHtml5: true})`,
    `${find}.release({hasMoved: true, isHtml5: false, place: {x: 5, y: 90}, start: {x: 8, y: -3}, steps: 20})`,
    `${find}.release({isHtml5: false, late: {x: 12, y: 0}, moves: [{x: 40, y: 3}], outcome: {between: ["Ann", ""], changed: "dragged", way: -2}, restMs: 0, tookMs: 140, turns: [{x: 40, y: -3}, {x: 60, y: 9}]})`,
  ],
  [StepType.ENTER_TEXT]: [
    `${find}.enter_text("${strange}")`,
    `${find}.enter_text(user.name)`,
    `${find}.enter_text(user.unknown[2].id)`,
    `${find}.enter_text("Hello {{@user.name}}")`,
    `${find}.enter_text("", {isAnswered: true})`,
    `${find}.enter_text("Tea now", {pauses: [{afterMs: 900, at: 3}]})`,
    `${find}.enter_text("7", {place: {x: 19.5, y: 50}})`,
  ],
  [StepType.KEYPRESS]: [
    `${find}.send_keys({"caret":{"after":"","before":"Dear ","from":6,"to":9},"key":"a"},{"isAnswered":true,"key":"Tab"})`,
    `${find}.send_keys({"key":"a","shiftKey":true},{"ctrlKey":true,"key":"s","mac":{"key":"s","metaKey":true}})`,
  ],
  [StepType.SELECT]: [
    `${find}.select({index: 2, selector_type: "select", text: "Blue", uuid: "o1", value: "b"}, "exact")`,
    `${find}.select({selector_type: "select", uuid: "o1"}, "any")`,
    `${find}.select({index: -1, selector_type: "select", uuid: "o1"}, "exact")`,
    `${find}.select({selector_type: "select", uuid: "o1", value: "{{@user.name}}"}, "exact")`,
  ],
  [StepType.SET_FILES]: [
    `${find}.set_files({id: "f1", name: "a \\"b\\".csv", size: 12}, {name: "c"})`,
    `${find}.set_files()`,
  ],
  [StepType.ENTER_AUTH_CODE]: [`${find}.enter_auth_code()`],
  [StepType.OPEN_EMAIL]: [
    `${email}.open_email("tab-1")`,
    'find_email({selector: {selector_type: "email"}, configuration: {emailPreferences: {subject: [{comparator: "contains", value: "Hi"}]}}}).open_email("tab-1")',
  ],
  [StepType.SWITCH_CONTEXT]: [
    'switch_context_to("root")',
    `${find}.switch_context_to()`,
    'find_tab("initial").switch_context_to()',
    'find_tab({selector_type: "tab", title: "Inbox", url: "https://a.b/", uuid: "t1"}).switch_context_to()',
  ],
  [StepType.ASSERTION]: [
    `${find}.extract_attribute("innerText").evaluate_condition("equals", "${strange}").assert()`,
    `${find}.extract_attribute("x\\").click(").evaluate_condition("starts_without", "a", {caseInsensitive: true}).assert({observationScope: "element", onFailure: "FailTestAtEnd"})`,
    `${find}.extract_attribute("color", {extraction_type: "css"}).evaluate_condition("matches_regex", "/a\\\\d/i").assert({onFailure: "ContinueWithWarning"})`,
    `${find}.extract_attribute("innerText").evaluate_condition("equals", user.name).assert()`,
    `${find}.extract_attribute("innerText").evaluate_condition("equals", user.unknown).conditional_if()`,
    `${find}.count().evaluate_condition("greater_than_or_equals", "3").assert()`,
    `${find}.evaluate_presence("present").assert()`,
    `find_one(${button}, {"waitUntil":{"properties":{"u1":["text"]},"timeoutSeconds":5}}).evaluate_presence("not_present").conditional_if()`,
    `conditional_else().${find}.evaluate_presence("present").conditional_else_if()`,
    `${find}.evaluate_ai_prompt("Is \\"it\\" blue?\\nReally",{criteria: ["a \\\\ b"], metaPrompt: "Be strict"}).assert()`,
    'evaluate_ai_prompt("Does it look right?",{}).assert({onFailure: "FailTestAtEnd"})',
    'conditional_else().evaluate_ai_prompt("Is it night?",{}).conditional_else_if()',
    `${cookie}.extract_attribute("value").evaluate_condition("contains", "1").assert()`,
    `${email}.extract_email_attribute("subject").evaluate_condition("equals", "Hi").assert()`,
    'get_current_location().extract_attribute("pathname").evaluate_condition("ends_with", "/home").conditional_if()',
  ],
  [StepType.ASSERT_VARIABLE]: [
    'get_variable_value(user.name).evaluate_condition("less_than", "5").assert()',
    'get_variable_value(user.unknown).evaluate_condition("equals", "", {caseInsensitive: true}).assert({onFailure: "FailTestAtEnd"})',
    'conditional_else().get_variable_value(user.name).evaluate_condition("equals", user.name).conditional_else_if()',
  ],
  [StepType.CREATE_VARIABLE]: [
    'generate_random_string("{{alpha:6}} \\"x\\"").as("code")',
    'generate_email_address().as("address")',
    `${find}.extract_attribute("href").as("link")`,
    `${find}.count().as("rows")`,
    `${cookie}.extract_attribute("value").as("session")`,
    `evaluate_js(${query}).as("one")`,
    `evaluate_js(${reusable}).as("two")`,
  ],
  [StepType.EVALUATE_JS]: [
    `evaluate_js(${query})`,
    'evaluate_js({"snippetInvariantId":"i1"})',
    `evaluate_js(${reusable}).conditional_if()`,
    `conditional_else().evaluate_js(${inline}).conditional_else_if()`,
  ],
  [StepType.DATABASE_QUERY]: [
    'database_query({assertions: [{assertion: "equals", source: "result", target: "rows[0].id", value: "1"}], options: {onFailure: "FailTestAtEnd"}, snippet: {parameterOverrides: [], snippetId: "s2", snippetInvariantId: "i2"}, variables: [{name: "id", source: "result"}]})',
    'database_query({snippet: {inlineSnippet: {body: "select \'1\'"}, parameterOverrides: []}})',
  ],
  [StepType.SEND_HTTP_REQUEST]: [
    'send_http_request({"assertions":[{"assertion":"equals","source":"status","value":200}],"authorization":{"properties":{"token":"{{@user.token}}"},"type":"bearer"},"headers":[{"name":"Accept","value":"*/*"}],"method":"POST","options":{"loadResponseCookies":true,"onFailure":"FailImmediately"},"url":"https://a.b/{{@user.name}}","variables":[{"name":"id","source":"json","target":"data.id"}]})',
    'send_http_request({"method":"GET","url":"https://a.b"})',
  ],
  [StepType.VISIT_URL]: [
    'visit_url("https://a.b/?q=\\"x\\"")',
    'visit_url(web.defaults.url)',
    'visit_url(user.unknown)',
    'visit_url("{{@user.name}}/path")',
  ],
  [StepType.NAVIGATION]: [
    'navigate("reload")',
    'navigate("reload", {savedTo: "/notes/0"})',
    'navigate("typed_url")',
  ],
  [StepType.WAIT]: ['wait(1500)'],
  [StepType.SET_VIEWPORT]: [
    'set_viewport({ size : { width : 1000, height : 800 } })',
    'set_viewport({ size : { height : 800 } })',
    'set_viewport()',
  ],
  [StepType.ECHO]: [`echo("${strange}")`, 'echo("{{@user.name}}")'],
  [StepType.SET_COOKIE]: [
    'set_cookie({name: "a", value: "1"})',
    'set_cookie({domain: "a.b", expiry: 60, http_only: true, name: "a", path: "/", same_site: "None", secure: true, value: "1"})',
  ],
  [StepType.REMOVE_COOKIE]: ['remove_cookie({ name : "sid" })'],
  [StepType.CLEAR_COOKIES]: ['clear_cookies()'],
  [StepType.AWAIT_TAB]: [
    'await_tab({selector_type: "tab", title: "Inbox", url: "https://a.b/", uuid: "t1"})',
    'await_tab({selector_type: "tab", uuid: "t1", configuration: {"propertyPreferences":{"title":{"comparator":"contains","intended":true}}}})',
  ],
  [StepType.AWAIT_UPLOAD]: ['await_uploads()'],
  [StepType.DOWNLOAD]: [
    'await_download().check_download({file_name: "a.csv", file_size_bytes: 12})',
    'await_download().check_download({})',
  ],
  [StepType.DOWNLOAD_PDF]: ['await_pdf({"uuid":"t1"}).check_download({file_name: "a.pdf"})'],
  [StepType.ACCESSIBILITY_CHECK]: [
    'accessibility_check()',
    `${find}.accessibility_check({"failOn":{"severity":"serious"},"tags":["wcag2a"]})`,
  ],
  [StepType.CONDITIONAL_ELSE]: ['conditional_else()'],
  [StepType.CONDITIONAL_END]: ['conditional_end()'],
};

/**
 * A function and not a constant, so that an import gets fresh objects and cannot leave changes for
 * the next one. The name user.unknown, used in several table lines, has no entry here; those lines
 * show that an unresolved variable is still written back under its own name.
 */
const session = () => ({
  'user.name': { name: 'user.name', humanizedName: 'name', variableType: 'input', value: 'Ann' },
  'web.defaults.url': { name: 'web.defaults.url', humanizedName: 'app.url', value: 'https://shop.test' },
});

/**
 * Keys of notes are step positions counted from 0: the key 1 puts its note on the second step.
 */
function importScript(script: string, notes: Record<string, object> = {}) {
  return importFlow({ script, step_annotations: notes });
}

/**
 * Takes a flow in either form, script or json_steps, and returns the importer's flowSteps, from
 * which the tests read both steps and flowSelectors.
 */
function importFlow(flow: Flow) {
  const target = { steps: [], flowSelectors: new ElementSelectorStore() };
  const snippets = { i1: { id: 's1', invariant_id: 'i1', name: 'Total', body: 'return a' } };
  const importer = new ZerezuzezoImporter(target, session(), snippets);
  importer.run(flow);
  return importer.flowSteps;
}

// Scripts may name variables that the session does not know.
vi.spyOn(console, 'warn').mockImplementation(() => {});

const everyLine = Object.values(lines).flat();

// A new kind of step with a script form fails here until it gets a line in the table or among the
// stored lines.
test('every kind of step that writes script is in this table or among the stored lines', () => {
  const stored = storedLines.map(([, line]) => findKindOfScriptStep(parseStatements(line)[0]!));
  const written = stepKinds.filter(kind => kind.scriptSteps && !stored.includes(kind));
  const types = written.map(kind => kind.step.getStepType());
  // Comparing the leftover types with an empty list makes a failure print the types that lack
  // lines, where a bare count would hide them.
  expect(types.filter(type => !lines[type])).toEqual([]);
});

// One test per step type puts the type into the title of a failure, but the loop stops at the
// first bad line of that type.
test.each(Object.entries(lines))('%s: from its line to the step and back', (stepType, given) => {
  for (const line of given) {
    const { steps } = importScript(line);
    // Comparing the whole list of types also proves that the line gave exactly one step; a line
    // read as two statements would fail here.
    expect(steps.map(step => step.stepType)).toEqual([stepType]);
    // A member lost in reading or in writing shows up as a shorter line, for instance click() in
    // place of click({afterMs: 900}).
    expect(steps[0]!.generateZerezuzezo()).toBe(line);
    // Mobile flows keep the step as a record.
    const record = JSON.parse(JSON.stringify(parseZereZuzezoIntoV2Step(line).getFormattedStep(true)));
    // The record has been through JSON, so it holds plain data without class instances or
    // undefined members, and the importer has to rebuild the step from that alone.
    const [fromRecord] = importFlow({ json_steps: { steps: [record] } }).steps;
    expect(fromRecord!.generateZerezuzezo()).toBe(line);
  }
});

test.each(Object.entries(lines))('%s: an edit that changes nothing keeps the line', (_, given) => {
  const edited = given.map(line => {
    const list = importScript(line);
    // The JSON copy shares no object with the step in the list, so the replacement has to be built
    // from plain data.
    const item = { ...JSON.parse(JSON.stringify(list.steps[0])) };
    translateToZerezuzezoStep(list, item, 0, 'replace');
    // Reads the step from the list again, since a reference taken before the replacement could
    // still point to the old one.
    return list.steps[0]!.generateZerezuzezo();
  });
  expect(edited).toEqual(given);
});

test('a whole flow keeps disabled steps and notes, also as JSON between processes', () => {
  // Positions 0, 3, 6 and so on leave a remainder of 0 and are disabled with a leading //.
  // Position 1, which gets the note, stays enabled.
  const script = everyLine.map((line, at) => (at % 3 ? line : `//${line}`)).join('\n');
  const { steps, flowSelectors } = importScript(script, { 1: { description: 'Second', note: 'Look' } });
  expect(translateToZereZuzezo(steps)).toBe(script);
  // Filtering the whole flow shows that the note reached the second step and no other.
  expect(steps.filter(step => step.annotations)).toEqual([steps[1]]);
  expect(steps[1]!.annotations).toEqual({ description: 'Second', note: 'Look' });
  // Steps that share a selector yield one key, and disabled steps count too: u4 occurs in a single
  // line, the tenth click line at position 9, which is disabled because 9 % 3 is 0. The uuids t1
  // and o1, used for tabs and select options, are not among the keys.
  expect(flowSelectors.keys().sort()).toEqual(['u1', 'u2', 'u3', 'u4']);

  // JSON strips the classes from the steps, so revive has to give back objects that can be written
  // as script again.
  const revived = JSON.parse(JSON.stringify(steps)).map(revive);
  expect(translateToZereZuzezo(revived)).toBe(script);
  // toEqual ignores classes and undefined members, so it would accept plain objects too; the
  // comparison of text before it covers what this one cannot see.
  expect(revived).toEqual(steps);
});
