/*
 * Shows the snippet editor with a reusable snippet, a finished result and code generation switched
 * on; saving just logs what the form hands over.
 */
import { b64EncodeUnicode } from '../../model/page/text/base64.ts';
import { DEFAULT_JS_SNIPPET_BODY } from './script-text.ts';
import { SnippetEditorForm } from './snippet-editor-form.tsx';

const snippet = {
  id: '1',
  invariant_id: '2',
  name: 'Total with tax',
  description: 'Reads the total of the order and adds the tax',
  reusable: true,
  body: b64EncodeUnicode(DEFAULT_JS_SNIPPET_BODY),
  parameters: [{ id: 'a', name: 'tax', default_value: '19' }],
};
/**
 * Matched to the parameter by name: the value field shows the variable, while "19" stays the
 * default and the placeholder.
 */
const overrides = [{ name: 'tax', value: '{{@user.tax}}' }];

export default function Snippets() {
  return (
    <div style={{ height: 760, border: '1px solid var(--line)' }}>
      <SnippetEditorForm
        snippet={snippet}
        snippetParameterOverrides={overrides}
        onSave={console.info}
        onCancel={() => {}}
        displayResults
        isCodeGenerationEnabled
        result="1428"
      />
    </div>
  );
}
