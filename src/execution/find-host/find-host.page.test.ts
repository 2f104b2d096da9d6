/*
 * Runs the find host against the document of the test itself and checks what its answers carry and
 * which elements it keeps under their keys. Elements are described while they stand in the page,
 * so a test can then change the body and search for something that is gone. Each test creates its
 * own host, since results, the latest find and a kept strategy live in the host.
 */
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { elementToSelector, withSigns } from '../../find/index.ts';
import type { FindRequest } from './contract.ts';
import { createFindHost } from './find-host.ts';

afterEach(() => document.body.replaceChildren());

const describeButton = () => ({
  selector: { ...elementToSelector(document.querySelector('button')!), uuid: 'target' },
});

/**
 * Without a descriptor in the changes, the button is described on the spot and must already be in
 * the page.
 */
const request = (changes: Partial<FindRequest> = {}): FindRequest => ({
  descriptor: changes.descriptor ?? describeButton(),
  timeoutMs: 10_000,
  maxTotalWaitTimeMs: 10_000,
  useModel: true,
  pageInteractionSpeed: 'FAST',
  ...changes,
});

const findModel = { digest_count: 1, attributes: [] };

test('Elements stay in the page, results leave it as plain records', async () => {
  document.body.innerHTML = '<button>Save</button>';
  const host = createFindHost();
  const { descriptor } = request();
  const first = await host.find(request({ descriptor: { ...descriptor, findModel } }));
  expect(first.result).toMatchObject({ success: true, foundSelector: { text: 'Save' } });
  expect(JSON.parse(JSON.stringify(first.result))).toEqual(first.result);
  expect(host.element(first.resultKey)).toBe(document.querySelector('button'));

  // The first result must still be held here: once released, its key would find nothing and this
  // would be a find of its own.
  const second = await host.find(request({ advanced: true, previousResultKey: first.resultKey }));
  expect(second.result.findDigest?.analytical_data?.original_find_digest?.id).toBe(
    first.result.findDigest?.id,
  );
  host.release(first.resultKey);
  expect(host.element(first.resultKey)).toBeUndefined();
  expect(host.element(second.resultKey)).toBeDefined();
});

test('A find that fails, or runs the strategies of a local run, is answered too', async () => {
  document.body.innerHTML = '<button>Save</button>';
  const local = await createFindHost().find(request({ local: true }));
  expect(local.result).toMatchObject({ success: true, strategyId: 'XPathFindStrategy' });
  // Described while the button is still there; after that, the find has 300 ms to give up.
  const lost = request({ useModel: false, timeoutMs: 300, maxTotalWaitTimeMs: 300 });
  document.body.replaceChildren();
  const host = createFindHost();
  const { resultKey, result } = await host.find(lost);
  expect(result.success).toBe(false);
  expect(result.findDescriptor?.findModel).toBeUndefined();
  expect(host.element(resultKey)).toBeUndefined();
});

test.each([
  ['fr-CA', true],
  ['en-GB', undefined],
])(
  'Who misses an element on a page in "%s" hears whether that is another language',
  async (lang, expected) => {
    const root = document.documentElement;
    const { lang: before } = root;
    // Emptying the body after each test leaves the root's attributes alone, so the language has to
    // be put back here.
    onTestFinished(() => {
      root.lang = before;
    });
    root.lang = 'en';
    document.body.innerHTML = '<button>Save</button>';
    const button = document.querySelector('button')!;
    // This has to happen while the root still says "en", as the host compares the selector with
    // the root later: "fr-CA" is another language, "en-GB" is not.
    const selector = { ...withSigns(elementToSelector(button), button), uuid: 'target' };
    root.lang = lang;
    document.body.innerHTML = '<p>Enregistrer</p>';
    const lost = request({
      descriptor: { selector },
      useModel: false,
      timeoutMs: 300,
      maxTotalWaitTimeMs: 300,
    });
    const { result, isInOtherLanguage } = await createFindHost().find(lost);
    expect([result.success, isInOtherLanguage]).toEqual([false, expected]);
  },
);

test('A rehearsal and finds at the same time do not get into each other’s way', async () => {
  document.body.innerHTML = '<a href="#">Help</a><button>Save</button><button>Send</button>';
  const host = createFindHost();
  host.rehearse();
  // A page that is not in front may never be idle.
  await new Promise(resolve => requestIdleCallback(resolve, { timeout: 1000 }));
  const buttons = [...document.querySelectorAll('button')];
  const requests = buttons.map(button =>
    request({ descriptor: { selector: { ...elementToSelector(button), uuid: button.textContent } } }),
  );
  // The rehearsed strategy is for 30000 ms and these finds ask for 10000, so in the first round
  // both build their own. One of those is kept, and in the second round the first find takes it
  // while the other must build anew.
  for (let round = 0; round < 2; round++) {
    const answers = await Promise.all(requests.map(each => host.find(each)));
    expect(answers.map(({ resultKey }) => host.element(resultKey))).toEqual(buttons);
    expect(answers.map(({ result }) => result.isHeal)).toEqual([false, false]);
  }
});
