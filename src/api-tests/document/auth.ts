import type { ApiAuthentication } from '../../api/models/index.ts';
import type { OAuth1Form, PostmanAuth, VornAuth } from './types.ts';
import {
  API_KEY_AUTH,
  BASIC_AUTH,
  BEARER_TOKEN_AUTH,
  DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE,
  DEFAULT_API_KEY_LOCATION,
  DEFAULT_OAUTH1_VERSION,
  HMAC_SHA1_SIGNATURE,
  NO_AUTH,
  OAUTH1_AUTH,
  VornSupportedPostmanAuthTypes,
} from './vocabulary.ts';

/**
 * Three shapes of the same thing: the editor's form (`VornAuth`), the collection format's lists of attributes
 * (`PostmanAuth`) and the service's record (`ApiAuthentication`).
 */

interface Attribute {
  key: string;
  /** Its name in the service's record. */
  field: string;
  isFlag?: true;
  default?: unknown;
}

interface AuthKind {
  /** The service's name for the record of this kind. */
  record: 'api_key' | 'basic' | 'bearer' | 'oauth1';
  attributes: Attribute[];
}

const same = (...keys: string[]): Attribute[] => keys.map(key => ({ key, field: key }));

const kinds: Record<string, AuthKind> = {
  [API_KEY_AUTH]: {
    record: 'api_key',
    attributes: [...same('key', 'value'), { key: 'in', field: 'location' }],
  },
  [BASIC_AUTH]: { record: 'basic', attributes: same('username', 'password') },
  [BEARER_TOKEN_AUTH]: { record: 'bearer', attributes: same('token') },
  [OAUTH1_AUTH]: {
    record: 'oauth1',
    attributes: [
      {
        key: 'addParamsToHeader',
        field: 'add_parameters_to_header',
        isFlag: true,
        default: DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE,
      },
      { key: 'addEmptyParamsToSign', field: 'add_empty_parameters_to_signature', isFlag: true },
      { key: 'callback', field: 'callback_url' },
      { key: 'consumerKey', field: 'consumer_key' },
      { key: 'consumerSecret', field: 'consumer_secret' },
      { key: 'includeBodyHash', field: 'include_body_hash', isFlag: true },
      ...same('nonce', 'realm'),
      { key: 'signatureMethod', field: 'signature_method', default: HMAC_SHA1_SIGNATURE },
      ...same('timestamp', 'token'),
      { key: 'tokenSecret', field: 'token_secret' },
      { key: 'verifier', field: 'verifier' },
      { key: 'version', field: 'version', default: DEFAULT_OAUTH1_VERSION },
    ],
  },
};

const isSet = (value: unknown): boolean => value !== undefined && value !== null;
const isGiven = (value: unknown): boolean => isSet(value) && value !== '';

/** Whether the editor has a form for it. */
export const isSupportedAuth = (type: string | undefined): boolean =>
  type === NO_AUTH || (VornSupportedPostmanAuthTypes as readonly (string | undefined)[]).includes(type);

/** The format's list; `name` says by which names the record holds its values. Values of no known name stay. */
function toPostman(type: string, record: object, name: 'key' | 'field', withDefaults = false): PostmanAuth {
  const kind = kinds[type];
  if (!kind) return { type };
  const values = new Map<string, unknown>(Object.entries(record));
  const isWanted = type === OAUTH1_AUTH ? isGiven : isSet;
  const list = kind.attributes.map(attribute => {
    const value = values.get(attribute[name]);
    values.delete(attribute[name]);
    const isMissing = withDefaults && !isGiven(value) && attribute.default !== undefined;
    return {
      key: attribute.key,
      value: isMissing ? attribute.default : value,
      type: attribute.isFlag ? 'boolean' : 'string',
    };
  });
  const others = [...values].map(([key, value]) => ({ key, value, type: typeof value }));
  return { type, [type]: [...list, ...others].filter(({ value }) => isWanted(value)) };
}

/** From the form to the collection format; nothing for the type to skip. */
export function vornAuthToPostman(form: VornAuth | undefined, typeToSkip?: string): PostmanAuth | undefined {
  if (!form || form.type === typeToSkip) return undefined;
  return toPostman(form.type, form[form.type as 'basic'] ?? {}, 'key', true);
}

/** The attributes of the auth's own type by key. Older collections hold them as a record. */
function attributesOf(auth: PostmanAuth): Record<string, unknown> {
  const attributes: unknown = auth[auth.type ?? ''];
  if (!Array.isArray(attributes)) return { ...(attributes as object | undefined) };
  return Object.fromEntries(attributes.map(({ key, value }) => [key, value]));
}

/** From the collection format to the form. Of a kind of log-in that the editor has no fields for, it holds the type. */
export function postmanAuthToVornAuth(auth: PostmanAuth | null | undefined, defaultType: string): VornAuth {
  const type = auth?.type;
  if (!auth || !type) return { type: defaultType };
  if (type === NO_AUTH || !isSupportedAuth(type)) return { type };
  const fields = attributesOf(auth);
  if (type === API_KEY_AUTH) return { type, apikey: { in: DEFAULT_API_KEY_LOCATION, ...fields } };
  if (type === OAUTH1_AUTH) {
    const oauth1: OAuth1Form = { ...fields };
    // One that says other things but not this is sent in the address.
    oauth1.addParamsToHeader ??= Object.keys(fields).length ? false : DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE;
    return { type, oauth1 };
  }
  return { type, [type]: fields };
}

/** From the collection format to the service's record; nothing for "noauth". */
export function postmanAuthToApiTestAuth(
  auth: PostmanAuth | null | undefined,
): ApiAuthentication | undefined {
  const type = auth?.type;
  if (!auth || !type || type === NO_AUTH) return undefined;
  const kind = kinds[type];
  if (!kind) return { type } as ApiAuthentication;
  const values = Object.entries(attributesOf(auth)).filter(([, value]) => isSet(value));
  const fieldOf = (name: string) => kind.attributes.find(({ key }) => key === name)?.field ?? name;
  const record = Object.fromEntries(values.map(([key, value]) => [fieldOf(key), value]));
  return { type, [kind.record]: record } as ApiAuthentication;
}

/** From the service's record to the collection format. */
export function apiTestAuthToPostmanAuth(auth: ApiAuthentication): PostmanAuth {
  return toPostman(auth.type, auth[kinds[auth.type]?.record ?? 'basic'] ?? {}, 'field');
}
