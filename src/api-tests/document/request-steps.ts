import type {
  ApiAuthentication,
  ApiTestStep,
  ApiTestStepRequestBodyDefinition,
} from '../../api/models/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import { postmanAuthToApiTestAuth, vornAuthToPostman } from './auth.ts';
import { findFirstMatchingEvent, formatContent, getFormDataArray } from './items.ts';
import type {
  Assertion,
  FormDataRow,
  KeyValueRow,
  PostmanAuth,
  PostmanBody,
  PostmanEvent,
  PostmanItem,
  VariableAssignment,
  VornAuth,
} from './types.ts';
import { parseUrl } from './url.ts';
import { type BodyMode, NO_AUTH, TEST_LISTEN } from './vocabulary.ts';

/** A request as the service's test generation describes it. */
export type ItemDefinition = ApiTestStep;

/** A step to insert into a flow. Throws when the definition has no request. */
export function itemDefinitionToItem({ name, request, assertions, variables }: ItemDefinition): PostmanItem {
  if (!request) throw new Error('Request is required for API test step');
  const { url, method, body, auth } = request;
  const header: KeyValueRow[] = (request.header ?? []).map(({ key, value }) => ({
    key: key ?? '',
    value: value ?? '',
  }));
  const contentType = contentTypeHeaderForBody(body);
  if (contentType && !header.some(isContentType)) header.push(contentType);
  const itemBody = bodyOfDefinition(body);
  return {
    id: uuidV4(),
    ...(name && { name }),
    request: {
      url: parseUrl(url ?? ''),
      ...(method && { method }),
      header,
      ...(itemBody && { body: itemBody }),
      ...(auth && { auth: authOfDefinition(auth) }),
    },
    event: [checksOfDefinition(assertions ?? [], variables ?? [])],
  };
}

const isContentType = ({ key }: KeyValueRow): boolean => key?.toLowerCase() === 'content-type';

function bodyOfDefinition(
  body: ApiTestStepRequestBodyDefinition | null | undefined,
): PostmanBody | undefined {
  switch (body?.mode) {
    case 'raw':
      return { mode: 'raw', raw: body.raw ?? '' };
    case 'file': {
      const { src, vornFile } = body.file ?? {};
      return {
        mode: 'file',
        file: {
          src: src ?? '',
          vornFile: { id: vornFile?.id, name: vornFile?.name ?? '', type: vornFile?.type },
        },
      } as PostmanBody;
    }
    case 'urlencoded':
    case 'formdata':
    case 'graphql':
      return { mode: body.mode, [body.mode]: body[body.mode] };
    default:
      return undefined;
  }
}

/** The service's way to say it into the format's list. */
function authOfDefinition({ type, api_key, basic, bearer }: ApiAuthentication): PostmanAuth {
  const list = (values: Record<string, unknown>) =>
    Object.entries(values).map(([key, value]) => ({ key, value, type: 'string' }));
  switch (type) {
    case 'apikey': {
      const { key, value, location } = api_key ?? {};
      const known = {
        apikey: value,
        ...(key && { key }),
        ...(value && { value }),
        ...(location && { in: location }),
      };
      return { type, apikey: list(known) };
    }
    case 'basic':
      return { type, basic: list({ username: basic?.username, password: basic?.password }) };
    case 'bearer':
      return { type, bearer: list({ token: bearer?.token }) };
    default:
      return { type };
  }
}

function checksOfDefinition(assertions: object[], variables: object[]): PostmanEvent {
  return {
    id: uuidV4(),
    listen: TEST_LISTEN,
    script: { id: '', type: 'text/javascript', exec: [] },
    vornAssertions: assertions.map(assertion => ({ ...assertion, id: uuidV4() })),
    vornVariables: variables.map(variable => ({ ...variable, id: uuidV4() })),
  };
}

/** Throws when the item has no request. */
export function itemToItemDefinition(item: PostmanItem): ItemDefinition {
  const { name, request } = item;
  if (!request) throw new Error('Request is required for ItemDefinition');
  const { eventValue } = findFirstMatchingEvent(item.event, TEST_LISTEN);
  const definition = {
    stepType: 'api_test_step',
    name,
    request: {
      url: request.url?.raw ?? '',
      method: request.method,
      header: (request.header ?? []).map(({ key, value }) => ({ key, value })),
      body: definitionOfBody(item),
      auth: definitionOfAuth(request.auth),
    },
    assertions: eventValue?.vornAssertions?.map(definitionOfAssertion),
    variables: eventValue?.vornVariables?.map(definitionOfVariable),
  };
  return JSON.parse(JSON.stringify(definition));
}

const definitionOfAssertion = (entry: Assertion) => ({
  description: entry.description,
  assertTarget: entry.assertTarget,
  assertType: entry.assertType,
  bodyPath: entry.bodyPath,
  headerName: entry.headerName,
  value: entry.value,
  caseSensitive: entry.caseSensitive,
});

const definitionOfVariable = (entry: VariableAssignment) => ({
  description: entry.description,
  assertTarget: entry.assertTarget,
  bodyPath: entry.bodyPath,
  headerName: entry.headerName,
  variableName: entry.variableName,
});

/** A request holds the format's list, and where it comes from a form, the form. */
function definitionOfAuth(auth: PostmanAuth | VornAuth | null | undefined): ApiAuthentication | undefined {
  if (!auth?.type || Array.isArray((auth as PostmanAuth)[auth.type])) {
    return postmanAuthToApiTestAuth(auth as PostmanAuth | undefined);
  }
  const isForm = typeof (auth as PostmanAuth)[auth.type] === 'object';
  return isForm ? postmanAuthToApiTestAuth(vornAuthToPostman(auth as VornAuth, NO_AUTH)) : undefined;
}

function definitionOfBody(item: PostmanItem): object | undefined {
  const body = item.request?.body;
  switch (body?.mode) {
    case 'raw':
      return { mode: body.mode, raw: body.raw };
    case 'file': {
      const file: unknown = body.file;
      return { mode: body.mode, file: typeof file === 'string' ? { src: file } : fileOf(body.file) };
    }
    case 'urlencoded':
      return { mode: body.mode, urlencoded: (body.urlencoded ?? []).map(textRow) };
    case 'formdata':
      return { mode: body.mode, formdata: getFormDataArray(item).map(formDataRow) };
    case 'graphql':
      return { mode: body.mode, graphql: body.graphql };
    default:
      return undefined;
  }
}

const fileOf = (file: FormDataRow | PostmanBody['file']) => ({ src: file?.src, vornFile: file?.vornFile });

const asText = (value: unknown): string | undefined =>
  value === undefined || value === null ? undefined : String(value);

const textRow = ({ key, value, description, disabled }: KeyValueRow) => ({
  key,
  value: asText(value),
  description: description && formatContent(description),
  disabled,
});

const formDataRow = (row: FormDataRow) =>
  row.type === 'file'
    ? { ...textRow({ ...row, value: '' }), type: 'file', ...fileOf(row) }
    : { ...textRow(row), type: 'text' };

const impliedByMode: Partial<Record<BodyMode, string>> = {
  raw: 'application/json',
  file: 'multipart/form-data',
  urlencoded: 'application/x-www-form-urlencoded',
  formdata: 'multipart/form-data',
  graphql: 'application/json',
};

function contentTypeHeaderForBody(
  body: Pick<ApiTestStepRequestBodyDefinition, 'mode'> | null | undefined,
): { key: string; value: string } | undefined {
  const value = body?.mode && impliedByMode[body.mode];
  return value ? { key: 'Content-Type', value } : undefined;
}
