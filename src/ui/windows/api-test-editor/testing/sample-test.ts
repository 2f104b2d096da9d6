import type { Flow } from '../../../../api/models/index.ts';
import { createEmptyRequest } from '../../../../api-tests/document/items.ts';
import { createEmptyApiFlow } from '../../../../api-tests/document/new-flows.ts';
import type {
  ApiFlow,
  ApiTestFormValues,
  Assertion,
  PostmanItem,
  PostmanRequest,
  StepExecutionResult,
  VariableAssignment,
} from '../../../../api-tests/document/types.ts';
import { parseUrl } from '../../../../api-tests/document/url.ts';
import { buildEditorFormValues } from '../../../../api-tests/saving/load-test.ts';

interface Step {
  name: string;
  method?: string;
  url?: string;
  request?: Partial<PostmanRequest>;
  assertions?: Omit<Assertion, 'id'>[];
  variables?: Omit<VariableAssignment, 'id'>[];
}

let lastId = 0;
const withId = <Fields>(fields: Fields) => ({ id: `id ${++lastId}`, ...fields });

export function step({ name, method = 'GET', url = '{{@api.url}}/invoices', ...more }: Step): PostmanItem {
  const item = createEmptyRequest();
  const [event] = item.event!;
  return {
    ...item,
    name,
    request: { ...item.request, method, url: parseUrl(url), ...more.request },
    event: [
      {
        ...event!,
        vornAssertions: (more.assertions ?? []).map(withId),
        vornVariables: (more.variables ?? []).map(withId),
      },
    ],
  };
}

export function flow(fields: Partial<ApiFlow>, ...steps: PostmanItem[]): Flow {
  const empty = createEmptyApiFlow('w');
  return { ...empty, api_steps: { ...empty.api_steps, item: steps }, ...fields } as Flow;
}

export const testOf = (flows: Flow[], fields = {}): ApiTestFormValues =>
  buildEditorFormValues({
    test: {
      invariant_id: 't',
      name: 'Invoices',
      workspace_id: 'w',
      organization_id: 'w',
      variables: {
        inputs: [
          { name: 'api.url', default_value: 'http://shop.localhost/api' },
          { name: 'customer.name', default_value: 'Blue Bicycle Club' },
          { name: 'invoice.id', default_value: '' },
        ],
      },
      ...fields,
    },
    flows,
  });

/** A shared flow that logs in, and three requests of the test's own. */
export const invoices = (): ApiTestFormValues =>
  testOf([
    flow(
      {
        id: 'log-in',
        invariant_id: 'log-in',
        reusable: true,
        description: 'Log in',
        parameters: [{ name: 'user', default_value: 'ann' }],
      },
      step({ name: 'Get a key', method: 'POST', url: '{{@api.url}}/keys' }),
      step({ name: 'Read the account', url: '{{@api.url}}/account' }),
    ),
    flow(
      {},
      step({
        name: 'Create an invoice',
        method: 'POST',
        request: {
          header: [{ key: 'Accept', value: 'application/json' }],
          body: {
            mode: 'formdata',
            formdata: [
              { key: 'customer', value: '{{@customer.name}}', type: 'text' },
              { key: 'amount', value: '1200', description: 'Without tax', type: 'text' },
              { key: 'discount', value: '15', description: 'Only in June', disabled: true, type: 'text' },
            ],
          },
        },
        assertions: [
          { assertTarget: 'Status', assertType: 'Equals', value: '201' },
          { assertTarget: 'Header', headerName: 'Content-Type', assertType: 'Contains', value: 'json' },
          { assertTarget: 'JSONBody', bodyPath: 'total', assertType: 'Equals', value: '1200' },
        ],
        variables: [{ assertTarget: 'JSONBody', bodyPath: 'id', variableName: 'invoice.id' }],
      }),
      step({ name: 'Read the invoice', url: '{{@api.url}}/invoices/{{@invoice.id}}' }),
      step({ name: 'Delete the invoice', method: 'DELETE', url: '{{@api.url}}/invoices/{{@invoice.id}}' }),
    ),
  ]);

const answer = { id: 1042, customer: 'Blue Bicycle Club', total: 1020, currency: 'EUR', status: 'sent' };

/** As the sample's third request is answered: one check fails. */
export const answered = (request?: PostmanRequest, body: unknown = answer): StepExecutionResult => {
  const data = new TextEncoder().encode(JSON.stringify(body));
  return {
    request: { ...request, url: parseUrl('http://shop.localhost/api/invoices') },
    response: {
      code: 201,
      status: 'Created',
      header: [
        { key: 'Content-Type', value: 'application/json' },
        { key: 'Set-Cookie', value: 'session=f7a9c2' },
      ],
      stream: { data },
      responseSize: data.length,
      responseTime: 184,
    },
    assertions: [
      { assertion: 'Status code equals 201' },
      { assertion: 'Header Content-Type contains json' },
      {
        assertion: 'JSON body total equals 1200',
        error: {
          name: 'AssertionError',
          message: 'expected 1020 to deeply equal 1200',
          test: 'JSON body total equals 1200',
        },
      },
    ],
    vornConsoleEvents: [],
  };
};
