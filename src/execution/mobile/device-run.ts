import { isDeepStrictEqual } from 'node:util';
import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { Question } from '../../find/index.ts';
import { saysLoading } from '../../find/recognition/words/conditions.ts';
import {
  type FindOptions,
  fieldsOf,
  isMobileFindCustomDescriptor,
  isWebViewFindElementDescriptor,
  type LegacyVariable,
  type MobileElementSelector,
  type MobileFindCustomDescriptor,
  type MobileFindDescriptor,
  type NamespaceMap,
  named,
  type Phrase,
  quoted,
  say,
} from '../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';
import { mobileElementPhrase } from '../../model/steps/mobile-find-phrase.ts';
import { looksPhrase } from '../../model/steps/script/index.ts';
import type { ServiceAccess } from '../contract.ts';
import { tellOfAlike } from '../finding/phrases.ts';
import { type Patience, patienceFor } from '../patience.ts';
import type { Recall } from '../recall.ts';
import { StepFailure, Undecided } from '../step-failure.ts';
import type { TestContext } from '../test-context.ts';
import { resolveText, resolveValue } from '../values/values.ts';
import { findOnScreen, isToldByValues } from './chosen-values.ts';
import type { Driver, MobileTestEnvironment } from './contract.ts';
import { attributesOf, selectorFor } from './element-selector.ts';
import type { SimilarElement } from './find-element.ts';
import { appIn, isBlank } from './front.ts';
import { parsePageSource } from './page-source.ts';
import { wordsOf } from './row-texts.ts';
import { handleTarget, type ScreenTarget, sourceTarget } from './screen-target.ts';
import { findByLooks } from './visual-find.ts';
import { PageAway, WebViewPage } from './web-view.ts';

export type FoundListener = (
  wanted: MobileElementSelector,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
) => void;

export interface DeviceSession {
  context: TestContext;
  service: ServiceAccess | undefined;
  variables: NamespaceMap<LegacyVariable>;
  /** The script that finds elements in pages. */
  hostPath: string;
  /** Hears of each element that is as it was recorded, and of the screen around it. */
  tellFound?: FoundListener | undefined;
  /** Somebody wants the test to stop: only what is there already counts. */
  isHurried: boolean;
}

/** Steps of older flows, and those that the trainer has just made, name their elements in several forms. */
export type AnyMobileFind =
  MobileFindDescriptor | { type?: string; selector: MobileElementSelector; findOptions?: FindOptions };

const pollMs = 250;
/** So many values one after the other, and the next would be another one, too. */
const mostOthers = 3;
const longestGlideMs = 2_000;
const glidePollMs = 100;
/** A page in an app is looked into for so long at a time. */
const webLookMs = 1_000;

/** One step on a device while it runs, and all that its verb may use. */
export class DeviceRun {
  readonly driver: Driver;
  readonly platform: MobilePlatformEnum;

  constructor(
    readonly env: MobileTestEnvironment,
    readonly session: DeviceSession,
    readonly recall: Recall,
  ) {
    this.driver = env.getDriver().during(recall.signal);
    this.platform = env.getConfig().app.platformName;
  }

  get patience(): Patience {
    return patienceFor(this.session.context.pageInteractionSpeed, this.session.isHurried);
  }

  get isIos(): boolean {
    return this.platform === 'ios';
  }

  /** For what the device is to do: from then on the step is brought to its end, and not begun again after a pause. */
  act(): Driver {
    this.recall.beginToAct();
    return this.driver;
  }

  text = (text: string | undefined): string => resolveText(text, this.session.variables);
  value = <Value>(value: Value): Value => resolveValue(value, this.session.variables);

  /** Looks again until the screen tells something of the element: between two there is nothing. */
  private async decide<Answer>(
    wanted: MobileElementSelector = {},
    look: (elements: PageSourceElementsMap) => Promise<Answer>,
    isNone: (answer: Answer) => boolean,
  ): Promise<Answer> {
    const read = async () => {
      this.recall.goOn();
      const elements = parsePageSource(await this.driver.getPageSource());
      const answer = await look(elements);
      if (await this.isOtherInFront(elements, wanted)) {
        return { answer, problem: say`Another app is in front of the one under test.` };
      }
      return { answer, problem: isNone(answer) && isBlank(elements) && say`The screen stayed empty.` };
    };
    const first = await read();
    const last = first.problem
      ? await this.until(read, ({ problem }) => !problem, this.patience.find)
      : first;
    if (last.problem) throw new Undecided(last.problem);
    return last.answer;
  }

  /** After a crash another app is in front, which does not say what is in the one under test, or is not. */
  private async isOtherInFront(
    elements: PageSourceElementsMap,
    { android, iOS }: MobileElementSelector,
  ): Promise<boolean> {
    const { id } = this.env.getConfig().app;
    if (id && iOS?.app && iOS.app !== appIn(elements)) {
      const { bundleId } = await this.driver.execute('mobile: activeAppInfo');
      return bundleId !== id;
    }
    const all = Object.values(elements);
    const isOfIt = ({ package: app = id }: PageSourceElement) => app === id;
    return id !== undefined && android?.package === id && all.length > 0 && !all.some(isOfIt);
  }

  /** Asks until the answer will do or the time is over, and gives the last one. */
  async until<Answer>(
    ask: () => Promise<Answer>,
    willDo: (answer: Answer) => boolean,
    patienceMs: number,
    periodMs = pollMs,
  ): Promise<Answer> {
    for (const end = performance.now() + patienceMs; ; ) {
      const answer = await ask();
      if (willDo(answer) || this.session.isHurried || performance.now() >= end) return answer;
      await this.pause(periodMs);
    }
  }

  /** After a swipe the content may still glide: who presses then presses where the element was. */
  async untilScreenRests(): Promise<void> {
    let before = '';
    for (
      const end = performance.now() + longestGlideMs;
      performance.now() < end;
      await this.pause(glidePollMs)
    ) {
      const source = await this.driver.getPageSource();
      if (source === before) return;
      before = source;
    }
  }

  pause(milliseconds: number): Promise<void> {
    return this.recall.pause(milliseconds);
  }

  /** Fails with the reason when the element does not come. */
  find(find: AnyMobileFind, patienceMs = this.patience.find): Promise<ScreenTarget> {
    return this.awaitSight(find, patienceMs, seen => 'target' in seen);
  }

  /** For whoever wants to know what it says, whatever that is by now. */
  findValue(find: AnyMobileFind, patienceMs = this.patience.find): Promise<ScreenTarget> {
    const others: unknown[] = [];
    // Screens show "Loading", or an old value, for a moment; a clock never stands still.
    const isSteady = ({ healed }: ScreenTarget): boolean => {
      const now = healed?.android ?? healed?.iOS;
      const isSame = !now || isDeepStrictEqual(now, others.at(-1));
      return isSame || others.push(now) === mostOthers;
    };
    const willDo = (seen: Sight) => 'target' in seen && isSteady(seen.target);
    return this.awaitSight(find, patienceMs, willDo, 'value');
  }

  private async awaitSight(
    find: AnyMobileFind,
    patienceMs: number,
    willDo: (seen: Sight) => boolean,
    question?: Question,
  ): Promise<ScreenTarget> {
    const longestMs = Math.max(patienceMs, (find.findOptions?.waitUntil?.timeoutSeconds ?? 0) * 1000);
    const sight = await this.until(() => this.see(find, question), willDo, longestMs);
    if ('target' in sight) return sight.target;
    throw sight.count ? new Undecided(sight.problem) : new StepFailure(sight.problem);
  }

  /** One look at the screen: the element, or why there is none. */
  async look(find: AnyMobileFind): Promise<ScreenTarget | Phrase> {
    const sight = await this.see(find);
    return 'target' in sight ? sight.target : sight.problem;
  }

  async isThere(find: AnyMobileFind): Promise<boolean> {
    const sight = await this.see(find, 'presence');
    if ('problem' in sight && sight.isDoubtful) throw new Undecided(sight.problem);
    return sight.count > 0;
  }

  /** The screen shows that more is to come. */
  async isLoading(): Promise<boolean> {
    const elements = Object.values(parsePageSource(await this.driver.getPageSource()));
    // What tells how much is done is a line.
    const turns = ({ type, width, height }: PageSourceElement) =>
      type.endsWith('ActivityIndicator') || (type.endsWith('ProgressBar') && width < 2 * height);
    return elements.some(element => turns(element) || saysLoading(wordsOf(element)));
  }

  /** How many elements there are of the kind. */
  count = async (find: AnyMobileFind): Promise<number> => (await this.see(find)).count;

  private async see(given: AnyMobileFind, question?: Question): Promise<Sight> {
    const find = this.value(given);
    const phrase = phraseOfFind(find);
    const one = (target: ScreenTarget | undefined): Sight =>
      target ? { target, count: 1 } : notThere(phrase);
    if (isMobileFindCustomDescriptor(find)) return this.seeByQuery(find, phrase);
    const selector = selectorIn(find);
    if (selector.find_prompt) return one(await findByLooks(this, this.text(selector.find_prompt), phrase));
    const onlyByXPath =
      find.findOptions?.onlyFindByXPath ?? fieldsOf(find).findTarget?.findOptions?.onlyFindByXPath;
    let screen: PageSourceElementsMap = {};
    const finding = await this.decide(
      selector,
      async elements => {
        screen = elements;
        return findOnScreen(find, selector, elements, this.platform, onlyByXPath, question);
      },
      answer => 'missing' in answer,
    );
    if ('alike' in finding) {
      const { alike: count, between, isDoubtful = false } = finding;
      const problem = between
        ? say`Both ${named(between[0])} and ${named(between[1])} could be meant by ${phrase}, so neither was used.`
        : say`The screen shows ${count} elements like ${phrase}, and it can't be told which one is meant.`;
      return { problem, count, isDoubtful };
    }
    if ('missing' in finding) return notThere(phrase, finding.similar);
    const { element, hasChanged, otherName, count, row, among } = finding;
    if (isWebViewFindElementDescriptor(find)) {
      const page = new WebViewPage(this.driver, this.session.hostPath);
      const look = () =>
        page.find(find, element, webLookMs, question).catch(error => {
          if (error instanceof PageAway) return error;
          throw error;
        });
      const seen = await this.until(look, answer => !(answer instanceof PageAway), this.patience.find);
      if (seen instanceof PageAway) throw seen;
      return one(seen);
    }
    // What shows the value of a variable is recorded with the variable's name.
    const isAsRecorded = !hasChanged && !find.findOptions?.shownValues?.length && !isToldByValues(find);
    if (isAsRecorded) this.session.tellFound?.(selector, element, screen);
    const healed = hasChanged ? selectorFor(attributesOf(element, this.platform), this.platform) : undefined;
    const target = sourceTarget(element, phrase, this.driver, healed);
    const remark = among && { remark: tellOfAlike(among) };
    return { target: { ...target, otherName, ...(row && inUnknownRow(phrase, row)), ...remark }, count };
  }

  /** The user's own query says which of several elements is meant. */
  private async seeByQuery(find: MobileFindCustomDescriptor, phrase: Phrase): Promise<Sight> {
    const ask = () => this.driver.findElements('xpath', find.findTarget.xpath);
    const first = await ask();
    const [selector] = [find.foundElementSelectors].flat();
    const handles = first.length ? first : await this.decide(selector, ask, ({ length }) => !length);
    const handle = handles.at(find.findType === 'find_last' ? -1 : 0);
    if (!handle) return notThere(phrase);
    return { target: await handleTarget(handle, phrase, this.driver), count: handles.length };
  }
}

/** The step would have taken the same in any other row. */
const inUnknownRow = (phrase: Phrase, row: string): Pick<ScreenTarget, 'phrase' | 'remark'> => ({
  phrase: say`${phrase} in the row ${named(row)}`,
  remark: say`The step does not say which row is meant. The one of ${named(row)} was used.`,
});

/** The element or why it can't be used, and how many there are that it could be. */
type Sight =
  { target: ScreenTarget; count: number } | { problem: Phrase; count: number; isDoubtful?: boolean };

function notThere(phrase: Phrase, similar?: SimilarElement): Sight {
  const missing = say`Could not find ${phrase} on the screen.`;
  if (!similar) return { problem: missing, count: 0 };
  const other = phraseOfFind({ selector: similar.selector });
  return {
    problem: say`${missing} The most similar element is ${other} beside ${quoted(similar.row)}.`,
    count: 0,
  };
}

const selectorIn = (find: object): MobileElementSelector => {
  const { findTarget, selector } = fieldsOf(find);
  return findTarget?.selector ?? selector;
};

/** In the words of the recorded element, whichever form the find has. */
export const phraseOfFind = (find: AnyMobileFind): Phrase =>
  looksPhrase(find) ??
  mobileElementPhrase(
    isMobileFindCustomDescriptor(find) || isWebViewFindElementDescriptor(find)
      ? find
      : { findType: 'find_one', findTarget: { ...fieldsOf(find).findTarget, selector: selectorIn(find) } },
  );
