import { describe, expect, it } from 'vitest';
import {
  type AssertStep,
  type ClickStep,
  createAction,
  type DoubleClickStep,
  GetViewportAction,
  getSnippetIdsFromFlows,
  importFlowSteps,
  parseStatements,
  SendHttpRequestStep,
  VisitUrlStep,
  type VornStep,
} from './index.ts';

const argumentsOf = (line: string): unknown[] => parseStatements(line)[0]!.getActionArgs();

describe('arguments of a statement', () => {
  it.each([
    ['f(user.name, startUrl, rows[2]["id"].x)', ['{{@user.name}}', '{{@startUrl}}', '{{@rows[2]["id"].x}}']],
    [
      'f({a: 1, b: [1, 2], c: {d: "x"}, e: -3, f: name, "g h": -0.5, i: [-1, user.x]})',
      [{ a: 1, b: [1, 2], c: { d: 'x' }, e: -3, 'g h': -0.5, i: [-1, '{{@user.x}}'] }],
    ],
    ['f("a\\n\\"\\u2028", true, null, ["x", {}])', ['a\n"\u2028', true, null, ['x', {}]]],
  ])('%s', (line, args) => {
    expect(argumentsOf(line)).toEqual(args);
  });

  it('members named like those of every object are members like any other', () => {
    const [record] = argumentsOf('f({"__proto__": {"x": 1}, constructor: 2})') as [object];
    expect(Object.getPrototypeOf(record)).toBe(Object.prototype);
    expect(Object.entries(record)).toEqual([
      ['__proto__', { x: 1 }],
      ['constructor', 2],
    ]);
    expect(parseStatements('constructor().toString()')[0]!.toZerezuzezo()).toBe('constructor().toString()');
  });

  it.each([
    ['wait(-5)', 'Unsupported argument supplied'],
    ['f([1,,2])', 'Unsupported null argument supplied'],
    ['f(a[b])', 'Unsupported argument supplied'],
    ['f(/x/)', 'Unsupported argument supplied'],
    ['f({x: +5})', 'Cannot parse UnaryExpression x: +5'],
    ['a = 1', 'Line 1 of the script is no step: a = 1'],
    ['f(', 'Unexpected token'],
  ])('%s fails', (line, message) => {
    expect(() => parseStatements(line)).toThrow(message);
  });
});

describe('what statements must hold', () => {
  const find = 'find_one({uuid: "u1"})';
  it.each([
    ['wait("500")', 'Invalid wait argument [500]'],
    ['click()', 'Expected only one action argument.'],
    [`${find}.${find}.click()`, 'Expected only one action argument.'],
    ['count().click()', 'The action must be a FindAction.'],
    ['count().hover()', 'Hover steps should have exactly on sub action and it should be a find'],
    ['get_variable_value(42).assert()', 'Expected string argument'],
    ['extract_attribute("x").evaluate_presence("present").assert()', 'but got: ExtractAction'],
    ['evaluate_flow()', 'EvaluateFlowStep expects 1 or 2 arguments'],
    ['remove_cookie({name: "  "})', 'Cookie name cannot be empty or include only whitespace characters'],
    ['visit_url(" ")', 'Missing URL'],
    ['visit_url("FILE:///etc/passwd")', 'Access to local files is not permitted'],
    ['visit_url("\\\\\\\\host\\\\x")', 'Access to local files is not permitted'],
    ['visit_url("[not yet evaluated]/x")', 'Unresolved variable found in URL'],
  ])('%s fails', (line, message) => {
    expect(() => parseStatements(line)).toThrow(message);
  });

  it('completes addresses and leaves their spelling', () => {
    const urls = [' a.b/c ', 'HTTPS://a.b', 'http://x', '{{@url}}/x'].map(VisitUrlStep.normalizeUrl);
    expect(urls).toEqual(['http://a.b/c', 'HTTPS://a.b', 'http://x', '{{@url}}/x']);
  });

  it('only a double click runs on all matches', () => {
    const all = 'find_all({"primarySelectors":{"css_query":"a"}})';
    const [click, doubleClick] = parseStatements(`${all}.click()\n${all}.double_click()`) as [
      ClickStep,
      DoubleClickStep,
    ];
    expect(() => click.toStepDescriptor()).toThrow(
      'Error generating step descriptor for Click: Unexpected find type find_all',
    );
    const { find, descriptorToActionMap } = doubleClick.toStepDescriptor();
    expect(descriptorToActionMap.get(find)).toBe(doubleClick.findAction);
  });

  it('a variable whose name the script keeps for itself is written in quotes', () => {
    expect(parseStatements('visit_url("{{@new}}")')[0]!.toZerezuzezo()).toBe('visit_url("{{@new}}")');
  });
});

describe('assertions', () => {
  const parse = (line: string) => parseStatements(line)[0] as AssertStep;

  it('an AI prompt that stands first judges the whole page', () => {
    const step = parse(
      'evaluate_ai_prompt("p", {metaPrompt: "m", criteria: []}).assert({onFailure: "FailImmediately"})',
    );
    expect(step.primaryAction).toBeInstanceOf(GetViewportAction);
    expect(step.toZerezuzezo()).toBe('evaluate_ai_prompt("p", {"metaPrompt":"m"}).assert()');
    expect(step.onFailure).toBe('FailImmediately');
  });

  it('wait when their find has a time-out and required properties', () => {
    const options = '{"waitUntil":{"properties":{"u1":["text"]},"timeoutSeconds":5}}';
    const waits = (line: string) => parse(line).isWaitUntilStep;
    expect(waits(`find_one({uuid: "u1"}, ${options}).evaluate_presence("present").assert()`)).toBe(true);
    expect(waits('find_one({uuid: "u1"}).evaluate_presence("present").assert()')).toBe(false);
  });

  it('requests take the comparator names of mobile flows and refuse unknown ones when they run', () => {
    const read = (assertion: string) =>
      SendHttpRequestStep.fromYaml('SendHttpRequest', { assertions: [{ assertion }], id: 's1' });
    expect(read('GreaterThan').toStepDescriptor().assertions).toEqual([{ assertion: 'greater_than' }]);
    expect(read('constructor').stepId()).toBe('s1');
    expect(() => read('constructor').toStepDescriptor()).toThrow('Invalid comparison type: constructor');
  });
});

describe('flows', () => {
  const describeStep = (step: VornStep) => [step.getStepName(), step.stepId(), step.isDisabled()];

  it('lines that are blank count for nothing, a marker in front disables', () => {
    const steps = importFlowSteps({
      script: 'wait(1)\n\n//wait(2)\r\n  // // wait(3)\n//\n',
      script_description: 'a',
    });
    expect(steps.map(step => [step.toZerezuzezo(), step.isDisabled(), step.stepSourceIndexInFlow])).toEqual([
      ['wait(1)', false, 0],
      ['wait(2)', true, 1],
      ['wait(3)', true, 2],
    ]);
    expect(importFlowSteps({ script: '' })).toEqual([]);
  });

  it('steps of mobile flows, the ones of unknown kinds too', () => {
    const json_steps = {
      steps: [{ Wait: { milliseconds: 5, id: 'a', disabled: true } }, { Shake: { strength: 2, id: 'b' } }],
    };
    const steps = importFlowSteps({ json_steps });
    expect(steps.map(describeStep)).toEqual([
      ['Wait', 'a', true],
      ['Shake', 'b', false],
    ]);
    expect(steps[1]!.getFormattedStep()).toEqual({ Shake: { description: 'Shake', strength: 2, id: 'b' } });
  });

  it('name the reusable snippets that their steps run', () => {
    const reusable = (id: string) => `{"parameterOverrides":[],"snippetId":"1","snippetInvariantId":"${id}"}`;
    const script = [
      `evaluate_js(${reusable('a')})`,
      `evaluate_js(${reusable('b')}).conditional_if()`,
      'conditional_else().evaluate_js({"snippetInvariantId":"c"}).conditional_else_if()',
      `evaluate_js(${reusable('a')}).as("x")`,
      'database_query({"snippet":{"snippetInvariantId":"d"}})',
      'evaluate_js({"encodedJS":"1"})',
    ].join('\n');
    const generator = { type: 'JAVASCRIPT', javaScript: { snippetInvariantId: 'e' } };
    const json_steps = { steps: [{ CreateVariableMobile: { name: 'x', generator } }] };
    expect(getSnippetIdsFromFlows([{ script }, { json_steps }])).toEqual(['a', 'b', 'c', 'd', 'e']);
  });

  it('a PDF check waits under the action code of downloads', () => {
    const action = createAction('await_pdf', [{ uuid: 'u1' }]);
    expect([action.toZerezuzezo(), action.actionCode]).toEqual([
      'await_pdf({"uuid":"u1"})',
      'await_download',
    ]);
  });
});
