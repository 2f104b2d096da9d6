import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { startPasswordProxy } from '../../test/password-proxy.ts';
import { inEnglish } from '../model/page/index.ts';
import { BrowserStepExecutor } from './browser-step-executor.ts';
import { BrowserEvent, type Frame, Headmode, type LaunchOptions } from './contract.ts';
import { runTest } from './runs/run-test.ts';
import { TestContext } from './test-context.ts';
import { servePages } from './testing/stage.ts';

const window = { width: 900, height: 600, headmode: Headmode.Headless };
const requests: string[] = [];
let site: Awaited<ReturnType<typeof servePages>>;
let executor: BrowserStepExecutor;

beforeAll(async () => {
  site = await servePages({
    '/': (request, response) => {
      requests.push(`${request.headers['x-test']} ${request.headers['accept-language']}`);
      response.writeHead(200, {
        'content-type': 'text/html',
        'content-security-policy': "script-src 'none'",
      });
      response.end(`<iframe name="child" src="/said?frame"></iframe>`);
    },
    '/said': '<!doctype html><title>Said</title><script>tell(location.search)</script>',
    '/asks': '<!doctype html><script>document.title = confirm("Sure?")</script>',
    '/greets':
      '<!doctype html><script>document.title = localStorage.seen ? "Shop" : "Welcome"; localStorage.seen = 1</script>',
    '/secret': ({ headers }, response) => {
      const isKnown = headers.authorization === `Basic ${btoa('ada:lovelace')}`;
      response.writeHead(isKnown ? 200 : 401, { 'www-authenticate': 'Basic realm="test"' });
      response.end('<title>Secret</title>');
    },
  });
});
afterAll(() => site.close());
afterEach(() => executor?.close());

async function launch(
  options: Partial<LaunchOptions>,
  context = new TestContext({ startUrl: `${site.url}/` }),
) {
  executor = new BrowserStepExecutor(context, { ...window, ...options });
  return (await executor.initializeNewBrowser())!;
}

test('Pages, pop-ups included, have all settings from their first request on; bindings know who calls', async () => {
  const context = new TestContext({ startUrl: `${site.url}/` });
  context.setExtraHttpHeaders({ 'x-test': 'yes' });
  const browser = await launch(
    {
      bypassContentSecurityPolicy: true,
      localizationOptions: { locale: 'ja', timezone_identifier: 'Asia/Tokyo' },
      deviceEmulationConfig: {
        orientation: 'landscape_primary',
        device_config: {
          user_agent: 'A telephone',
          screen: { device_pixel_ratio: 2, horizontal: { width: 800, height: 400 } },
        },
      } as never,
    },
    context,
  );
  const heard: [string, string][] = [];
  await browser.exposeBinding('tell', ({ frame }, said) => heard.push([frame.name(), said]), 'page');
  const opened = new Promise<unknown>(resolve => browser.on(BrowserEvent.PageOpened, resolve));
  await executor.gotoStartingUrl();
  const page = executor.getPageFrameContext().getCurrentPage();
  const facts =
    '[screen.width, screen.height, navigator.language, navigator.userAgent, new Date(0).getHours()]';
  const expected = [800, 400, 'ja', 'A telephone', 9];
  expect(await page.evaluate(facts)).toEqual(expected);
  await page.evaluate(() => void open('/said?pop-up'));
  await opened;
  await expect
    .poll(() => heard)
    .toEqual([
      ['child', '?frame'],
      ['', '?pop-up'],
    ]);
  expect(await (await browser.pages())[1]!.evaluate(facts)).toEqual(expected);
  expect(requests).toEqual([expect.stringMatching(/^yes ja/)]);
});

test('The isolated world sees the document and not the page’s scripts, and has its own binding', async () => {
  const browser = await launch({});
  const callers: Frame[] = [];
  await browser.exposeBinding('tell', () => {}, 'page');
  await browser.exposeBinding(
    'report',
    ({ frame }, value) => {
      callers.push(frame);
      return value * 2;
    },
    'isolated',
  );
  const page = executor.getPageFrameContext().getCurrentPage();
  await page.goto(`${site.url}/said`);
  await page.evaluate('var mine = 1; document.body.innerHTML = "<p>text</p>"');
  const frame = page.mainFrame();
  const world = await frame.getInjectedScriptInSecondaryWorld();
  await world.run(frame.getExposedFunctionBindingInfo('report').initScript.source);
  const seen = await world.evaluate(async (engine, selector) => {
    const [found] = engine.querySelectorAll(engine.parseSelector(selector), document);
    const scope = globalThis as any;
    return [found?.textContent, typeof scope.mine, await scope.report(21)];
  }, '//p');
  expect(seen).toEqual(['text', 'undefined', 42]);
  expect(callers).toEqual([frame]);
  expect(await page.evaluate('typeof report')).toBe('undefined');
  await expect(world.run('throw new Error("Script already loaded")')).rejects.toThrow(
    'Script already loaded',
  );
});

test('Nobody has to answer what the first page of a run asks', async () => {
  await launch({ isUnattended: true }, new TestContext({ startUrl: `${site.url}/asks` }));
  await executor.gotoStartingUrl();
  expect(await executor.getPageFrameContext().getCurrentPage().title()).toBe('true');
});

test('Made-up values of a test are made up before its first step', async () => {
  const inputs = [{ name: 'who', default_value: '{{fake.person.firstName}}' }];
  const flow = {
    id: 'flow',
    variables: { inputs },
    script: 'get_variable_value(who).evaluate_condition("matches_regex", "^\\\\w+$").assert()',
  };
  const { message, outcome } = await runTest({}, new TestContext({ startUrl: '', flows: [flow as never] }));
  expect([outcome, message]).toEqual(['passed', undefined]);
});

test('A page that greets its visitors once greets the steps of a run', async () => {
  const script = [
    'set_viewport({"width": 800, "height": 600})',
    'visit_url(web.defaults.url)',
    `evaluate_js({"encodedJS":"${btoa('return document.title')}"}).as("title")`,
    'get_variable_value(title).evaluate_condition("equals", "Welcome").assert()',
  ].join('\n');
  const context = new TestContext({
    startUrl: `${site.url}/greets`,
    flows: [{ id: 'flow', script } as never],
  });
  expect(await runTest({}, context)).toMatchObject({ outcome: 'passed' });
});

const gone = 'Shared: It has no parameter "who" any more, for which the test has a value.';

test.each<[string, string, number, object, Record<string, string>?]>([
  ['a condition that does not hold', '/never', 1, { outcome: 'unmet', said: [] }],
  ['a flow that runs 0 times', '/said', 0, { outcome: 'failed', said: ['Shared: It ran 0 times.'] }],
  ['a condition that holds', '/said', 1, { outcome: 'passed', said: [] }],
  ['a value that does not arrive', '/said', 1, { outcome: 'passed', said: [gone] }, { who: 'Ida' }],
])(
  'A run passes only with something that was done: %s',
  async (_, path, iteration_value, expected, parameters) => {
    const script = [
      `get_current_location().extract_attribute("pathname").evaluate_condition("equals", "${path}").conditional_if()`,
      'echo("Held")',
      'conditional_end()',
    ].join('\n');
    const flow = {
      invariant_id: 'f',
      flow_type: 'zerezuzezo',
      reusable: true,
      description: 'Shared',
      script,
    };
    const said: string[] = [];
    const { outcome } = await runTest(
      {
        iterations: { 0: { iteration_type: 'fixed', iteration_value } },
        ...(parameters && { flow_configuration: { 0: { parameters } } }),
      },
      new TestContext({ startUrl: `${site.url}/said`, flows: [flow as never] }),
      { onIdleFlow: ({ description }, reason) => said.push(`${description}: ${inEnglish(reason)}`) },
    );
    expect({ outcome, said }).toEqual(expected);
  },
);

test('No session starts at a local file or folder, however its address is written', async () => {
  for (const startUrl of [
    'File:/etc/hostname',
    'fi\tle:///etc/',
    'view-source:file:///etc/',
    'f\nile:///etc/',
  ]) {
    await launch({}, new TestContext({ startUrl }));
    await expect(executor.gotoStartingUrl()).rejects.toThrow(/not permitted|Only pages of the web/);
    expect(executor.getPageFrameContext().getCurrentPage().url()).toBe('about:blank');
    await executor.close();
  }
});

test('Through a proxy with a password to a page with another', async () => {
  const proxy = await startPasswordProxy('proxy-user', 'proxy-word');
  const context = new TestContext({ startUrl: `${site.url}/secret` });
  const options = {
    proxy: { url: proxy.url, username: 'proxy-user', password: 'proxy-word', bypass: ['<-loopback>'] },
  };
  await launch({ proxy: { ...options.proxy, password: 'proxy-wort' } }, context);
  await expect(executor.gotoStartingUrl()).rejects.toThrow(
    '/secret: the proxy does not accept the user name',
  );
  await executor.close();
  await launch(options, context);
  await expect(executor.gotoStartingUrl()).rejects.toThrow('/secret: it asks for a login.');
  await executor.close();
  context.credentials = { properties: { username: 'ada', password: 'lovelace' } };
  await launch(options, context);
  await executor.gotoStartingUrl();
  expect(await executor.getPageFrameContext().getCurrentPage().title()).toBe('Secret');
  expect(proxy.passed).toContain(`GET ${site.url}/secret`);
  proxy.close();
});
