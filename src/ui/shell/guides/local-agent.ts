import type { Guide, GuideAgent, GuideOptions } from '../../../trainer/store/guide-agent.ts';
import type { GuideIdentity } from '../../../trainer/store/guide-identity.ts';
import { WalkthroughMessage } from '../../../trainer/store/walkthrough-messages.ts';
import type { GuideLanguage, GuidePlace, GuideRecord, GuideStep } from './guide.ts';
import { OpenedForm } from './opened-form.ts';
import { ShownStep } from './shown-step.ts';

interface AgentSurroundings {
  place: GuidePlace;
  /** Where the service has its guides. Without it there are none. */
  guidesAddress?: string | undefined;
  /** Reaches the main process, which leads the tour from window to window. */
  tell(message: WalkthroughMessage, step?: { stepId: string; stepIndex: number }): void;
}

/** Shows the service's own guides where no other agent is set up. It keeps nothing and tells nobody else. */
export class LocalGuideAgent implements GuideAgent {
  readonly location = { setUrl: () => {} };
  private language: GuideLanguage = 'en';
  private isStarted = false;
  private guides: GuideRecord[] = [];
  private shown: ShownStep | undefined;
  private form: OpenedForm | undefined;

  constructor(private readonly surroundings: AgentSurroundings) {
    // Before anybody who keeps clicks from the page, as an element picker does.
    window.addEventListener('click', event => this.shown?.handleClick(event), true);
    window.addEventListener('keydown', event => this.shown?.handleKey(event), true);
  }

  initialize({ visitor, events }: GuideOptions): void {
    this.isStarted = true;
    this.speak(visitor.locale);
    queueMicrotask(events.ready);
    this.load().then(
      () => events.guidesLoaded(),
      error => {
        console.warn('The guides could not be loaded.', error);
        events.guidesFailed();
      },
    );
  }

  updateOptions({ visitor }: GuideIdentity): void {
    this.speak(visitor.locale);
    this.shown?.speak(this.language);
  }

  isReady(): boolean {
    return this.isStarted;
  }

  findGuideById(id: string): Guide | undefined {
    const guide = this.guides.find(candidate => candidate.id === id);
    return (
      guide && {
        steps: guide.steps.map((step, at) => ({
          page: step.page,
          canShow: () => this.isFor(step),
          isEmpty: () => this.isFor(step) && isEmpty(step),
          show: () => this.show(guide, at),
        })),
      }
    );
  }

  onGuideDismissed(): void {
    this.form?.forget();
    this.form = undefined;
    this.takeAway();
  }

  private takeAway(): void {
    this.shown?.remove();
    this.shown = undefined;
  }

  private async load(): Promise<void> {
    const { guidesAddress } = this.surroundings;
    if (!guidesAddress) return;
    const response = await fetch(guidesAddress);
    if (!response.ok) throw new Error(`${response.status} ${guidesAddress}`);
    this.guides = await response.json();
  }

  private speak(locale: string): void {
    this.language = locale.startsWith('ja') ? 'ja' : 'en';
  }

  private show(guide: GuideRecord, at: number): void {
    const step = guide.steps[at]!;
    this.takeAway();
    this.shown = new ShownStep(step, { at, of: guide.steps.length }, this.language, () =>
      this.goOn(guide, at + 1),
    );
  }

  /** What a page shows the main process has to know, in case the person leaves the page. */
  private goOn(guide: GuideRecord, stepIndex: number): void {
    const { place, tell } = this.surroundings;
    const next = guide.steps[stepIndex];
    this.takeAway();
    this.followForm(guide, next);
    if (!next) tell(WalkthroughMessage.WALKTHROUGH_COMPLETED);
    else if (place === 'trainer' && this.isFor(next)) this.show(guide, stepIndex);
    else tell(WalkthroughMessage.SWITCH_CONTEXT, { stepId: next.id, stepIndex });
  }

  /** Also while the guide goes on in the page, where an element is picked for the form. */
  private followForm(guide: GuideRecord, next: GuideStep | undefined): void {
    const { place } = this.surroundings;
    const stepIndex = guide.steps.findIndex(({ id }) => id === next?.openedBy);
    const opener = guide.steps[stepIndex];
    if (opener && opener === this.form?.opener) return;
    this.form?.forget();
    this.form =
      opener?.place === place ? new OpenedForm(opener, () => this.goBack(opener, stepIndex)) : undefined;
  }

  private goBack({ id }: GuideStep, stepIndex: number): void {
    this.onGuideDismissed();
    this.surroundings.tell(WalkthroughMessage.SWITCH_CONTEXT, { stepId: id, stepIndex });
  }

  /** The anchor may still be to come. */
  private isFor({ place, page }: GuideStep): boolean {
    return place === this.surroundings.place && (page === undefined || isHere(page));
  }
}

const isEmpty = ({ advance, anchor }: GuideStep): boolean =>
  advance === 'typed' && document.querySelector<HTMLInputElement>(anchor)?.value === '';

/** Servers give a folder's first page under both names. */
const pathOf = (path: string) => path.replace(/index\.html$/, '');
const isHere = (page: string) => pathOf(location.pathname) === pathOf(page);
