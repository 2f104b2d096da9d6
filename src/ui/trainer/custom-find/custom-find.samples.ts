/*
 * Provides example steps for the custom find form: saved ones in the text form of a step, and a
 * new one made by dispatching addFindStep.
 */
import { addFindStep } from '../../../trainer/store/actions/finds.ts';
import type { FormSamples } from '../forms/form-samples.ts';

/**
 * The query is a JSON pair without braces, and the find type doubles as the uuid.
 */
const find = (type: string, query: string) =>
  `find_${type}({"foundElementSelectors":{"uuid":"${type}"},"primarySelectors":{${query}}})`;
const rows = '"css_query":"table .open"';

/**
 * 'All elements' double-clicks, an act that the form keeps for a saved step but does not offer for
 * a new one.
 */
export default {
  edited: {
    Click: `${find('first', rows)}.click()`,
    'Enter text': `${find('last', '"xpath":"//input"')}.enter_text("a {{@invoice}}")`,
    Keys: `${find('first', rows)}.send_keys({"key":"a"},{"key":"Enter"})`,
    'All elements': `${find('all', rows)}.double_click()`,
    'Number of elements': `${find('all', rows)}.count().evaluate_condition("equals", "3").assert()`,
    Condition: `${find('first', rows)}.evaluate_presence("present").conditional_if()`,
    'Variable with the number': `${find('all', rows)}.count().as("rows")`,
    'Variable with a property': `${find('first', rows)}.extract_attribute("title").as("hint")`,
  },
  created: { New: () => [addFindStep()] },
} satisfies FormSamples;
