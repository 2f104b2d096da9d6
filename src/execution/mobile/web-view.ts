import { readFile } from 'node:fs/promises';
import type { Question } from '../../find/index.ts';
import { elementPhrase } from '../../find/selectors/index.ts';
import { say, type WebViewFindElementDescriptor } from '../../model/page/index.ts';
import type { PageSourceElement } from '../../model/page/page-source.ts';
import { type FindAnswer, findHostGlobal } from '../find-host/contract.ts';
import { Undecided } from '../step-failure.ts';
import type { Driver, Rectangle } from './contract.ts';
import type { ScreenTarget } from './screen-target.ts';

/** The context in which the elements of the app itself are. */
const nativeContext = 'NATIVE_APP';

/** Runs in the page; answers with nothing where our part of the work is not there yet. */
const callHost = `const [global, name, args] = arguments;
const host = globalThis[global];
return host && Promise.resolve(host[name](...args)).then(answer => ({ answer }));`;

const readPlace = `const [global, key] = arguments;
const { x, y, width, height } = globalThis[global].element(key).getBoundingClientRect();
const seen = visualViewport;
return { x: x - seen.offsetLeft, y: y - seen.offsetTop, width, height, visible: seen.width };`;

/** Apps may keep their pages to themselves, or still load them: that does not say what is in them. */
export class PageAway extends Undecided {
  constructor() {
    super(say`The page in the app can't be looked into.`);
  }
}

/** A step that is called back leaves the device as it was. */
const longestWayBackMs = 10_000;

/** The page inside an app's web view, in which elements are found as in any page. */
export class WebViewPage {
  constructor(
    private readonly driver: Driver,
    /** The script that finds elements in pages. */
    private readonly hostPath: string,
  ) {}

  /** Does its work in the page of the web view that the step was recorded in, and comes back to the app. */
  private async inside<Result>(
    { title, url }: { title?: string; url?: string },
    work: () => Promise<Result>,
  ): Promise<Result> {
    const contexts = (await this.driver.getContexts()).filter(name => name !== nativeContext);
    try {
      for (const context of contexts) {
        await this.driver.switchContext(context);
        const page = await this.driver.runInPage<string[]>('return [document.title, location.href]');
        if (contexts.length === 1 || page.includes(title ?? '') || page.includes(url ?? ''))
          return await work();
      }
      throw new PageAway();
    } finally {
      await this.driver.during(AbortSignal.timeout(longestWayBackMs)).switchContext(nativeContext);
    }
  }

  private async ask<Answer>(name: string, ...args: unknown[]): Promise<Answer> {
    const call = () => this.driver.runInPage<{ answer: Answer } | null>(callHost, findHostGlobal, name, args);
    const reply = await call();
    if (reply) return reply.answer;
    await this.driver.runInPage(await readFile(this.hostPath, 'utf8'));
    return (await call())!.answer;
  }

  /** Nothing where the page has no such element. `view` is the web view as the screen shows it. */
  async find(
    { webView }: WebViewFindElementDescriptor,
    view: PageSourceElement,
    timeoutMs: number,
    question?: Question,
  ): Promise<ScreenTarget | undefined> {
    const descriptor = webView.descriptor.findTarget;
    return this.inside(webView, async () => {
      const wait = { timeoutMs, maxTotalWaitTimeMs: timeoutMs };
      const request = { descriptor, ...wait, useModel: true, ...(question && { question }) };
      const { resultKey: key, result } = await this.ask<FindAnswer>('find', request);
      if (!result.success) return undefined;
      const place = await this.driver.runInPage<Rectangle & { visible: number }>(
        readPlace,
        findHostGlobal,
        key,
      );
      const scale = view.width / place.visible;
      const source = (name: string) => ({ kind: 'attribute', name });
      const { isSecret = false } = await this.ask<{ isSecret?: boolean }>('read', key, source('value'));
      return {
        phrase: elementPhrase(descriptor),
        isSecret,
        rectangle: {
          x: view.x + place.x * scale,
          y: view.y + place.y * scale,
          width: place.width * scale,
          height: place.height * scale,
        },
        read: attribute =>
          this.inside(webView, async () => {
            const name = attribute === 'text' ? 'innerText' : attribute;
            return (await this.ask<{ value: unknown }>('read', key, source(name))).value;
          }),
        enter: async text => {
          await this.inside(webView, async () => {
            // The caret stands in the field, and what it holds is selected.
            await this.ask('beginTyping', key);
            await this.driver.typeKeys(text);
          });
        },
      } satisfies ScreenTarget;
    });
  }
}
