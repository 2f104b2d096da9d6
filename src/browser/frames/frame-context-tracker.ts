import type { Frame, Page, SelectorEngine } from '../../execution/contract.ts';
import { messageOf } from '../../model/page/index.ts';
import { isRootFrameId } from '../../trainer/store/apis/frames.ts';
import { getState } from '../../trainer/store/store.ts';
import {
  defineShadowQuery,
  describeIdentity,
  EXPOSED_MESSAGING_FUNCTION,
  type FrameIdentity,
  readContentScript,
  worldOf,
} from './content-script.ts';
import { type FrameSelector, type FrameSelectorInfo, findMatches } from './frame-selectors.ts';

interface TrackedFrame {
  frame: Frame;
  selectorInfo: FrameSelectorInfo;
}

const heartbeatMs = 1000;
const readyCheckMs = 20;
const initializationMs = 5000;
/** A frame that waits for its next document answers nothing, and that document asks by itself how things stand. */
const answerMs = 1000;
const tag = '[Frame tracking] ';

/** As the test browser gives it. */
export function getFrameId({ id }: Frame): string {
  if (typeof id !== 'string' || id.length < 20 || id.length > 40) {
    console.warn(`Warning: The frame ID value is unexpected. It was: ${id}`);
  }
  return id;
}

/** Knows the pages and frames of the test browser, and keeps our script in each of them. */
export class FrameContextTracker {
  /** By the browser's id of the frame, in the order in which they were first seen. */
  readonly trackedFrames = new Map<string, TrackedFrame>();
  /** By page id; the frame is the page's main frame. */
  readonly trackedPages = new Map<string, { frame: Frame }>();
  private readonly pageIds = new Map<string, string>();
  private readonly heartbeats = new WeakSet<Frame>();

  constructor(
    readonly runTrainerInApplicationContext: boolean,
    /** Where the trainer works now. */
    private readonly current: () => { pageId: string; frameId: string | number },
  ) {}

  getCurrentPageId(): string {
    return this.current().pageId;
  }
  getCurrentFrameId(): string | number {
    return this.current().frameId;
  }
  getPage(pageId: string): Page | undefined {
    return this.trackedPages.get(pageId)?.frame.page();
  }
  /** The page's main frame names it until it is given another name. */
  getPageIdFromFrameId(mainFrameId: string): string {
    return this.pageIds.get(mainFrameId) ?? mainFrameId;
  }
  getPageId(page: Page): string {
    return this.getPageIdFromFrameId(getFrameId(page.mainFrame()));
  }
  getRootFrameId(pageId: string): string | undefined {
    const root = this.trackedPages.get(pageId)?.frame;
    return root && getFrameId(root);
  }
  identityOf(frame: Frame): FrameIdentity {
    return {
      frameId: frame.parentFrame() ? getFrameId(frame) : 0,
      pageId: this.getPageId(frame.page()),
    };
  }
  /** By the ids that messages and steps use. */
  getFrame(pageId: string, frameId: string | number): Frame | undefined {
    if (isRootFrameId(frameId)) return this.trackedPages.get(pageId)?.frame;
    const tracked = this.trackedFrames.get(String(frameId))?.frame;
    return tracked?.isDetached() ? undefined : tracked;
  }

  performInitialFrameTracking(frame: Frame): void {
    const id = getFrameId(frame);
    const selectorInfo = this.trackedFrames.get(id)?.selectorInfo ?? {};
    this.trackedFrames.set(id, { frame, selectorInfo });
    if (!frame.parentFrame()) this.trackedPages.set(this.getPageIdFromFrameId(id), { frame });
  }

  /** The page around the frame knows most of the element that holds it. */
  updatePageFrameSelectorInfo(frame: Frame, selectorInfo: FrameSelectorInfo): void {
    const known = this.trackedFrames.get(getFrameId(frame));
    if (known && (selectorInfo.xPath || !known.selectorInfo.xPath)) known.selectorInfo = selectorInfo;
  }

  forgetPage(page: Page): void {
    const pageId = this.getPageId(page);
    if (this.getPage(pageId) === page) this.trackedPages.delete(pageId);
    for (const [id, { frame }] of this.trackedFrames) {
      if (frame.page() === page) this.trackedFrames.delete(id);
    }
  }

  isVornContentInjected(frame: Frame): Promise<boolean> {
    return this.executeCodeInFrame(frame, () => Boolean(window.__vorn));
  }

  /** The function sees its arguments and the frame, nothing of where it is written. */
  async executeCodeInFrame<Result, Args extends unknown[]>(
    frame: Frame,
    code: (engine: SelectorEngine, ...args: Args) => Result,
    ...args: Args
  ): Promise<Awaited<Result>> {
    const world = await worldOf(frame, this.runTrainerInApplicationContext);
    return world.evaluate(code, ...args);
  }

  /** Tracks the frame and sees to it that our script runs there. */
  async trackAndInjectContentJs(frame: Frame, contentScript: string, force = false): Promise<void> {
    const isThere = await this.isVornContentInjected(frame);
    this.performInitialFrameTracking(frame);
    if (isThere && !force) {
      await this.updateFrameInfo(frame);
    } else {
      await this.inject(frame, contentScript, force);
    }
    if (frame.parentFrame()) this.startHeartbeat(frame);
  }

  private async inject(frame: Frame, contentScript: string, force: boolean): Promise<void> {
    const identity = this.identityOf(frame);
    const { pageId, frameId } = identity;
    console.debug(`${tag}injecting into frame '${frameId}' of page '${pageId}', force: ${force}`);
    const parent = frame.parentFrame();
    if (parent) await this.waitUntilInitialized(parent);
    const isInPage = this.runTrainerInApplicationContext;
    const binding = isInPage
      ? ''
      : frame.getExposedFunctionBindingInfo(EXPOSED_MESSAGING_FUNCTION).initScript.source;
    const text = [describeIdentity(identity, isInWalkthrough()), binding, contentScript].join('\n');
    try {
      const world = await worldOf(frame, isInPage);
      await defineShadowQuery(world);
      await world.run(text);
    } catch (error) {
      if (!messageOf(error).includes('Script already loaded')) throw error;
      console.debug(`${tag}frame '${frameId}' of page '${pageId}' has the script already`);
    }
  }

  /** Tells a frame that has started by itself who it is. */
  async updateFrameInfo(frame: Frame): Promise<void> {
    const world = await worldOf(frame, this.runTrainerInApplicationContext);
    await world.run(describeIdentity(this.identityOf(frame), isInWalkthrough()));
    await defineShadowQuery(world);
  }

  getFrameInfo(frame: Frame): Promise<FrameIdentity | undefined> {
    return this.executeCodeInFrame(frame, () => window.__vornFrameInfo);
  }

  waitUntilInitialized(frame: Frame): Promise<void> {
    return this.waitUntil(frame, initializationMs, () => this.isVornContentInjected(frame));
  }

  /** Until the document stands. */
  waitUntilReady(frame: Frame, timeoutMs: number): Promise<void> {
    return this.waitUntil(frame, timeoutMs, () =>
      this.executeCodeInFrame(
        frame,
        () => document.readyState !== 'loading' && window.location.href !== 'about:blank',
      ),
    );
  }

  private async waitUntil(frame: Frame, timeoutMs: number, isTrue: () => Promise<boolean>): Promise<void> {
    for (const until = performance.now() + timeoutMs; performance.now() < until && !frame.isDetached(); ) {
      if (await withinTime(isTrue(), until - performance.now())) return;
      await new Promise(resolve => setTimeout(resolve, readyCheckMs));
    }
    throw new Error(frame.isDetached() ? 'The frame is gone.' : 'The frame took too long.');
  }

  private startHeartbeat(frame: Frame): void {
    if (this.heartbeats.has(frame)) return;
    this.heartbeats.add(frame);
    setTimeout(() => void this.runHeartbeat(frame), heartbeatMs).unref();
  }

  /** Child frames lose the script without a word when their page writes them anew. */
  async runHeartbeat(frame: Frame): Promise<void> {
    const again = () => setTimeout(() => void this.runHeartbeat(frame), heartbeatMs).unref();
    try {
      if (frame.isDetached()) return;
      if (await this.isVornContentInjected(frame)) {
        again();
        return;
      }
      console.debug(`${tag}Heartbeat detected frame ${frame.id} has no vorn content inject.`);
      this.heartbeats.delete(frame);
      await this.addScriptTagToFrame(frame);
    } catch (error) {
      this.heartbeats.delete(frame);
      console.debug(`${tag}Heartbeat for frame ${frame.id} stopped. Reason ${error}`);
    }
  }

  async addScriptTagToFrame(frame: Frame, force = false): Promise<void> {
    await this.trackAndInjectContentJs(frame, await readContentScript(), force);
  }

  async sendMessageToFrame(frame: Frame, message: object, retry = true): Promise<void> {
    await withinTime(this.deliver(frame, message, retry), answerMs);
  }

  private async deliver(frame: Frame, message: object, retry: boolean): Promise<void> {
    try {
      await this.executeCodeInFrame(
        frame,
        (_engine, given) => window.__vorn!.CoreTrainerApis.runtime.sendMessage(given),
        message,
      );
    } catch (error) {
      if (!retry || !messageOf(error).includes("reading 'CoreTrainerApis'")) {
        console.error(`Error sending message to frame: ${error}`);
        return;
      }
      await this.addScriptTagToFrame(frame, true).catch(reason =>
        console.error(`Error sending message to frame: ${reason}`),
      );
      await this.deliver(frame, message, false);
    }
  }

  async sendMessageToAllFramesInPages(pages: readonly Page[], message: object): Promise<void> {
    await Promise.all(
      pages.flatMap(page => page.frames()).map(frame => this.sendMessageToFrame(frame, message)),
    );
  }

  /** The page goes by another id from now on. */
  async overridePageInfo(page: Page, pageId: string): Promise<void> {
    const frame = page.mainFrame();
    const mainFrameId = getFrameId(frame);
    this.trackedPages.delete(this.getPageIdFromFrameId(mainFrameId));
    this.pageIds.set(mainFrameId, pageId);
    this.performInitialFrameTracking(frame);
    console.log(`${tag}page '${mainFrameId}' will be known as '${pageId}'`);
    try {
      await this.updateFrameInfo(frame);
      console.log(`${tag}frameInfo in page content has been updated`);
    } catch {
      console.log(`${tag}frameInfo in page content cannot be updated at this time`);
    }
  }

  /** The pages that the user sees; where that is not to be found out, the one that the trainer works in. */
  async getAllActivePageIds(): Promise<string[]> {
    const ids = [...this.trackedPages.keys()];
    const areActive = await Promise.all(ids.map(id => this.isActive(id)));
    const active = ids.filter((_, at) => areActive[at]);
    if (active.length) return active;
    const current = this.getCurrentPageId();
    console.log(`${tag}no active page found; default to current page id '${current}'`);
    return [current];
  }

  private async isActive(pageId: string): Promise<boolean> {
    const page = this.getPage(pageId);
    if (!page || page.isClosed()) return false;
    try {
      return (
        (await withinTime(
          page.evaluate(() => !document.hidden),
          answerMs,
        )) === true
      );
    } catch (error) {
      console.log(`${tag}ERROR unable to determine if page '${pageId}' is active: ${error}`);
      return false;
    }
  }

  getFrameIdBySelector(selector: FrameSelector | undefined): string | undefined {
    if (!selector) return undefined;
    const candidates = [...this.trackedFrames.values()].filter(({ frame }) => !frame.isDetached());
    const matches = findMatches(candidates, selector).map(({ frame }) => frame);
    const [first] = matches;
    const page = this.getPage(this.getCurrentPageId());
    const found = (page && this.preferHere(matches, page)) ?? first;
    return found && getFrameId(found);
  }

  /** Of the current page, and there of the current frame. */
  private preferHere(matches: readonly Frame[], page: Page): Frame | undefined {
    const here = matches.filter(frame => frame.page() === page);
    if (here.length <= 1) return here[0];
    const current = this.getFrame(this.getCurrentPageId(), this.getCurrentFrameId());
    return current ? here.find(frame => frame.parentFrame() === current) : here[0];
  }
}

const isInWalkthrough = (): boolean => getState().walkthrough.isInProgress;

/** Nothing, when the answer takes longer. */
async function withinTime<Answer>(
  answer: Promise<Answer>,
  milliseconds: number,
): Promise<Answer | undefined> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<undefined>(resolve => {
    timer = setTimeout(() => resolve(undefined), milliseconds);
  });
  try {
    return await Promise.race([answer, limit]);
  } finally {
    clearTimeout(timer);
  }
}
