import { expect, test } from 'vitest';
import { inEnglish } from '../../page/index.ts';
import { sentenceOfStep } from '../kinds.ts';
import { translateToZereZuzezo } from '../step-lines.ts';
import { JourneyFlows } from './journey-flows.ts';

const field =
  'find_one({selector_type: "element", tag_name: "INPUT", text: "{{@flow.amount}}", uuid: "f", xpath: "//input"})';

function dissolved(lines: string[], given: Record<string, string>, before = ''): JourneyFlows {
  const journey = new JourneyFlows();
  if (before) journey.importFlow({ id: '0', invariant_id: 'own', flow_type: 'zerezuzezo', script: before });
  const parameters = [
    { name: 'amount', default_value: '50' },
    { name: 'sum', default_value: '{{@flow.amount}} EUR' },
  ];
  const flow = { id: '1', invariant_id: 'pay', flow_type: 'zerezuzezo', reusable: true, parameters };
  const index = [journey.steps.length];
  journey.importFlow({ ...flow, script: lines.join('\n') }, index, {}, {}, { parameters: given });
  journey.unbundleFlow(index);
  return journey;
}

test.each<[string, string[], Record<string, string>, string[]]>([
  [
    'a text',
    [`${field}.enter_text(flow.amount)`, 'visit_url("http://shop/?sum={{@flow.sum}}")'],
    { amount: '' },
    [`${field}.enter_text("50")`, 'visit_url("http://shop/?sum=50 EUR")'],
  ],
  [
    'a variable',
    [
      'visit_url("http://shop/{{@flow.amount}}?twice={{@flow.amount * 2}}")',
      'get_variable_value(flow.amount).evaluate_condition("equals", flow.sum).conditional_if()',
    ],
    { amount: '{{@user.total}}' },
    [
      'visit_url("http://shop/{{@user.total}}?twice={{@user.total * 2}}")',
      'get_variable_value(user.total).evaluate_condition("equals", "{{@user.total}} EUR").conditional_if()',
    ],
  ],
])('what a use of a flow gives to its parameters stands in its steps: %s', (_, lines, given, expected) => {
  expect(translateToZereZuzezo(dissolved(lines, given).steps).split('\n')).toEqual(expected);
});

test.each<[string, string, string, string]>([
  ['is calculated with', 'echo("{{@flow.amount + 1}}")', '50', 'echo("{{@user.amount2 + 1}}")'],
  [
    'is checked itself',
    'get_variable_value(flow.amount).evaluate_condition("equals", "50").assert()',
    '50',
    'get_variable_value(user.amount2).evaluate_condition("equals", "50").assert()',
  ],
  ['is made up', 'echo("{{@flow.amount}}!")', '{{digit:5}}', 'echo("{{@user.amount2}}!")'],
])('a value that %s is kept in a variable with a name of its own', (_, line, amount, expected) => {
  const journey = dissolved([line], { amount }, 'generate_random_string("1").as("amount")');
  const [, created, changed] = translateToZereZuzezo(journey.steps).split('\n');
  expect([created, changed]).toEqual([`generate_random_string("${amount}").as("amount2")`, expected]);
  expect(inEnglish(sentenceOfStep(journey.steps[1]!)!)).toContain('variable "amount2"');
});
