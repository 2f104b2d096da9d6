import { readFile } from 'node:fs/promises';
import type { ChromeBrowser } from '../chrome/chrome-browser.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import { DocumentGone } from '../chrome/script-worlds.ts';
import { BrowserEvent, type WorldName } from '../contract.ts';
import { findHostGlobal } from '../find-host/contract.ts';
import type { FrameHost } from '../page-host/contract.ts';
import { longestSilenceMs, silence } from '../patience.ts';
import { Undecided } from '../step-failure.ts';

type Work = { [Name in keyof FrameHost]: FrameHost[Name] };
type AnswerOf<Name extends keyof Work> = Awaited<ReturnType<Work[Name]>>;

const lookingPeriodMs = 500;

const callHost = `async (global, name, args) => {
  const host = globalThis[global];
  return host && { answer: await host[name](...args) };
}`;
const getElement = '(global, key) => globalThis[global].element(key)';

/** Puts our part of the work into a frame when a step first needs it there, and talks to it. */
export class FrameHosts {
  private source: Promise<string> | undefined;

  constructor(
    private readonly browser: ChromeBrowser,
    private readonly scriptPath: string,
    readonly world: WorldName,
  ) {}

  /** `workMs`: how long the work itself may take. */
  async call<Name extends keyof Work>(
    frame: ChromeFrame,
    name: Name,
    args: Parameters<Work[Name]>,
    workMs = 0,
  ): Promise<AnswerOf<Name>> {
    const ask = () =>
      frame.worlds.call<{ answer: unknown } | undefined>(frame.driver, this.world, callHost, [
        findHostGlobal,
        name,
        args,
      ]);
    const work = async () => {
      const reply = await ask();
      if (reply) return reply.answer;
      await frame.worlds.run(frame.driver, this.world, await this.load());
      return (await ask())!.answer;
    };
    return (await this.answerOf(frame, work(), workMs + longestSilenceMs)) as AnswerOf<Name>;
  }

  /** Only where the host is: a new document, or none, has nothing to forget. */
  forget(frame: ChromeFrame, key: string): void {
    const release = '(global, key) => globalThis[global]?.release(key)';
    frame.worlds.call(frame.driver, this.world, release, [findHostGlobal, key]).catch(() => {});
  }

  /**
   * Puts the host into the pages that are opened from now on while they load: a new process takes some 20 ms to compile
   * it, and the first step would wait for that. In the page's own world, nothing appears before a step needs it.
   */
  comeAhead(): void {
    if (this.world !== 'isolated') return;
    this.browser.on(BrowserEvent.FrameNavigated, frame => {
      // A page that is left at once needs no host.
      if (!frame.parentFrame()) this.call(frame as ChromeFrame, 'rehearse', []).catch(() => {});
    });
  }

  async prepare(frame: ChromeFrame): Promise<void> {
    const isThere = `Boolean(globalThis[${JSON.stringify(findHostGlobal)}])`;
    if (await frame.worlds.evaluate<boolean>(frame.driver, this.world, isThere)) return;
    await frame.worlds.run(frame.driver, this.world, await this.load());
  }

  /** The protocol's handle of an element that the host knows. */
  elementHandle(frame: ChromeFrame, key: string) {
    return frame.worlds.callForHandle(frame.driver, this.world, getElement, [findHostGlobal, key]);
  }

  private load(): Promise<string> {
    this.source ??= readFile(this.scriptPath, 'utf8');
    return this.source;
  }

  /** A page that waits for its next document answers nothing more, and one that only computes may never do so. */
  private async answerOf<Answer>(frame: ChromeFrame, work: Promise<Answer>, longestMs: number) {
    const until = performance.now() + longestMs;
    const { promise: end, reject } = Promise.withResolvers<never>();
    const timer = setInterval(() => {
      if (this.browser.navigations.isLeaving(frame)) reject(new DocumentGone('The page is being left'));
      else if (performance.now() > until) reject(new Undecided(silence));
    }, lookingPeriodMs);
    try {
      return await Promise.race([work, end]);
    } finally {
      clearInterval(timer);
    }
  }
}
