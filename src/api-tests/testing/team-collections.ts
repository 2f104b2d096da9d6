/** Collections as teams have them after years: scripts on every level that rely on each other, jumps and environments. */

type Script = string | { before?: string; after?: string };

const eventsOf = (script: Script | undefined) => {
  const { before = '', after = '' } = typeof script === 'string' ? { after: script } : (script ?? {});
  return [
    ['prerequest', before],
    ['test', after],
  ].flatMap(([listen, text]) => (text ? [{ listen, script: { exec: text.split('\n') } }] : []));
};

const get = (name: string, script?: Script, more: object = {}) => ({
  name,
  request: { method: 'GET', url: `{{host}}/get?${name}`, ...more },
  event: eventsOf(script),
});

const folder = (name: string, script: Script, ...item: object[]) => ({ name, item, event: eventsOf(script) });

const check = (name: string, holds: string) =>
  `pm.test(${JSON.stringify(name)}, () => pm.expect(${holds}).to.be.ok);`;

const next = (name: string | null) => `pm.execution.setNextRequest(${JSON.stringify(name)});`;

interface TeamCollection {
  item: object[];
  /** Of the whole collection. */
  script?: Script;
  variable?: { key: string; value?: unknown }[];
  environment?: Record<string, string>;
}

const collections: Record<string, TeamCollection> = {
  'a folder whose script returns early': {
    item: [folder('F', 'if (pm.response.code === 200) return;', get('a', check('wrong', 'false')))],
  },
  'the same function in folder and request': {
    item: [
      folder(
        'F',
        `function check() { ${check('of the folder', 'true')} }\ncheck();`,
        get('a', `function check() { ${check('of the request', 'false')} }\ncheck();`),
      ),
    ],
  },
  'names that clash': {
    item: [
      folder(
        'F',
        `var json = pm.response.json();\n${check('folder', 'json')}`,
        get('a', `const json = pm.response.json();\n${check('request', 'json.args')}`),
      ),
    ],
  },
  'a folder whose script fails': {
    item: [folder('F', 'throw new Error("over");', get('a', check('still checked', 'true')))],
  },
  'folders in folders': {
    item: [
      get('first'),
      folder(
        'Outer',
        { before: 'pm.variables.set("path", "outer");', after: check('outer', 'true') },
        folder(
          'Inner',
          {
            before: 'pm.variables.set("path", pm.variables.get("path") + " inner");',
            after: check('inner', 'true'),
          },
          get('a', {
            before: 'pm.request.headers.add({ key: "X", value: pm.variables.get("path") });',
            after: 'pm.environment.set("place", pm.execution.location.join(" / "));',
          }),
          get('b', check('path', 'pm.variables.get("path") === "outer inner"')),
        ),
        get('c', check('path', 'pm.variables.get("path") === "outer"')),
      ),
      get('last'),
    ],
  },
  'a whole collection whose scripts return and declare': {
    script: {
      before: 'const at = Date.now();\nif (at) return;',
      after: `const json = pm.response.json();\n${check('all', 'json')}\nif (json) return;`,
    },
    item: [
      get('a', { before: 'const at = 1;', after: `const json = 1;\n${check('own', 'json === 1')}` }),
      folder('F', `const json = 2;\n${check('folder', 'json === 2')}`, get('b', check('b', 'false'))),
    ],
  },
  'a jump over a folder': {
    item: [
      get('a', next('d')),
      folder('F', '', get('b'), get('c')),
      get('d', next('b after all')),
      get('e'),
      get('b after all'),
    ],
  },
  'a loop that a counter ends': {
    variable: [{ key: 'round', value: 0 }],
    item: [
      get('a'),
      get(
        'again',
        `const round = Number(pm.collectionVariables.get("round")) + 1;
pm.collectionVariables.set("round", round);
if (round < 3) ${next('a')}`,
      ),
      get('b', check('three rounds', 'pm.collectionVariables.get("round") === 3')),
    ],
  },
  'an end before the end': { item: [get('a'), get('b', next(null)), get('c')] },
  'a jump from before a request': { item: [get('a', { before: next('c') }), get('b'), get('c')] },
  'a jump to nobody': { item: [get('a', next('nobody')), get('b')] },
  'two requests of one name': {
    item: [get('a', next('same')), get('same', check('first', 'true')), get('b'), get('same'), get('c')],
  },
  'a request that is skipped': {
    item: [
      get('a'),
      get('b', { before: 'pm.execution.skipRequest();', after: check('b', 'true') }),
      get('c'),
    ],
  },
  'stages of an environment': {
    environment: { stage: 'live', token: 't0ken' },
    variable: [{ key: 'stage', value: 'test' }],
    item: [
      get(
        'a',
        `if (pm.environment.get("stage") === "live") ${check('live', 'true')}
${check('collection', 'pm.collectionVariables.get("stage") === "test"')}
${check('nearest', 'pm.variables.get("stage") === "live"')}
pm.environment.set("token", pm.environment.get("token") + "2");
pm.environment.unset("stage");`,
      ),
      get('b', check('gone', '!pm.environment.has("stage")'), { url: '{{host}}/get?{{token}}&{{stage}}' }),
    ],
  },
  'values that hide each other': {
    environment: { who: 'environment' },
    variable: [{ key: 'who', value: 'collection' }],
    item: [
      get('a', 'pm.globals.set("who", "global");\npm.globals.set("only", { global: 1 });', {
        url: '{{host}}/get?{{who}}',
      }),
      get('b', 'pm.environment.unset("who");', { url: '{{host}}/get?{{who}}' }),
      get('c', 'pm.collectionVariables.unset("who");', { url: '{{host}}/get?{{who}}' }),
      get('d', 'pm.variables.set("who", "local");', { url: '{{host}}/get?{{who}}' }),
      get('e', check('global', 'pm.globals.get("only").global === 1'), { url: '{{host}}/get?{{who}}' }),
    ],
  },
  'a token for those who follow': {
    environment: { user: 'ann' },
    item: [
      get('log in', {
        before: `pm.sendRequest(pm.environment.get("host") + "/get?secret", (error, answer) => {
  pm.environment.set("token", answer.json().args.secret === "" ? "t0ken" : "none");
});`,
      }),
      folder('F', check('in', 'pm.response.json().authenticated'), {
        ...get('account', '', { url: '{{host}}/bearer' }),
        request: {
          url: '{{host}}/bearer',
          auth: { type: 'bearer', bearer: [{ key: 'token', value: '{{token}}' }] },
        },
      }),
    ],
  },
  'log-ins by folder': {
    item: [
      {
        ...folder('F', '', get('a', '', { url: '{{host}}/bearer' }), {
          ...folder('None', '', get('b', '', { url: '{{host}}/bearer' })),
          auth: { type: 'noauth' },
        }),
        auth: { type: 'bearer', bearer: [{ key: 'token', value: 't0ken' }] },
      },
      get('c', check('refused', 'pm.response.code === 401'), { url: '{{host}}/bearer' }),
    ],
  },
  'checks in the old way': {
    item: [
      get(
        'a',
        `var data = JSON.parse(responseBody);
tests["status"] = responseCode.code === 200;
tests["wrong"] = data.none === 1;
postman.setEnvironmentVariable("old", "way");
postman.setNextRequest("c");`,
      ),
      get('b'),
      get('c', 'tests["kept"] = environment.old === "way";'),
    ],
  },
  'scripts that look around': {
    item: [
      folder(
        'F',
        check('name', 'pm.info.requestName.length === 1'),
        get('a', check('iteration', 'pm.info.iteration === 0 && pm.info.iterationCount === 1')),
        get('b', check('event', 'pm.info.eventName === "test"')),
      ),
    ],
  },
  'checks that take their time': {
    item: [
      get(
        'a',
        `let finish;
pm.test("later", done => { finish = done; });
pm.test("left out", () => {});
pm.test.skip("not now", () => {});
setTimeout(() => { ${check('after all', 'false')} setTimeout(finish, 1); }, 10);`,
      ),
      get('b', 'throw new Error("over");'),
      get('c', check('goes on', 'true')),
    ],
  },
  'several scripts of one kind': {
    item: [
      {
        ...get('a'),
        event: [
          ...eventsOf(`const json = 1;\n${check('first', 'json')}\nif (json) return;`),
          ...eventsOf(`const json = 2;\n${check('second', 'json === 2')}`),
        ],
      },
    ],
  },
};

/** By what each has that others lack; all ask the server at this address. */
export const teamCollections = (host: string) =>
  Object.entries(collections).map(([name, { item, script, variable = [], environment = {} }]) => ({
    name,
    environment: { host, ...environment },
    collection: {
      info: { name, schema: 'https://schema.getpostman.com/json/collection/v2.1.0/collection.json' },
      item,
      variable,
      event: eventsOf(script),
    },
  }));
