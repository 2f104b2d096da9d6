import { useWatch } from 'react-hook-form';
import { DEFAULT_HEADER, REQUEST_AUTH_TYPES } from '../../../trainer/store/http-step-options.ts';
import { SourceCodeEditor } from '../../kit/code-editor/source-code-editor.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { Loading } from '../../kit/loading.tsx';
import { PasswordField } from '../../kit/password-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { VariableAutocompleteField } from '../../variables/variable-autocomplete-field.tsx';
import { RowList } from '../answers/row-list.tsx';
import { SideTabs } from '../answers/side-tabs.tsx';
import { useOptions } from '../answers/use-options.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import styles from './request-editor.module.css';
import { authorizationProperties } from './request-values.ts';

interface RequestPanelProps {
  tab: number;
  onTab: (tab: number) => void;
  isSending: boolean;
}

/** What is sent, and what came back. */
export function RequestPanel({ tab, onTab, isSending }: RequestPanelProps) {
  const text = useText('trainer');
  return (
    <SideTabs
      side="left"
      {...{ tab, onTab }}
      headers={[
        { tabKey: 'Request', label: text('request.tab.request') },
        { tabKey: 'Response', label: text('request.tab.response') },
      ]}
    >
      <div className={styles.request}>
        <section>
          <h3>{text('request.headers')}</h3>
          <RowList
            isDense
            name="headers"
            label={text('request.headers')}
            addLabel={text('request.header.add')}
            removeLabel={text('request.header.remove')}
            newRow={() => ({ ...DEFAULT_HEADER })}
            row={index => <HeaderFields name={`headers.${index}`} />}
          />
        </section>
        <Authorization />
        <PatternField name="body" label={text('request.body')} hasLines minRows={6} />
      </div>
      <Answer isSending={isSending} />
    </SideTabs>
  );
}

function HeaderFields({ name }: { name: string }) {
  const text = useText('trainer');
  return (
    <div className={styles.pair}>
      <PatternField
        name={`${name}.name`}
        ariaLabel={text('request.header.name')}
        placeholder={text('request.header.name')}
      />
      <PatternField
        name={`${name}.value`}
        ariaLabel={text('answer.value')}
        placeholder={text('answer.value')}
      />
    </div>
  );
}

function Authorization() {
  const text = useText('trainer');
  const type = useWatch({ name: 'authorization.type' })?.value;
  return (
    <section className={styles.pair}>
      <FormField
        _component="select"
        name="authorization.type"
        label={text('request.authorization')}
        data={useOptions(REQUEST_AUTH_TYPES, 'request.authorization')}
        _className={styles.whole ?? ''}
      />
      {authorizationProperties[type]?.map(property => {
        const label = text(`request.${property}`);
        const field = {
          name: `authorization.properties.${property}`,
          ariaLabel: label,
          placeholder: label,
        };
        return property === 'password' ? (
          <VariableAutocompleteField
            {...field}
            key={property}
            handleChangeEnabled
            component={PasswordField}
          />
        ) : (
          <PatternField {...field} key={property} />
        );
      })}
    </section>
  );
}

const answerOptions = { showGutter: true, showLineNumbers: true, showFoldWidgets: false };

function Answer({ isSending }: { isSending: boolean }) {
  const text = useText('trainer');
  const response: string = useWatch({ name: 'response' });
  if (isSending) return <Loading message={text('request.waiting')} />;
  if (!response) return <p className={styles.nothing}>{text('request.response.empty')}</p>;
  const { level, message, debugMessage } = JSON.parse(response);
  return (
    <div className={styles.answer}>
      {level === 'error' && (
        <FieldNote kind="error">{text('request.failed', { reason: debugMessage ?? message })}</FieldNote>
      )}
      <SourceCodeEditor
        isReadOnly
        format="json"
        height="100%"
        text={response}
        ariaLabel={text('request.tab.response')}
        optionsOverrides={answerOptions}
      />
    </div>
  );
}
