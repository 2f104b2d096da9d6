import { useRef } from 'react';
import type { PostmanUrl } from '../../../../api-tests/document/types.ts';
import { urlAfterTyping, urlText } from '../../../../api-tests/document/url.ts';
import { SecondaryButton } from '../../../kit/buttons.tsx';
import { SelectInput } from '../../../kit/select-input.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../../variables/reference-input.tsx';
import { itemPath, useDocumentField, useEditorDocument } from '../document/use-document.ts';
import { useFlowInstanceVariableValues } from '../variables/use-variable-values.ts';
import styles from './request.module.css';
import { UrlPreview } from './url-preview.tsx';

const methods = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'HEAD', 'OPTIONS'];

interface RequestBasicsProps {
  flowId: string;
  flowIndex: number;
  stepIndex: number;
  runStep: () => void;
  testIsRunning: boolean;
}

/** Method and address, and the button that sends the request. */
export function RequestBasics({ flowId, flowIndex, stepIndex, runStep, testIsRunning }: RequestBasicsProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const [method = 'GET', setMethod] = useDocumentField<string>(
    itemPath(flowId, stepIndex, 'request', 'method'),
  );
  const urlPath = itemPath(flowId, stepIndex, 'request', 'url');
  const [url] = useDocumentField<PostmanUrl>(urlPath);
  const variables = useFlowInstanceVariableValues()(flowIndex);
  const atFocus = useRef<PostmanUrl>(undefined);
  const options = [...new Set([...methods, method])].map(value => ({ value, label: value }));
  const raw = url?.raw ?? '';
  return (
    <div className={styles.basics}>
      <SelectInput
        id="method"
        label={text('request.basics.method')}
        options={options}
        value={{ value: method, label: method }}
        onChange={({ value }) => setMethod(value)}
      />
      <ReferenceInput
        id="url"
        label={text('request.basics.url')}
        placeholder="{{@api.url}}/path/"
        autoFocus
        value={raw}
        onFocus={() => {
          atFocus.current = store.read(urlPath) as PostmanUrl | undefined;
        }}
        onChange={typed => store.write([...urlPath, 'raw'], typed)}
        onBlur={typed => {
          if (typed !== (atFocus.current?.raw ?? ''))
            store.write(urlPath, urlAfterTyping(atFocus.current, typed));
        }}
      />
      <SecondaryButton
        startIcon={testIsRunning ? 'spinner' : 'send'}
        label={text(testIsRunning ? 'request.basics.sending' : 'request.basics.send')}
        ariaLabel={text('request.basics.send')}
        disabled={testIsRunning || !raw.trim()}
        onClick={runStep}
      />
      <UrlPreview urlTemplate={raw && urlText({ ...url, raw })} variables={variables} />
    </div>
  );
}
