/** A collection that uses what collections can: every way to log in and to send a body, and scripts at each level. */

const script = (listen: string, exec: string[]) => ({ listen, script: { type: 'text/javascript', exec } });

const isSent = (path: string, value: unknown) => [
  `pm.test(${JSON.stringify(`${path} is sent`)}, () => {`,
  `  pm.expect(require('lodash').get(pm.response.json(), ${JSON.stringify(path)})).to.eql(${JSON.stringify(value)});`,
  '});',
];

interface Sent {
  auth?: object;
  body?: object;
  header?: object[];
  url?: string;
}

const request = (name: string, { url = '/post', ...sent }: Sent, exec: string[]) => ({
  name,
  request: { method: sent.body ? 'POST' : 'GET', url: `{{host}}${url}`, ...sent },
  event: [script('test', exec)],
});

const auth = (type: string, values: Record<string, unknown>) => ({
  type,
  [type]: Object.entries(values).map(([key, value]) => ({ key, value, type: 'string' })),
});

const login = { username: 'postman', password: 'password' };
const isIn = ['pm.test("is in", () => pm.expect(pm.response.json()).to.have.property("authenticated"));'];

export const sampleCollection = (host: string) => ({
  info: {
    name: 'Everything',
    schema: 'https://schema.getpostman.com/json/collection/v2.1.0/collection.json',
  },
  auth: auth('bearer', { token: 't0ken' }),
  event: [
    script('prerequest', ['pm.variables.set("from", "collection");']),
    script('test', ['pm.test("answered", () => pm.expect(pm.response.code).to.be.below(500));']),
  ],
  variable: [{ key: 'host', value: host }],
  item: [
    request('bearer of the collection', { url: '/bearer' }, isIn),
    request('basic', { url: '/basic-auth', auth: auth('basic', login) }, isIn),
    request('digest', { url: '/digest-auth', auth: auth('digest', login) }, isIn),
    request('no log-in', { url: '/bearer', auth: { type: 'noauth' } }, isIn),
    request(
      'key in the query',
      { url: '/get', auth: auth('apikey', { key: 'k', value: 'v', in: 'query' }) },
      isSent('args.k', 'v'),
    ),
    request(
      'OAuth 1.0',
      {
        url: '/oauth1',
        auth: auth('oauth1', { consumerKey: 'k', consumerSecret: 's', addParamsToHeader: true }),
      },
      ['pm.test("signed", () => pm.response.to.have.status(200));'],
    ),
    request('text', { body: { mode: 'raw', raw: 'from {{from}}' } }, isSent('data', 'from collection')),
    request(
      'JSON',
      { body: { mode: 'raw', raw: '{"a": [1]}', options: { raw: { language: 'json' } } } },
      isSent('json.a', [1]),
    ),
    request(
      'form',
      {
        body: {
          mode: 'urlencoded',
          urlencoded: [
            { key: 'a', value: '1' },
            { key: 'b', disabled: true },
          ],
        },
      },
      isSent('form', { a: '1' }),
    ),
    request(
      'parts',
      { body: { mode: 'formdata', formdata: [{ key: 'a', value: '1', type: 'text' }] } },
      isSent('form', { a: '1' }),
    ),
    request('GraphQL', { body: { mode: 'graphql', graphql: { query: '{ a }', variables: '' } } }, [
      ...isSent('json.query', '{ a }'),
      'pm.sendRequest(pm.variables.get("host") + "/cookies/set?seen=yes", (error, answer) => {',
      '  pm.test("a script asks, too", () => pm.expect(answer.json().cookies.seen).to.equal("yes"));',
      '});',
      'pm.collectionVariables.set("order", "7");',
    ]),
    request('cookies', { url: '/cookies' }, [
      ...isSent('cookies.seen', 'yes'),
      'pm.execution.setNextRequest("last");',
    ]),
    request('left out', { url: '/status/500' }, ['pm.test("runs", () => pm.expect.fail());']),
    request('last', { url: '/get?order={{order}}' }, [
      ...isSent('args.order', '7'),
      'throw new Error("over");',
    ]),
  ],
});
