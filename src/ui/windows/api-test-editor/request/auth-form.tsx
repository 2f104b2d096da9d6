/*
 * Edits how a test, a flow or a request logs in. A table maps each supported type to its fields,
 * and the form draws one input for each entry, so a new field is mostly a new entry and its text.
 * The chosen type and the values go straight into the document, with a separate branch for each
 * type. Flows and requests may also inherit, and the label of that choice names the log-in that
 * would then count. Types known only from an imported collection can be chosen but not edited.
 */
import { isSupportedAuth } from '../../../../api-tests/document/auth.ts';
import type { PostmanAuth, VornAuth } from '../../../../api-tests/document/types.ts';
import {
  API_KEY_AUTH,
  BASIC_AUTH,
  BEARER_TOKEN_AUTH,
  DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE,
  DEFAULT_API_KEY_LOCATION,
  DEFAULT_OAUTH1_VERSION,
  HMAC_SHA1_SIGNATURE,
  INHERIT_AUTH_FROM_PARENT_VALUE,
  NO_AUTH,
  OAUTH1_AUTH,
} from '../../../../api-tests/document/vocabulary.ts';
import { PasswordField } from '../../../kit/password-field.tsx';
import { SelectInput } from '../../../kit/select-input.tsx';
import { CheckboxInput } from '../../../kit/toggles.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../../variables/reference-input.tsx';
import { VariableAutocomplete } from '../../../variables/variable-autocomplete.tsx';
import type { Path } from '../document/document-store.ts';
import { flowPath, useDocumentField, useDocumentValue } from '../document/use-document.ts';
import styles from './request.module.css';

interface AuthField {
  /**
   * Last part of the document path and of the text key for the label.
   */
  key: string;
  /**
   * Decides which input is drawn; without a kind it is a plain text field that takes variables.
   */
  kind?: 'secret' | 'flag' | 'choice';
  /**
   * Required for the kind choice, where the input reads it without a check.
   */
  choices?: readonly string[];
  /** Counts where nothing is chosen. */
  usual?: string | boolean;
}

/** What each way to log in asks for. */
const fieldsByType: Record<string, readonly AuthField[]> = {
  [INHERIT_AUTH_FROM_PARENT_VALUE]: [],
  [NO_AUTH]: [],
  [API_KEY_AUTH]: [
    { key: 'key' },
    { key: 'value', kind: 'secret' },
    { key: 'in', kind: 'choice', choices: ['header', 'query'], usual: DEFAULT_API_KEY_LOCATION },
  ],
  [BASIC_AUTH]: [{ key: 'username' }, { key: 'password', kind: 'secret' }],
  [BEARER_TOKEN_AUTH]: [{ key: 'token', kind: 'secret' }],
  [OAUTH1_AUTH]: [
    { key: 'consumerKey' },
    { key: 'consumerSecret', kind: 'secret' },
    { key: 'token' },
    { key: 'tokenSecret', kind: 'secret' },
    {
      key: 'signatureMethod',
      kind: 'choice',
      choices: [HMAC_SHA1_SIGNATURE, 'HMAC-SHA256', 'HMAC-SHA512', 'PLAINTEXT'],
      usual: HMAC_SHA1_SIGNATURE,
    },
    { key: 'version', usual: DEFAULT_OAUTH1_VERSION },
    { key: 'realm' },
    { key: 'callback' },
    { key: 'verifier' },
    { key: 'timestamp' },
    { key: 'nonce' },
    { key: 'addParamsToHeader', kind: 'flag', usual: DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE },
    { key: 'addEmptyParamsToSign', kind: 'flag' },
    { key: 'includeBodyHash', kind: 'flag' },
  ],
};

/** Ways to log in that only a collection can bring along. */
const namesOfImported: Record<string, string> = {
  awsv4: 'AWS Signature',
  digest: 'Digest',
  edgegrid: 'Akamai EdgeGrid',
  hawk: 'Hawk',
  jwt: 'JWT Bearer',
  ntlm: 'NTLM',
  oauth2: 'OAuth 2.0',
};

interface AuthFormProps {
  /** Of the test, or of the request or collection, which can log in as what is around it does. */
  owner: Path;
  /**
   * Decides where the log-in is stored and whether it can be inherited; a test has nothing around
   * it to inherit from.
   */
  of: 'test' | 'flow' | 'request';
}

/** Whose log-in counts where a request or a flow has none of its own, and which that is. */
function useInheritedAuth({ owner, of }: AuthFormProps): { from: 'flow' | 'test'; type: string } {
  // Relies on the owner path of a flow or a request having the flow's id as its second part.
  const flow = flowPath(String(owner[1]), 'api_steps');
  const ofFlow = useDocumentValue<string | undefined>([...flow, 'vornTemporaryStorage', 'vornAuth', 'type']);
  const ofTest = useDocumentValue<string | undefined>([
    'test',
    'form_api_configuration',
    'authentication',
    'type',
  ]);
  // Only a request looks at the flow; a flow asking for itself goes on to the test. With
  // BASIC_AUTH on the flow and BEARER_TOKEN_AUTH on the test, a request gets BASIC_AUTH. If the
  // flow inherits or has no type, it gets BEARER_TOKEN_AUTH, and without a type on the test,
  // NO_AUTH.
  return of === 'request' && ofFlow && ofFlow !== INHERIT_AUTH_FROM_PARENT_VALUE
    ? { from: 'flow', type: ofFlow }
    : { from: 'test', type: ofTest ?? NO_AUTH };
}

export function AuthForm({ owner, of }: AuthFormProps) {
  const text = useText('apiTestEditor');
  const path = of === 'test' ? [...owner, 'authentication'] : [...owner, 'vornTemporaryStorage', 'vornAuth'];
  const [auth, setAuth] = useDocumentField<VornAuth>(path);
  // The log-in in the collection's own format, which for a request lies one level deeper, under
  // request. It is only read here; choices are written to the path above.
  const imported = useDocumentValue<PostmanAuth | undefined>([
    ...owner,
    ...(of === 'request' ? ['request'] : []),
    'auth',
  ])?.type;
  // With nothing stored, a test doesn't log in, while a flow or a request inherits.
  const type = auth?.type ?? (of === 'test' ? NO_AUTH : INHERIT_AUTH_FROM_PARENT_VALUE);
  // The options follow the order of the table, and inheriting is left out for a test.
  const types = Object.keys(fieldsByType).filter(
    value => of !== 'test' || value !== INHERIT_AUTH_FROM_PARENT_VALUE,
  );
  // Whoever has chosen another one finds back to it.
  if (imported && !isSupportedAuth(imported)) types.push(imported);
  const inherited = useInheritedAuth({ owner, of });
  // Calls itself once for inheriting, to put the name of the inherited type into the label. This
  // ends because useInheritedAuth passes over a flow that inherits, and the form doesn't offer
  // inheriting to a test.
  const labelOf = (value: string): string => {
    if (value === INHERIT_AUTH_FROM_PARENT_VALUE)
      return text(`auth.type.inherit.${inherited.from}`, { name: labelOf(inherited.type) });
    if (isSupportedAuth(value)) return text(`auth.type.${value}`);
    // For example, oauth2 is shown as OAuth 2.0, while a type missing from the names is shown as
    // it is written.
    return text('auth.type.imported', { name: namesOfImported[value] ?? value });
  };
  const toOption = (value: string) => ({ value, label: labelOf(value) });
  // Choosing a type keeps the rest of auth, so the values of the previous type are back when the
  // user returns to it. Each type has its own branch: the token of BEARER_TOKEN_AUTH and that of
  // OAUTH1_AUTH don't overwrite each other. The type is in the React key as well, so that an input
  // isn't reused between them.
  return (
    <div className={styles.fields}>
      <SelectInput
        ariaLabel={text('auth.type')}
        options={types.map(toOption)}
        value={toOption(type)}
        onChange={({ value }) => setAuth({ ...auth, type: value })}
      />
      {!fieldsByType[type] && <p>{text('auth.imported')}</p>}
      {fieldsByType[type]?.map(field => (
        <AuthFieldInput key={`${type} ${field.key}`} field={field} path={[...path, type, field.key]} />
      ))}
    </div>
  );
}

function AuthFieldInput({ field, path }: { field: AuthField; path: Path }) {
  const text = useText('apiTestEditor');
  // The usual value fills in only for undefined and isn't written until the user changes the
  // field. A stored false or an emptied text therefore stays as it is.
  const [value = field.usual, setValue] = useDocumentField<string | boolean>(path);
  const label = text(`auth.${field.key}`);
  const shown = String(value ?? '');
  switch (field.kind) {
    // Only a real true ticks the box; a stored text such as "true" doesn't.
    case 'flag':
      return (
        // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is inside
        <label className={styles.flag}>
          <CheckboxInput checked={value === true} onChange={setValue} />
          <span>{label}</span>
        </label>
      );
    case 'choice': {
      // A stored value outside the choices finds no option, so the select gets undefined as its
      // value.
      const options = field.choices!.map(choice => ({ value: choice, label: text(`auth.choice.${choice}`) }));
      return (
        <SelectInput
          label={label}
          options={options}
          value={options.find(option => option.value === value)}
          onChange={option => setValue(option.value)}
        />
      );
    }
    case 'secret':
      return (
        <VariableAutocomplete
          label={label}
          initialValue={shown}
          onChange={setValue}
          renderInput={props => <PasswordField {...props} />}
        />
      );
    default:
      return <ReferenceInput label={label} value={shown} onChange={setValue} />;
  }
}
