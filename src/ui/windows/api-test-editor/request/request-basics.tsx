/*
 * Shows method, address, send button and a preview of the address with its variables filled in.
 * While the user types, only the raw text of the address is written, which keeps the button and
 * the preview current. The whole URL value is renewed when the field is left or Enter is pressed,
 * based on the value from when editing began. Enter does this before it sends, so the run finds
 * the finished address in the document.
 */
import { useRef } from 'react';
import type { PostmanUrl } from '../../../../api-tests/document/types.ts';
import { urlAfterTyping } from '../../../../api-tests/document/url.ts';
import { SecondaryButton } from '../../../kit/buttons.tsx';
import { SelectInput } from '../../../kit/select-input.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../../variables/reference-input.tsx';
import type { Path } from '../document/document-store.ts';
import {
  itemPath,
  useDerivedValue,
  useDocumentField,
  useDocumentValue,
  useEditorDocument,
} from '../document/use-document.ts';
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
  const urlPath = itemPath(flowId, stepIndex, 'request', 'url');
  // An address of spaces alone counts as none. Both the button and the Enter key depend on this.
  const hasAddress = useDerivedValue([...urlPath, 'raw'], (raw?: string) => !!raw?.trim());
  return (
    <div className={styles.basics}>
      <MethodSelect path={itemPath(flowId, stepIndex, 'request', 'method')} />
      <AddressField path={urlPath} onEnter={() => !testIsRunning && hasAddress && runStep()} />
      <SecondaryButton
        className={styles.send}
        startIcon={testIsRunning ? 'spinner' : 'send'}
        label={text(testIsRunning ? 'request.basics.sending' : 'request.basics.send')}
        ariaLabel={text('request.basics.send')}
        disabled={testIsRunning || !hasAddress}
        onClick={runStep}
      />
      <AddressPreview path={urlPath} flowIndex={flowIndex} />
    </div>
  );
}

function MethodSelect({ path }: { path: Path }) {
  const text = useText('apiTestEditor');
  // A method outside the list, say PURGE, is added as an eighth option so that it can be shown;
  // for GET the set removes the duplicate.
  const [method = 'GET', setMethod] = useDocumentField<string>(path);
  return (
    <SelectInput
      id="method"
      label={text('request.basics.method')}
      options={[...new Set([...methods, method])].map(value => ({ value, label: value }))}
      value={{ value: method, label: method }}
      onChange={({ value }) => setMethod(value)}
    />
  );
}

function AddressField({ path, onEnter }: { path: Path; onEnter: () => void }) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const [raw = '', setRaw] = useDocumentField<string>([...path, 'raw']);
  // The address as it was when editing began. It is a ref because changing it needs no render, and
  // raw can't take its place since it follows each keystroke.
  const atFocus = useRef<PostmanUrl>(undefined);
  const remember = () => {
    atFocus.current = store.read(path) as PostmanUrl | undefined;
  };
  // Going from /a to /ab and leaving writes the URL anew from the remembered one. Going back to /a
  // before leaving writes nothing here, as setRaw has already restored the text.
  const take = (typed: string) => {
    // Whoever only comes by changes nothing.
    if (typed !== (atFocus.current?.raw ?? '')) store.write(path, urlAfterTyping(atFocus.current, typed));
  };
  return (
    <ReferenceInput
      id="url"
      label={text('request.basics.url')}
      placeholder="{{@api.url}}/path/"
      autoFocus
      value={raw}
      onFocus={remember}
      onChange={setRaw}
      onBlur={take}
      onKeyDown={({ key, currentTarget, nativeEvent }) => {
        // An Enter that confirms a word in an input method editor must not send the request.
        if (key !== 'Enter' || nativeEvent.isComposing) return;
        take(currentTarget.value);
        // Focus stays in the field after Enter. Remembering the new state makes the next blur
        // compare with it, so the same text isn't taken a second time.
        remember();
        // The caller checks that no run is under way and that there is an address.
        onEnter();
      }}
    />
  );
}

function AddressPreview({ path, flowIndex }: { path: Path; flowIndex: number }) {
  const url = useDocumentValue<PostmanUrl | undefined>(path);
  // The hook returns a lookup by position, as variable values belong to a flow's place in the
  // test.
  const variables = useFlowInstanceVariableValues()(flowIndex);
  return <UrlPreview urlTemplate={url?.raw ?? ''} variables={variables} />;
}
