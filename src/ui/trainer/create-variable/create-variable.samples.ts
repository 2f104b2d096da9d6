import { addCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const link = 'find_one({selector_type: "element", tag_name: "a", text: "INV-2043", uuid: "invoice"})';

export default {
  edited: {
    Generated: 'generate_random_string("Order {{@invoice}}\\nof {{alphaLower:6}}").as("order")',
    'Property of an element': `${link}.extract_attribute("href").as("address")`,
    Cookie: 'find_cookie({name: "sid"}).extract_attribute("value").as("session")',
    JavaScript: 'evaluate_js({"encodedJS":"cmV0dXJuIDE7"}).as("sum")',
    Mailbox: 'generate_email_address().as("inbox")',
  },
  created: { New: () => [addCreateVariableStep()] },
} satisfies FormSamples;
