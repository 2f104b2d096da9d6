/*
 * Builds the records of a ready-made API test: a snippet, two flows, and the test that lists both
 * flows by id. The requests are written as short samples, which step turns into items of a Postman
 * collection with added fields for checks and variables. Values travel between requests by name:
 * the first answer gives the key for the test's bearer token, and the created invoice gives the id
 * that the later paths contain. The order of the samples and of the flows therefore matters.
 */
import type { FirstRecord } from './sample-workspace.ts';

/** A test of the sample shop's API that passes as it is: the first run is one press. */

type Fields = Record<string, unknown>;

/**
 * Splits at the space: "JSONBody key" becomes assertTarget "JSONBody" with bodyPath "key", and
 * "Header Content-Type" gets a headerName instead. "Status" has no second word, so nothing more is
 * spread in. Words after the second are dropped, so a path must not contain a space.
 */
const target = (text: string): Fields => {
  const [assertTarget, argument] = text.split(' ');
  return {
    assertTarget,
    ...(argument && { [assertTarget === 'Header' ? 'headerName' : 'bodyPath']: argument }),
  };
};

interface Sample {
  id: string;
  name: string;
  request: string;
  body?: Fields;
  auth?: Fields;
  /** Target, comparison and value. */
  checks: [target: string, comparison: string, value: string][];
  /** Variables by name, each with where its value stands in the answer. */
  variables?: Record<string, string>;
}

/**
 * The ids of the event, script, checks and variables are derived from the sample's id, which
 * therefore has to be unique. Checks count from 1: the second one of "sample-create-an-invoice" is
 * "sample-create-an-invoice-check-2".
 */
function step({ id, name, request, body, auth, checks, variables = {} }: Sample): Fields {
  const [method, path] = request.split(' ') as [string, string];
  const segments = path.slice(1).split('/');
  return {
    id,
    name,
    request: {
      method,
      header: [],
      url: { raw: `{{@api.url}}${path}`, host: ['{{@api.url}}'], path: segments },
      ...(body && { body }),
      ...(auth && { auth }),
    },
    event: [
      {
        id: `${id}-checks`,
        listen: 'test',
        script: { id: `${id}-script`, type: 'text/javascript', exec: [] },
        vornAssertions: checks.map(([where, assertType, value], at) => ({
          id: `${id}-check-${at + 1}`,
          ...target(where),
          assertType,
          value,
        })),
        vornVariables: Object.entries(variables).map(([variableName, where]) => ({
          id: `${id}-${variableName}`,
          ...target(where),
          variableName,
        })),
      },
    ],
  };
}

const collection = (name: string, samples: Sample[]): Fields => ({
  info: { name, schema: 'https://schema.getpostman.com/json/collection/v2.1.0/collection.json' },
  item: samples.map(step),
});

const json = (value: Fields): Fields => ({
  mode: 'raw',
  raw: JSON.stringify(value, null, 2),
  options: { raw: { language: 'json' } },
});

/**
 * The first request opts out of the test's bearer authentication, because the key for it only
 * comes with this answer. The second request has no auth of its own and so falls under the test's.
 */
const logIn: Sample[] = [
  {
    id: 'sample-get-a-key',
    name: 'Get a key',
    request: 'POST /keys',
    body: json({ name: '{{@account}}' }),
    auth: { type: 'noauth' },
    checks: [['Status', 'Equals', '201']],
    variables: { key: 'JSONBody key' },
  },
  {
    id: 'sample-read-the-account',
    name: 'Read the account',
    request: 'GET /account',
    checks: [['JSONBody name', 'Equals', '{{@account}}']],
  },
];

/**
 * The first request has to stay first: the other two have the id from its answer in their paths.
 * Its disabled discount is not meant to count, so the expected total is the plain amount, 1200.
 */
const invoices: Sample[] = [
  {
    id: 'sample-create-an-invoice',
    name: 'Create an invoice',
    request: 'POST /invoices',
    body: {
      mode: 'urlencoded',
      urlencoded: [
        { key: 'customer', value: '{{@customer.name}}' },
        { key: 'amount', value: '1200', description: 'Without tax' },
        { key: 'discount', value: '15', description: 'Only in June', disabled: true },
      ],
    },
    checks: [
      ['Status', 'Equals', '201'],
      ['Header Content-Type', 'Contains', 'json'],
      ['JSONBody total', 'Equals', '1200'],
    ],
    variables: { 'invoice.id': 'JSONBody id' },
  },
  {
    id: 'sample-read-the-invoice',
    name: 'Read the invoice',
    request: 'GET /invoices/{{@invoice.id}}',
    checks: [['JSONBody customer', 'Equals', '{{@customer.name}}']],
  },
  {
    id: 'sample-delete-the-invoice',
    name: 'Delete the invoice',
    request: 'DELETE /invoices/{{@invoice.id}}',
    checks: [['Status', 'Equals', '204']],
  },
];

/**
 * The ids are fixed and do not depend on the workspace. The ids of the two flows appear again in
 * the test's list, so they have to be changed in both places.
 */
export function sampleApiTest(workspace: string, sampleShop: string): FirstRecord[] {
  const shared = { organization_id: workspace, flow_type: 'api' };
  const script =
    "pm.test('Answers within a second', () => pm.expect(pm.response.responseTime).to.be.below(1000));";
  return [
    [
      'snippet',
      {
        id: 'sample-answers-within-a-second',
        name: 'Answers within a second',
        organization_id: workspace,
        snippet_type: 'postman',
        reusable: true,
        description: 'For the script after a request.',
        body: Buffer.from(script).toString('base64'),
      },
    ],
    [
      'flow',
      {
        ...shared,
        id: 'sample-api-log-in',
        reusable: true,
        description: 'Log in',
        api_steps: collection('Log in', logIn),
      },
    ],
    [
      'flow',
      {
        ...shared,
        id: 'sample-api-invoices',
        reusable: false,
        description: 'Invoices',
        api_steps: collection('Invoices', invoices),
      },
    ],
    [
      'test',
      {
        id: 'sample-api-test',
        name: 'Invoices',
        organization_id: workspace,
        test_type: 'api',
        api_url: `${sampleShop}/api`,
        flows: ['sample-api-log-in', 'sample-api-invoices'],
        api_configuration: { authentication: { type: 'bearer', bearer: { token: '{{@key}}' } } },
        variables: {
          inputs: [
            { name: 'account', default_value: 'Garden Café' },
            { name: 'customer.name', default_value: 'Blue Bicycle Club' },
          ],
        },
      },
    ],
  ];
}
