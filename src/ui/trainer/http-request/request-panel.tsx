import { useWatch } from 'react-hook-form';
import { DEFAULT_HEADER, REQUEST_AUTH_TYPES } from '../../../trainer/store/http-step-options.ts';
import type { PickValue } from '../../kit/code-view/code-view.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { PasswordField } from '../../kit/password-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { VariableAutocompleteField } from '../../variables/variable-autocomplete-field.tsx';
import { RowList } from '../answers/row-list.tsx';
import { SideTabs } from '../answers/side-tabs.tsx';
import { useOptions } from '../answers/use-options.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import { AnswerView } from './answer-view.tsx';
import styles from './request-editor.module.css';
import { authorizationProperties } from './request-values.ts';

interface RequestPanelProps {
  tab: number;
  onTab: (tab: number) => void;
  isSending: boolean;
  /** Somebody points at a value of the answer. */
  onPick: PickValue;
}

/** What is sent, and what came back. */
export function RequestPanel({ tab, onTab, ...answer }: RequestPanelProps) {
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
      <AnswerView {...answer} />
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
