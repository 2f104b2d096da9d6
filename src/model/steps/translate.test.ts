/*
 * Feeds items one by one through the translation into a step list and checks the resulting steps,
 * their positions and their lines of script. Nearly everything runs through `record`, which
 * appends each item at the end of a list, so that neighbours get the chance to merge. A list that
 * an earlier call returned can be handed in again, which lets a test change a step between two
 * items, as a user would. The table in the middle pins the script of single items, while the tests
 * around it cover merging, editing, selector ids and items that give no step.
 */
import { expect, test, vi } from 'vitest';
import { ElementSelectorStore } from '../../find/selectors/index.ts';
import { setErrorReporter, withIdSource } from '../page/index.ts';
import {
  type FlowItem,
  type StepList,
  StepType,
  translateToVornStepV2,
  translateToZerezuzezoStep,
} from './index.ts';

/**
 * The extra fields are spread last, so they can replace the defaults: `{ tagName: 'SELECT' }`
 * turns the text input into a select element.
 */
const field = (name: string, extra: object = {}) => ({
  selectorPrototype: {
    tagName: 'INPUT',
    inputElementType: 'text',
    name,
    xPath: `//input[@name='${name}']`,
    ...extra,
  },
});

/**
 * The default list is made anew for each call, so recordings share neither steps nor selectors
 * unless a test passes a list on.
 */
function record(
  items: FlowItem[],
  list: StepList = { steps: [], flowSelectors: new ElementSelectorStore() },
) {
  // The length is read anew for each item, after the one before it has been placed. An item that
  // merges leaves it unchanged: the second of two merging items goes in with index 1 and comes
  // back with position 0, and the third gets index 1 again.
  const positions = items.map(
    item => translateToZerezuzezoStep(list, item, list.steps.length, 'add').recordedIndex,
  );
  return {
    list,
    steps: list.steps as any[],
    positions,
    lines: list.steps.map(step => step.generateZerezuzezo()),
  };
}

/**
 * Cuts off the find call with its generated ids, up to the last `}).`. The line has to contain
 * one: without it `lastIndexOf` gives -1 and the first two characters would go. The `}})` that
 * closes a place does not count, as no dot follows it.
 */
const withoutFind = (line: string) => line.slice(line.lastIndexOf('}).') + 3);

test('the later of two texts typed into a field stands, variables and an emptied search stay apart', () => {
  const type = (inputValue: string, rest: object = {}) => ({
    listener: 'input',
    inputValue,
    ...field('a'),
    ...rest,
  });
  const variable = { name: 'user.x', humanizedName: 'x', value: '1' };
  const typed = [type('He'), type('Hello'), type('', { variable }), type('Bye'), type('')];
  const { positions, lines } = record(typed);
  // "He" lands at 0 and "Hello" takes its place there. The variable goes to 1, "Bye" to 2 and the
  // empty text to 3, so five items leave four steps.
  expect(positions).toEqual([0, 0, 1, 2, 3]);
  const entered = ['"Hello"', 'user.x', '"Bye"', '""'].map(text => `enter_text(${text})`);
  expect(lines.map(withoutFind)).toEqual(entered);
});

test('a slider that is pulled on is one step, and its other end another', () => {
  const pull = (inputValue: string, x: number) => ({
    listener: 'input',
    inputValue,
    place: { x, y: 50 },
    ...field('a'),
  });
  // Both pulls at x 26 become one step that keeps the later value, 4. The jump to x 74 starts a
  // second step, which ends at 20.
  const { lines } = record([pull('5', 26), pull('4', 26), pull('19', 74), pull('20', 74)]);
  expect(lines.map(withoutFind)).toEqual([
    'enter_text("4", {place: {x: 26, y: 50}})',
    'enter_text("20", {place: {x: 74, y: 50}})',
  ]);
});

test('what has been said of a step holds when its field is typed on', () => {
  const type = (inputValue: string) => ({ listener: 'input', inputValue, ...field('a') });
  const { list } = record([type('a')]);
  const said = {
    annotations: { note: 'my note', description: 'The name' },
    findOptions: { autoHealOptions: { isAutoHealAuthorized: false } },
  };
  // Written straight onto the recorded step, as if the user had done it. The `autoHealOptions`
  // matter here: they make `injectStep` regard the find as set by the user and hand the old
  // descriptor and options to the new step.
  Object.assign(list.steps[0]!, said);
  const { lines } = record([type('ab')], list);
  expect(lines.map(withoutFind)).toEqual(['enter_text("ab")']);
  // The step at 0 is a new object by now, since merging puts the later step in place of the
  // earlier one. What was said is there because it was copied over.
  expect(list.steps[0]).toMatchObject(said);
});

test('keys pressed one after the other are one step, shortcuts are not', () => {
  const press = (key: string, at: number, rest: object = {}) => ({
    listener: 'keypress',
    sourceEventTimeStamp: at,
    keyInfoArray: [{ key, ...rest }],
    ...field('a'),
  });
  const typed = Array.from({ length: 25 }, (_, at) => press('Tab', at + 1));
  const { steps } = record([...typed, press('s', 50, { ctrlKey: true }), press('Enter', 51)]);
  // The 25 tabs share a step. Ctrl+S does not join them, and the Enter after it does not join the
  // shortcut either.
  expect(steps.map(step => step.keyInfoArray.length)).toEqual([25, 1, 1]);
  // All 25 keys are kept, but the identifiers of their events stop at 20, with the latest one
  // last.
  expect(steps[0].sourceEventIdentifiers).toHaveLength(20);
  expect(steps[0].sourceEventIdentifiers.at(-1)).toBe('keypress-25');
});

test('a step that is switched off stays apart from the one after it', () => {
  const press = (key: string) => ({ listener: 'keypress', keyInfoArray: [{ key }], ...field('a') });
  const { list } = record([press('a')]);
  list.steps[0]!.setDisabled(true);
  // "b" finds a disabled step before it and is inserted, as merging needs both to be switched
  // alike. "c" then finds the enabled "b" and merges, with the earlier key first.
  expect(record([press('b'), press('c')], list).steps).toMatchObject([
    { disabled: true, keyInfoArray: [{ key: 'a' }] },
    { disabled: false, keyInfoArray: [{ key: 'b' }, { key: 'c' }] },
  ]);
});

test('an edited step keeps its id and its place; what a form saves is translated by the step type', () => {
  const { list, steps } = record([
    { listener: 'click', ...field('a') },
    { listener: 'wait', waitTimeMilliSeconds: 1 },
  ]);
  steps[1].generateStepId();
  const id = steps[1].stepId();
  // The copy still carries the step type, which is looked up before the listener, so the wrong
  // listener does no harm.
  const edited = { ...steps[1], waitTimeMilliSeconds: 2000, listener: 'something else' };
  expect(translateToZerezuzezoStep(list, edited, 1, 'replace').recordedIndex).toBe(1);
  expect(list.steps[1]).toMatchObject({ id, waitTimeMilliSeconds: 2000, stepType: StepType.WAIT });
  expect(list.steps).toHaveLength(2);
  // An undo may have taken steps away meanwhile.
  expect(translateToZerezuzezoStep(list, edited, 5, 'replace').recordedIndex).toBe(2);
  // Index 5 is cut down to the length, 2, so the step is appended and the list gets no holes.
  expect(list.steps).toHaveLength(3);
});

const chosen = { selectedIndex: 2, inputValue: 'b', selectedText: 'Blue' };
/**
 * The `secret` stands for a field that the script does not know. The expected lines below are
 * compared whole, so it would show if it were passed on.
 */
const javaScript = { body: 'return 1', name: 'One', secret: 'dropped' };

// Each row holds a title, an item and its line; a pattern stands where the line contains a
// generated id. The snippet rows belong together: without parameters the body goes out as
// `encodedJS`, with them as `inlineSnippet`, and a reference by id takes both `id` and
// `invariant_id`. In the html assertion the expected value is null, so the text "x" is compared,
// and the number 3 of the variable assertion comes out as the text "3".
test.each<[string, FlowItem, string | RegExp]>([
  [
    'a select element',
    { listener: 'input', ...field('a', { tagName: 'SELECT' }), ...chosen },
    /select\({index: 2, selector_type: "select", text: "Blue", uuid: "[^"]+", value: "b"}, "exact"\)$/,
  ],
  [
    'a typed address',
    { listener: 'navigation', type: 'typed_url', url: 'https://a.b' },
    'visit_url("https://a.b")',
  ],
  ['a reload', { listener: 'navigation', type: 'reload' }, 'navigate("reload")'],
  [
    'the start address',
    {
      listener: 'url',
      variable: { name: 'web.defaults.url', humanizedName: 'app.url', value: 'https://a.b' },
    },
    'visit_url(web.defaults.url)',
  ],
  [
    'the way back to the top frame',
    { listener: 'switch-context-to', frameId: 0, tabId: 1 },
    'switch_context_to("root")',
  ],
  [
    'the way into a frame',
    { listener: 'switch-context-to', frameId: 4, tagName: 'IFRAME', name: 'pay' },
    /^find_one\({name: "pay".*\)\.switch_context_to\(\)$/,
  ],
  [
    'another tab',
    {
      listener: 'switch-context-to',
      findDescriptor: { type: 'find_tab', foundTabSelectors: { uuid: 'initial', title: 'Shop' } },
    },
    'find_tab("initial").switch_context_to()',
  ],
  [
    'a download',
    { listener: 'download', detectedDownloadEvent: { id: 3, file_name: 'a.csv', file_size_bytes: 9 } },
    'await_download().check_download({file_name: "a.csv"})',
  ],
  [
    'a download that the browser had to name',
    {
      listener: 'download',
      detectedDownloadEvent: { file_name: 'ed8436f6-c33e-4436-8d08-a0d8cf6b1e80.pdf' },
    },
    'await_download().check_download({})',
  ],
  [
    'a one-time snippet',
    { listener: 'evaluate-js-snippet', snippet: javaScript },
    'evaluate_js({"encodedJS":"return 1"})',
  ],
  [
    'a one-time snippet with parameters',
    {
      listener: 'evaluate-js-snippet',
      snippet: { ...javaScript, parameters: [] },
      wrapNextStepInConditional: true,
      wrapNextStepInConditionalType: 'IF',
    },
    'evaluate_js({"inlineSnippet":{"body":"return 1","name":"One","parameters":[]},"parameterOverrides":[]}).conditional_if()',
  ],
  [
    'a snippet without invariant id',
    { listener: 'evaluate-js-snippet', snippet: { ...javaScript, id: 's' } },
    'evaluate_js({"encodedJS":"return 1"})',
  ],
  [
    'a reusable snippet',
    {
      listener: 'evaluate-js-snippet',
      snippet: { ...javaScript, id: 's', invariant_id: 'i', parameters: [] },
      parameterOverrides: [{ name: 'a' }],
    },
    'evaluate_js({"parameterOverrides":[{"name":"a"}],"snippetId":"s","snippetInvariantId":"i"})',
  ],
  [
    'an accessibility check without settings',
    { listener: 'accessibility-check', bypassCors: false },
    'accessibility_check()',
  ],
  [
    'an assertion on html',
    {
      listener: 'mouse-select',
      ...field('a'),
      assertedAttrProp: 'value',
      expectedValue: null,
      expectedText: 'x',
      assertion: { type: 'equals', extractionType: 'html' },
    },
    /\.extract_attribute\("value"\)\.evaluate_condition\("equals", "x"\)\.assert\(\)$/,
  ],
  [
    'an assertion on a variable',
    {
      listener: 'assert-variable',
      variable: { name: 'user.a', humanizedName: 'a' },
      expectedValue: 3,
      assertion: { type: 'less_than' },
    },
    'get_variable_value(user.a).evaluate_condition("less_than", "3").assert()',
  ],
])('%s', (_, item, line) => {
  const { lines } = record([item]);
  // Comparing the whole array also proves that the item gave exactly one step.
  expect(lines).toEqual([typeof line === 'string' ? line : expect.stringMatching(line)]);
});

test('an edited assertion keeps its prompts, whether the item brings them itself or as the step does', () => {
  const first = record([
    {
      listener: 'mouse-select',
      findDescriptor: { type: 'viewport' },
      assertion: { userPrompt: 'Blue?', criteria: ['a'] },
    },
  ]);
  // Spreading the step gives a plain item with the step's own fields, which is then translated
  // anew into a fresh list.
  const copy = { ...first.steps[0], onFailure: 'FailTestAtEnd' };
  expect(record([copy]).lines).toEqual([
    'evaluate_ai_prompt("Blue?",{criteria: ["a"]}).assert({onFailure: "FailTestAtEnd"})',
  ]);
  // A prompt on the item itself wins over the one that was recorded, while the criteria stay.
  expect(record([{ ...copy, userPrompt: 'Red?' }]).lines[0]).toContain('"Red?",{criteria: ["a"]}');
});

test('what surrounds the element is carried over, and the item stays as it was', () => {
  const item: FlowItem = {
    listener: 'click',
    sourceEventTimeStamp: 7,
    elementSelectors: [{ xpath: '//a' }, { xpath: '//nav' }],
    shadowParents: [{ tag_name: 'x-menu', xpath: '//x-menu' }],
    shadowParentsFindingConfidence: 'low',
    selectorSearchResult: { skipped: true },
    options: { readOnly: true },
  };
  const before = structuredClone(item);
  // Each draw has a new list and store but the same id source, so both must arrive at the same
  // ids. Windows that translate the same item separately depend on that.
  const draw = () => withIdSource('action-1', () => record([item, item]));
  const { steps, list } = draw();
  expect(item).toEqual(before);
  expect(steps[0]).toMatchObject({
    sourceEventIdentifiers: ['click-7'],
    options: { editable: true, readOnly: true },
    findOptions: { trainingHints: { shadowParentsFindingConfidence: 'low' } },
    findDescriptor: {
      auxiliaryDescriptors: [{ selector: { xpath: '//nav' } }],
      shadowParents: [{ tag_name: 'x-menu' }],
    },
  });
  // A search result that is marked as skipped is not carried over to the step.
  expect(steps[0].selectorSearchResult).toBeUndefined();
  expect(steps[1].findDescriptor).toEqual(steps[0].findDescriptor);
  // One key each for the link, the nav and the shadow host: recording the item twice adds none.
  expect(list.flowSelectors!.keys()).toHaveLength(3);
  expect(draw().steps).toEqual(steps);
});

test('the shadow hosts of an element are known to the recording, however often it is recorded', () => {
  const item = () => ({
    listener: 'click',
    selector: { xpath: '//a' },
    shadowParents: [{ xpath: '//x-menu' }],
  });
  const { steps, list } = record([item(), item()]);
  const [first, second] = steps.map(step => step.findDescriptor.shadowParents[0]);
  // The host came without an id, so the one it has now must be its key in the store; the second
  // recording finds it there again.
  expect(list.flowSelectors!.keys()).toContain(first.uuid);
  expect(second).toEqual(first);
});

test('an item that no kind of step takes is reported and not recorded', () => {
  const warning = vi.fn();
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), info: vi.fn(), warning });
  expect(record([{ listener: 'constructor' }, { listener: 'mouse-select' }]).positions).toEqual([
    undefined,
    undefined,
  ]);
  // There is one warning for two refused items. "constructor" has no translator, whereas
  // "mouse-select" has one that gives no step without an assertion, and that passes silently.
  expect(warning.mock.calls.map(([message]) => message)).toEqual([
    'no zerezuzezo translator for action with stepType [undefined] and listener [constructor]',
  ]);
  setErrorReporter();
});

test('a recorded mobile step stands in the list by its own type', () => {
  expect(translateToVornStepV2({ stepName: 'Tap', vornStep: { find: {} } }).stepType).toBe(StepType.TAP);
  expect(() => translateToVornStepV2({ stepName: 'Fly', vornStep: {} })).toThrow(
    'Could not create step for step type: [Fly]',
  );
});
