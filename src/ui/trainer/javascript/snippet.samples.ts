import { loadSnippet } from '../../../trainer/store/actions/snippets.ts';
import { getSnippetCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { setConditionalWrapState } from '../../../trainer/store/slices/recording-state/conditionals.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const snippet = {
  name: 'Sum of all invoices',
  description: 'Adds up the invoices of one customer.',
  body: 'return 960;',
  snippet_type: 'javascript',
  parameters: [
    { id: 'customer', name: 'customer', default_value: 'Garden Café' },
    { id: 'status', name: 'status', default_value: 'Sent' },
  ],
};
const inline = JSON.stringify({
  inlineSnippet: snippet,
  parameterOverrides: [{ name: 'status', value: 'Open' }],
});

export default {
  edited: {
    'With parameters': `evaluate_js(${inline})`,
    'Without parameters': 'evaluate_js({"encodedJS":"cmV0dXJuIDE7"})',
    Condition: `evaluate_js(${inline}).conditional_if()`,
  },
  created: {
    'No snippet yet': () => [trainerNavigation(getSnippetCreationPath())],
    'A snippet for a condition': () => [
      setConditionalWrapState('IF'),
      trainerNavigation(getSnippetCreationPath()),
      loadSnippet(snippet, []),
    ],
  },
} satisfies FormSamples;
