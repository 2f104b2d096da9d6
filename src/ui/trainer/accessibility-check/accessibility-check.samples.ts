import { addAccessibilityCheckStep } from '../../../trainer/store/actions/accessibility.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const table = 'find_one({selector_type: "element", tag_name: "table", label: "Invoices", uuid: "table"})';

export default {
  edited: {
    Frame: 'accessibility_check()',
    Page: 'accessibility_check({"failOn":{"severity":"serious"},"runInMainFrame":true,"tags":["wcag2a","wcag2aa"]})',
    Element: `${table}.accessibility_check({"bypassCors":true,"disabledRules":["region"],"disabledRulesOnIframes":["bypass"],"rules":["image-alt"]})`,
  },
  created: { New: () => [addAccessibilityCheckStep()] },
} satisfies FormSamples;
